#include "TagCore/interfaces/QORIPersistent3DMarker.h"
#include "TagCore/model/MarkerContainer.h"
#include "TagCore/model/attributes.h"
#include "TagCore/model/catalog.h"
#include "system/catalogs.h"

class QORPersistent3DMarkerImpl : public qor::Answers<qor::Object, QORIPersistent3DMarker> {
  QOR_CLASS(QORPersistent3DMarkerImpl, QORBaseUnknown)

  QORListValQORI3DMarker_var GetMarkers() override {
    QORListValQORI3DMarker_var all;
    if (QORIContainer_var found = GetMarkerContainer())
      for (const auto& marker : found->ListMembers(QORI3DMarker::ClassName())) all.Append(marker);
    return all;
  }

  QORI3DMarker* CreateMarker() override {
    if (!GetMarkerContainer()) return nullptr;
    QORISpecObject_var startUp =
        markers::NeedStartUp("Marker3D", "QOR3DMarker", QORI3DMarker::ClassName(), {"MarkerRoot"});
    return markers::Give<QORI3DMarker>(container.Make(startUp, name));
  }

  void RemoveMarker(QORBaseUnknown* marker) override { markers::Remove(marker); }

  QORIContainer_var GetMarkerContainer() override { return container.Need(GetImpl()); }

 private:
  MarkerContainer container{"marker3DContainer", "Annotation3D"};
  const QORUnicodeString name = QORMsgCatalog::BuildMessage("QORMarker3D", "MARKER.Text");
};
QOR_REGISTER(QORPersistent3DMarkerImpl, DataExtension, "Marker", "QORProduct")
QOR_ANSWERS(QORPersistent3DMarkerImpl, QORIPersistent3DMarker)
