#include "PartKernel/shapes/Activity.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalActivity.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/literals.h"
#include "scripting/dispatch.h"
#include "system/at_load.h"

QORICkeParm_var FindActivity(const QORISpecObject_var& feature) {
  QORISpecAttrAccess_var attributes = feature;
  return attributes ? attributes->GetSpecObject(QORKeySetMechMod::GetKeyMfSolidGeomActivity(attributes)) : nullptr;
}

QORICkeParm_var NeedActivity(const QORISpecObject_var& feature, QORCke::Boolean start) {
  QORISpecAttribute_var held = feature->AddAttribute(MaActivity, tk_specobject, sp_IN);
  if (held->TestValue()) return held->GetSpecObject();
  QORICkeParmFactory_var factory = feature->GetFeatContainer();
  if (!factory) return nullptr;
  QORICkeParm_var parameter = factory->MakeBoolean(MaActivity, start);
  feature->AddAttribute(MaFtrList, tk_list, tk_component, sp_NEUTRAL)->SetSpecObject(parameter);
  held->SetSpecObject(parameter);
  return parameter;
}

std::string WhyNotSwitched(const QORISpecObject_var& feature) { return cke::WhyComputed(FindActivity(feature)); }

bool IsOn(const QORICkeParm_var& activity) { return activity->Value()->AsBoolean() == QORCke::True; }

namespace {
// Whoever asks a feature to switch itself writes that into the log.
struct Asked {
  Asked() { ++count; }

  ~Asked() { --count; }

  Asked(const Asked&) = delete;

  inline static int count = 0;
};
}  // namespace

void PutActivity(const QORICkeParm_var& activity, QORCke::Boolean on) {
  Asked asked;
  activity->PutBoolean(on);
}

// People can also write the parameter itself, in the list of all.
static bool SwitchByScript(const QORICkeParm_var& activity, bool on) {
  QORISpecObject_var feature = QORISpecObject_var(activity)->GetFather();
  if (Asked::count || !QORIMechanicalProperties_var(feature) || FindActivity(feature) != activity) return false;
  ZALVOPart_var part = qor::PartOf(feature);
  return part && qor::Call(part, on ? "Activate" : "Inactivate", {feature->GetImpl()}) >= 0;
}

QOR_AT_LOAD { cke::switchByScript = SwitchByScript; };

void ApplyInactivation(const QORISpecObject_var& feature) {
  if (QORIUpdateError_var errors = feature) {
    errors->UnsetUpdateError();
    errors->UnsetFormUpdateError();
  }
  QORIMechanicalActivity_var(feature)->ApplyInactivation();
}

void AdaptActivity(const QORISpecObject_var& member) {
  QORICkeParm_var activity = FindActivity(member);
  if (!activity) return;
  QORIMechanicalProperties_var canBeSwitched = member;
  activity->SetUserAccess(canBeSwitched ? QORCke::FormulaAccess : QORCke::NoAccess);
  if (IsOn(activity)) return;
  if (canBeSwitched)
    ApplyInactivation(member);  // perhaps it was switched off where that had no effect
  else
    member->Activate();
}

void NotifyActivity(QORBaseUnknown* feature, int active) {
  if (QORIMMNotifier_var notifier = feature) notifier->NotifyActivity(&active);
}
