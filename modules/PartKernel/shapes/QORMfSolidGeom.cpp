#include "PartKernel/shapes/QORMfSolidGeom.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIMechanicalActivity.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/QORParmNotification.h"
#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORMfSolidGeom, DataExtension, "RidadudovaZavuzaz", "Solid")
QOR_ANSWERS(QORMfSolidGeom, QORIGeometricalElement)
QOR_ANSWERS(QORMfSolidGeom, QORISpecObject)
QOR_ANSWERS(QORMfSolidGeom, QORIMfActivityRestore)
QOR_ANSWERS(QORMfSolidGeom, QORIAncestry)
QOR_ANSWERS(QORMfSolidGeom, QORIShapeFeatureProperties)

static QORISpecObject_var ShapeAbove(const QORISpecObject_var& feature) {
  QORISpecObject_var father = feature ? feature->GetFather() : nullptr;
  return father && father->IsSubTypeOf(MfShapeFeature) ? father : nullptr;
}

// --- Activity ---

extern "C" int QORMfSolidGeomSlaveGeometryPreCond(QORBaseUnknown* solid, const GUID* interfaceId) {
  return *interfaceId == QORISlaveGeometry::ClassId() && ShapeAbove(solid);
}
QOR_ANSWERS_IF(QORMfSolidGeom, QORISlaveGeometry, QORMfSolidGeomSlaveGeometryPreCond)

// A result is as active as its shape feature, and the main body always has what it starts with.
extern "C" int QORMfSolidGeomMfPropertiesPreCond(QORBaseUnknown* solid, const GUID* interfaceId) {
  if (*interfaceId != QORIMechanicalProperties::ClassId() || ShapeAbove(solid)) return 0;
  QORIMechanicalFeature_var feature = solid;
  QORIPrtPart_var part = feature ? feature->GetPart() : nullptr;
  QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
  return main && !(main->GetFirstShapeFeature() == solid);
}
QOR_ANSWERS_IF(QORMfSolidGeom, QORIMechanicalProperties, QORMfSolidGeomMfPropertiesPreCond)

namespace {
constexpr const char* ActivationInProgress = "activation_in_progress";
constexpr const char* InactivationInProgress = "inactivation_in_progress";

// Marks the feature while its activity changes: it counts as active then, so that everything can still be reached.
class InProgress {
 public:
  InProgress(QORBaseUnknown* feature, const char* name) : properties(feature), name(name) {
    properties->define_property(name, CORBAAny(short(1)));
  }

  ~InProgress() { properties->delete_property(name); }

  InProgress(const InProgress&) = delete;

 private:
  QORIProperty_var properties;
  const char* name;
};
}  // namespace

int QORMfSolidGeom::IsInactive() const {
  QORICkeParm_var parameter = FindActivity(GetImpl());
  if (!parameter || IsOn(parameter)) return 0;
  QORIProperty_var properties = GetImpl();
  return !properties->is_property_defined(InactivationInProgress) &&
         !properties->is_property_defined(ActivationInProgress) && QORIMechanicalProperties_var(GetImpl());
}

void QORMfSolidGeom::Activate() {
  {
    InProgress mark(GetImpl(), ActivationInProgress);
    QORMf3DGeometricalElement::Activate();
    QORICkeParm_var parameter;
    GetActivityParameter(parameter);
    if (parameter) PutActivity(parameter, QORCke::True);
  }
  NotifyActivity(GetImpl(), 1);
}

void QORMfSolidGeom::InActivate() {
  {
    InProgress mark(GetImpl(), InactivationInProgress);
    QORICkeParm_var parameter;
    GetActivityParameter(parameter);
    if (parameter) PutActivity(parameter, QORCke::False);
  }
  NotifyActivity(GetImpl(), 0);
}

long QORMfSolidGeom::GetActivityParameter(QORICkeParm_var& parameter) {
  if (QORICkeParm_var found = FindActivity(GetImpl())) parameter = found;
  return 0;
}

long QORMfSolidGeom::SetActivityParameter(QORICkeParm_var& parameter) {
  if (QORICkeParm_var found = NeedActivity(GetImpl())) parameter = found;
  QORIMfActivityRestore_var(GetImpl())->RestoreActivitySubscription();
  return 0;
}

// Always asked through the interface, so that one extension of the feature subscribes and the reaction runs once.
void QORMfSolidGeom::RestoreActivitySubscription() {
  QORICkeParm_var parameter;
  GetActivityParameter(parameter);
  QORIParmEvents_var events = parameter;
  if (events && !IsSubscribed(qor::Unknown(this), events, events->GetValueEventName()))
    AddCallback(this, events, events->GetValueEventName(), &QORMfSolidGeom::RespondingToChangeActivity);
}

void QORMfSolidGeom::RespondingToChangeActivity(const char*, void*, QORNotification* change, void*, long) {
  auto* notification = dynamic_cast<QORParmNotification*>(change);
  QORICkeParm_var parameter = notification ? notification->GetInterfaceObject() : nullptr;
  QORIMechanicalActivity_var activity = GetImpl();
  if (!parameter || !activity) return;
  if (IsOn(parameter))
    activity->ApplyActivation();
  else if (QORIMechanicalProperties_var(GetImpl()))  // else it stays active
    ApplyInactivation(GetImpl());
}

// --- Names ---

// The solid that the feature gives out, made without any input; a solid that is switched off is none.
static bool IsFirstResultOf(const QORISpecObject_var& solid, const QORISpecAttrAccess_var& shape) {
  QORISpecObject_var input = shape->GetSpecObject(shape->GetKey(MaResultIN));
  if (input && !input->IsInactive()) return false;
  for (const QORISpecAttrKey_var& key : shape->ListKeys())
    if (key->GetQuality() == sp_OUT && key->GetType() == tk_specobject && shape->GetSpecObject(key) == solid)
      return true;
  return false;
}

QORBrpScope* QORMfSolidGeom::GetScope() {
  QORISpecObject_var self = GetImpl();
  QORBrpGraph* graph = IsInactive() ? nullptr : GetGraph();
  if (!graph) return nullptr;
  if (QORBrpScope* own = graph->FindScope(QORMfGetDiezele(self))) return own;
  QORISpecObject_var father = GetFather();
  bool borrows = father && father->IsSubTypeOf(MfFormFeature) && IsFirstResultOf(self, father);
  return borrows ? QORIGeometricalElement_var(father)->GetScope() : nullptr;
}

// --- Relations ---

int QORMfSolidGeom::IsSlave() const { return bool(ShapeAbove(GetImpl())); }

QORISpecObject_var QORMfSolidGeom::IsSlaveTo() const {
  QORISpecObject_var master;
  for (auto shape = ShapeAbove(GetImpl()); shape; shape = ShapeAbove(shape)) master = shape;
  return master;
}

QORListValQORBaseUnknown_var QORMfSolidGeom::GetAncestry() const {
  TracedCall call("GetAncestry", GetImpl());
  QORListValQORBaseUnknown_var ancestry;
  QORISpecObject_var father = GetFather();
  if (!father) return call.Answer(ancestry);
  if (!father->IsAKindOf(MfRoot)) ancestry.Append(father);
  QORISpecAttribute_var input = father->GetAttribute(MaResultIN);
  if (QORISpecObject_var before = input ? input->GetSpecObject() : nullptr) ancestry.Append(before);
  return call.Answer(ancestry);
}

QORListValQORISpecObject_var QORMfSolidGeom::GiveMeYourFavoriteSketches() const { return {}; }

QORListValQORISpecObject_var QORMfSolidGeom::GiveMeYourBRepSpecifications() const { return {}; }

QORMathPlane QORMfSolidGeom::GetBoundingPlane(QORUnicodeString&) const {
  return {QORMathPoint(0, 0, 0), QORMathDirection(0, 0, 1)};
}
