#include "scene/files/RepDocument.h"

#include <filesystem>

#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "scene/QOR3DBagRep.h"
#include "scene/rep_files.h"
#include "system/catalogs.h"

RepDocument::RepDocument() { QORDocument::Of(GetImpl())->NoteForeignFile(); }

void RepDocument::Show(QORRep* read) {
  QORUnicodeString file = std::filesystem::path(QORDocument::Of(GetImpl())->GetPlace()).filename().string();
  if (!read) features::RefuseFile("CannotRead", file.ToUtf8());
  loaded = qor::Take(read);
  ModifyRep(QORModify(GetImpl(), QORModify::ClassId()));  // where an earlier picture is shown
  if (loaded->GetBox().IsEmpty()) qor::TellUser(QORMsgCatalog::BuildMessage("QORDocuments", "Empty", &file, 1));
}

// Also one without a picture has something that tells where it is shown.
QORRep* RepDocument::BuildRep() {
  if (!loaded) loaded = qor::Take<QORRep>(new QOR3DBagRep);
  loaded->AddRef();
  return loaded;
}

// Of a shape the product is picked.
int RepDocument::DecodeGraphic(QORRepPath&, QORPathElement& path) {
  if (!path.Size()) path.AddChildElement(GetImpl());
  return 0;
}

class FgrDocument : public RepDocument {
  QOR_CLASS(FgrDocument, QORBaseUnknown)

  void Load(const char* path, unsigned char) override { Show(QORReadFgr(path)); }
};
QOR_REGISTER(FgrDocument, DataExtension, "Visualization", "fgr")
QOR_REP_DOCUMENT(FgrDocument)

class VrmlDocument : public RepDocument {
  QOR_CLASS(VrmlDocument, QORBaseUnknown)

  void Load(const char* path, unsigned char) override { Show(QORReadVrml(path)); }
};
QOR_REGISTER(VrmlDocument, DataExtension, "Visualization", "wrl")
QOR_REP_DOCUMENT(VrmlDocument)
