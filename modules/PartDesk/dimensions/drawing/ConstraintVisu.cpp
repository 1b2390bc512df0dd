// The displays of constraints, and of parameters that are shown as dimensions.
#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/drawing/model_changes.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "features/QORIContainer.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/QORSpecRoot.h"
#include "features/documents/QORSpecContStream.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmSelector.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"

class ConstraintVisu : public qor::Answers<QORExtIVisu, QORIParmSelector> {
  QOR_CLASS(ConstraintVisu, QORExtIVisu)
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override;

  QORICkeParm_var GetParameter() override { return Dimension()->GetValue(); }

 private:
  QORIDimCst_var Dimension() const { return GetImpl(); }

  // Its update, or that of the sketch around it, may have moved what it measures.
  void OnUpdate(const char*, void*, QORNotification*, void*, long) {
    QORModify change(GetImpl(), QORModify::ClassId());
    if (QORIModelEvents_var events = GetImpl()) events->Dispatch(change);
  }

  void OnContainer(const char*, void*, QORNotification*, void*, long) { UnreferenceRep(); }
};
QOR_REGISTER(ConstraintVisu, DataExtension, "RidadudovaZavuzazUI", "Constraint", "MFparameter")
QOR_DISPLAYS(ConstraintVisu, QORI3DGeoVisu)
QOR_ANSWERS(ConstraintVisu, QORIParmSelector)

// The representation holds its constraint, which holds this: the end of the document parts them.
QORRep* ConstraintVisu::BuildRep() {
  QORIDimCst_var dimension = Dimension();
  QORBaseUnknown_var container = QORISpecObject_var(GetImpl())->GetFeatContainer();
  const char* removal = QORSpecContStream::EvtRemoveContainer();
  if (container && !IsSubscribed(qor::Unknown(this), container, removal))
    AddCallback(this, container, removal, &ConstraintVisu::OnContainer);
  for (const QORISpecObject_var& measured : {QORISpecObject_var(GetImpl()), QORISpecObject_var(GetImpl())->GetFather()})
    if (measured && !IsSubscribed(qor::Unknown(this), measured, QORSpecRoot::UpdateEvent))
      AddCallback(this, measured, QORSpecRoot::UpdateEvent, &ConstraintVisu::OnUpdate);
  return dimension && dimension->GetDimensionStyle() ? QORCstDimRep::Build(dimension) : nullptr;
}

// Changes of the constraint rebuild the dimension; its look, and its end, are those of every display.
int ConstraintVisu::ModifyRep(const QORNotification& notice) {
  int done = 0;
  bool isChange = dynamic_cast<const QORModify*>(&notice),
       isAboutLook =
           dynamic_cast<const QORModifyAttribut*>(&notice) || dynamic_cast<const QORModifyShowAttribut*>(&notice);
  if (GiveRep() && isChange) done = qor::TellDimension(GetImpl(), GiveRep(), notice);
  return isChange && !isAboutLook ? done : QORExtIVisu::ModifyRep(notice);
}

int ConstraintVisu::BuildHighlightLook(QORPathElement& path, QORRepPath& reps) {
  QORExtIVisu::BuildHighlightLook(path, reps);
  constexpr int atWork = 1;
  if (reps.GetContext() == atWork && QORVisuCstSettings::GetVisuCstSettings()->IsHilite_pointed_elements())
    QORCstDimCache(Dimension()).HighlightElements();
  return 0;
}

class ConstraintLineicProperties : public QORExtILineicGraphicProperties {
  QOR_CLASS(ConstraintLineicProperties, QORExtILineicGraphicProperties)

  int GetColor(int& red, int& green, int& blue) override {
    QORCstDimCache(QORIDimCst_var(GetImpl())).GetColor(red, green, blue);
    return 0;
  }
};
QOR_REGISTER(ConstraintLineicProperties, DataExtension, "RidadudovaZavuzazUI", "Constraint", "MFparameter")
QOR_ANSWERS(ConstraintLineicProperties, QORILineicGraphicProperties)
