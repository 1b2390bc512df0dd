// Activity of blocs and constraints. They get their parameter when it is switched for the first time, constraints
// mostly when they are made.
#include "PartKernel/shapes/QORMfBlocMechProperties.h"

#include "PartKernel/features/QORMechanicalNotification.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/shapes/Activity.h"
#include "features/QORIContainer.h"
#include "knowledge/QORICkeInst.h"

static int IsOff(const QORISpecObject_var& feature) {
  QORICkeParm_var parameter = FindActivity(feature);
  return parameter && parameter->Value()->AsBoolean() == QORCke::False;
}

static void Switch(const QORISpecObject_var& feature, QORCke::Boolean active) {
  if (QORICkeParm_var parameter = NeedActivity(feature, active)) PutActivity(parameter, active);
}

QOR_REGISTER(QORMfBlocMechProperties, DataExtension, "RidadudovaZavuzaz", "Bloc")
QOR_ANSWERS(QORMfBlocMechProperties, QORIMechanicalProperties)

int QORMfBlocMechProperties::IsInactive() const { return IsOff(GetImpl()); }

void QORMfBlocMechProperties::Activate() {
  Switch(GetImpl(), QORCke::True);
  NotifyActivity(GetImpl(), 1);
}

void QORMfBlocMechProperties::InActivate() {
  Switch(GetImpl(), QORCke::False);
  NotifyActivity(GetImpl(), 0);
}

class QORMfCstMechProperties : public qor::Answers<qor::Object, QORIMechanicalProperties> {
  QOR_CLASS(QORMfCstMechProperties, QORBaseUnknown)

  int IsInactive() const override { return IsOff(GetImpl()); }

  void Activate() override { Change(QORCke::True); }

  void InActivate() override { Change(QORCke::False); }

 private:
  void Change(QORCke::Boolean active) {
    QORISpecObject_var constraint = GetImpl();
    Switch(constraint, active);
    if (QORIMechanicalEvents_var events = constraint->GetFeatContainer()) {
      QORMechanicalNotification modified(constraint);
      events->GetCallbackManager()->DispatchCallbacks(events->GetModifyCstEventName(), &modified);
    }
    NotifyActivity(constraint, active == QORCke::True);
  }
};
QOR_REGISTER(QORMfCstMechProperties, DataExtension, "RidadudovaZavuzaz", "Constraint")
QOR_ANSWERS(QORMfCstMechProperties, QORIMechanicalProperties)
