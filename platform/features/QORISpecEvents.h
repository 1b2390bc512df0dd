#pragma once
// The events of a feature, and its subscriptions to those of others. An attribute answers this interface too.
#include "system/QORInterfaceEvents.h"
#include "system/events.h"

QOR_DECLARE(QORISpecEvents)

class QORISpecEvents : public virtual QORInterfaceEvents {
  QOR_INTERFACE(QORISpecEvents, QORInterfaceEvents, "ec437acf-e8b9-5949-b88e-fb394549a438", "QORObjectSpecsModeler")
  virtual const char* GetDestructionEventName() = 0;   // sent once, also when undo takes the feature away
  virtual const char* GetModificationEventName() = 0;  // sent with a QORModifNotification by whoever changes something
  // This feature (or attribute) deals with the changes of the other one itself: they no longer make it stale.
  virtual void TakeEventsOf(const QORISpecEvents_var& other) = 0;
};
QOR_HANDLE(QORISpecEvents)

// Something about an object changed.
class QORModifNotification : public QORNotification {
  QOR_CLASS(QORModifNotification, QORNotification)

  explicit QORModifNotification(QORBaseUnknown* object = nullptr) : object(object) {}

  QORBaseUnknown* GetObject() const { return object; }

 private:
  QORBaseUnknown_var object;
};
