#include "PartKernel/shapes/Activity.h"

#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalActivity.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/literals.h"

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

void SettleActivity(const QORISpecObject_var& member) {
  QORICkeParm_var activity = FindActivity(member);
  if (!activity) return;
  QORIMechanicalProperties_var canBeSwitched = member;
  activity->SetUserAccess(canBeSwitched ? QORCke::FormulaAccess : QORCke::NoAccess);
  if (IsOn(activity)) return;
  if (canBeSwitched)
    QORIMechanicalActivity_var(member)->ApplyInactivation();  // perhaps it was switched off where that had no effect
  else
    member->Activate();
}

void NotifyActivity(QORBaseUnknown* feature, int active) {
  if (QORIMMNotifier_var notifier = feature) notifier->NotifyActivity(&active);
}
