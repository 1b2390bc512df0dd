#include "scene/files/RepDocument.h"

#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "scene/rep_files.h"

void RepDocument::Show(QORRep* read) { loaded = qor::Take(read); }

QORRep* RepDocument::BuildRep() {
  if (loaded) loaded->AddRef();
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
