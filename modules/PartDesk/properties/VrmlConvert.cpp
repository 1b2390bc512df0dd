// Writes what a document shows as a "wrl" file, as it stands in the current window.

#include "commands/workshops/QORIConvert.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/QORStreamArea.h"
#include "features/documents/QORDocument.h"
#include "products/QORIProduct.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORNavigation3DViewer.h"
#include "scene/rep_files.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

class VrmlConvert : public qor::Answers<qor::Object, QORIConvert> {
  QOR_CLASS(VrmlConvert, QORBaseUnknown)
  void Convert(QORDocument* document, const QORStreamArea& fileName) override;
};
QOR_REGISTER(VrmlConvert, DataExtension, "RidadudovaZavuzazUI", "wrl")
QOR_ANSWERS(VrmlConvert, QORIConvert)

static QORRep* FindRepOfFirstRoot(QORDocument* document) {
  QORIDocRoots_var owner(document);
  QORListValQORBaseUnknown_var roots = qor::RootsOf(owner);
  QORIProduct_var product = roots.First();
  QORILinkableObject_var content = product ? product->ContentOf(0) : nullptr;
  QORIVisu* display = qor::FindDisplay(content, QORI3DGeoVisu::ClassId());
  return display ? display->GetRep() : nullptr;
}

// It is written as a viewer shows it. Without one there is nothing to write, and whoever waits for the file hears that.
void VrmlConvert::Convert(QORDocument* document, const QORStreamArea& fileName) {
  QORRep* rep = FindRepOfFirstRoot(document);
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (!rep || !dynamic_cast<QORNavigation3DViewer*>(viewer) || QORWriteVrml(&rep, 1, viewer, fileName.Get(), 1) != S_OK)
    qor::Raise(new QORInputError("VrmlNotWritten", "PartDesk"));
}
