// The display of a part: its bodies and all else that lies beside them.
#include "PartDesk/display/QORMMVisu.h"
#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORISiMeasure.h"
#include "system/environment.h"

class QORMechPartVisu : public qor::Answers<QORMMVisu, QORI3DVisuAttribute> {
  QOR_CLASS(QORMechPartVisu, QORMMVisu)
  QORMechPartVisu();
  QORRep* BuildRep() override;
  int ModifyRep(const QORNotification& notice) override;
  void SetGraphicAttribut() override;

  void ContainerRemoved() override {
    measureContainer = nullptr;
    QORMMVisu::ContainerRemoved();
  }

 private:
  bool IsDrawn(const QORISpecObject_var& child) const;

  QORIContainer_var measureContainer;  // empty unless the part has exactly one
};
QOR_REGISTER(QORMechPartVisu, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_DISPLAYS(QORMechPartVisu, QORI3DGeoVisu)
QOR_ANSWERS(QORMechPartVisu, QORI3DVisuAttribute)

// With the variable set no part is drawn at all.
static const bool showsNoParts = QORGetEnv("MmNoVisu") != nullptr;

QORMechPartVisu::QORMechPartVisu() {
  QORISpecObject_var part(GetImpl());
  visuTrace("QORMechPartVisu::QORMechPartVisu ", part);
  QORIContainer_var features = part->GetFeatContainer();
  auto inside = features ? features->ListMembers(QORIContainer::ClassName()) : QORListValQORBaseUnknown_var();
  if (inside.Size() == 1) measureContainer = inside[1];
  for (State what : {WatchesDeletion, WatchesContainer}) Watch(what);
}

// Dimensions appear while people work in the part.
bool QORMechPartVisu::IsDrawn(const QORISpecObject_var& child) const {
  QORIMechanicalVisu_var visibility = child;
  if (visibility && !visibility->GetVisuOnOff()) return false;
  return !QORIDimGraphicalAnnotation_var(child) || GetImpl()->IsEqual(QORMMUIServices::UIActiveObject());
}

static QORListValQORISpecObject_var ListDimensions(QORBaseUnknown* part) {
  return qor::DescendantsOf(part, QORIDimGraphicalAnnotation::ClassName());
}

static void AddDimensions(QORMMUIRepBag& bag, QORBaseUnknown* part) {
  for (const QORISpecObject_var& dimension : ListDimensions(part))
    if (!IsInSketch(dimension)) bag.AddObjectRep(dimension);
}

QORRep* QORMechPartVisu::BuildRep() {
  if (showsNoParts) return nullptr;
  QORMMUITimer timer("QORMechPartVisu::BuildRep", QORISpecObject_var(GetImpl())->GetName());
  QORMMUIRepBag bag(GetInterfaceId());
  for (const QORISpecObject_var& child : ListVisuChildren(GetImpl())) {
    if (!IsDrawn(child)) continue;
    visuTrace("QORMechPartVisu::BuildRep: representation of ", child);
    bag.AddObjectRep(child);
  }
  if (GetImpl()->IsEqual(QORMMUIServices::UIActiveObject())) AddDimensions(bag, GetImpl());
  if (measureContainer)
    for (const QORBaseUnknown_var& measure : measureContainer->ListMembers(QORISiMeasure::ClassName()))
      bag.AddObjectRep(measure);
  return bag.Bag();
}

int QORMechPartVisu::ModifyRep(const QORNotification& notice) {
  QORMMUIRepBag bag = BagOf(GiveRep());
  if (auto* creation = dynamic_cast<const QORCreateConstraint*>(&notice)) {
    bag.AddObjectRep(creation->GetChild());
    return 1;
  }
  auto* append = dynamic_cast<const QORAppendConstraint*>(&notice);
  if (!append) return QORMMVisu::ModifyRep(notice);
  if (append->GetRemoval())
    for (const QORISpecObject_var& dimension : ListDimensions(GetImpl())) bag.RemoveObjectRep(dimension);
  else
    AddDimensions(bag, GetImpl());
  return 1;
}

void QORMechPartVisu::SetGraphicAttribut() {
  QORMMUITimer timer("QORMechPartVisu::SetGraphicAttribut", QORISpecObject_var(GetImpl())->GetName());
  QORMMVisu::SetGraphicAttribut();
}
