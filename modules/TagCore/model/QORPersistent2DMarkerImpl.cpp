#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/model/MarkerContainer.h"
#include "TagCore/model/attributes.h"
#include "TagCore/model/belonging.h"
#include "TagCore/model/catalog.h"
#include "scene/QORICamera.h"

class QORPersistent2DMarkerImpl : public qor::Answers<qor::Object, QORIPersistent2DMarker> {
  QOR_CLASS(QORPersistent2DMarkerImpl, QORBaseUnknown)

  QORListValQORI2DMarker_var GetMarkersOfCameraName(const QORUnicodeString& name) override {
    return Choose([&](const QORI2DMarker_var& marker) { return marker->GetCameraName() == name; });
  }

  QORListValQORI2DMarker_var GetMarkers(QORICamera* camera) override {
    return Choose([&](const QORI2DMarker_var& marker) { return markers::BelongsTo(marker, camera); });
  }

  QORI2DMarker* CreateMarker(QORICamera* camera) override {
    if (!camera || !GetMarkerContainer()) return nullptr;
    QORUnicodeString name = markers::NameOn(camera);
    QORISpecObject_var startUp =
        markers::NeedStartUp(name, "QOR2DMarker", QORI2DMarker::ClassName(), {"MarkerRoot", "MarkerFather"});
    return markers::Give<QORI2DMarker>(container.Make(startUp, name));
  }

  void RemoveMarker(QORBaseUnknown* marker) override { markers::Remove(marker); }

  QORIContainer_var GetMarkerContainer() override { return container.Need(GetImpl()); }

 private:
  template <class Condition>
  QORListValQORI2DMarker_var Choose(Condition isChosen) {
    QORListValQORI2DMarker_var chosen;
    if (const QORIContainer_var& found = container.Get())
      for (const QORI2DMarker_var marker : found->ListMembers(QORI2DMarker::ClassName()))
        if (isChosen(marker)) chosen.Append(marker);
    return chosen;
  }

  MarkerContainer container{"marker2DContainer", "Annotation2D"};
};
QOR_REGISTER(QORPersistent2DMarkerImpl, DataExtension, "Marker", "QORProduct", "QORProcess")
QOR_ANSWERS(QORPersistent2DMarkerImpl, QORIPersistent2DMarker)
