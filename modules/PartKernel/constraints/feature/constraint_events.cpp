#include "PartKernel/constraints/feature/constraint_events.h"

#include "PartKernel/features/QORMechanicalNotification.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "features/QORISpecObject.h"
#include "system/events.h"

static void DispatchInContainer(const QORICst_var& constraint, const char* (QORIMechanicalEvents::*event)()) {
  QORISpecObject_var feature = constraint;
  QORIMechanicalEvents_var events = feature ? feature->GetFeatContainer() : nullptr;
  if (!events) return;
  QORMechanicalNotification notice(constraint);
  events->GetCallbackManager()->DispatchCallbacks((events->*event)(), &notice);
}

void TellConstraintModified(const QORICst_var& constraint) {
  DispatchInContainer(constraint, &QORIMechanicalEvents::GetModifyCstEventName);
  int modified = NodeEvent::Modified;
  if (QORIMMNotifier_var notifier = constraint) notifier->SendEvent(&modified);
}

void TellConstraintDeleted(const QORICst_var& constraint) {
  DispatchInContainer(constraint, &QORIMechanicalEvents::GetDeleteCstEventName);
  if (QORIMMNotifier_var notifier = constraint) notifier->NotifyDelete();
}
