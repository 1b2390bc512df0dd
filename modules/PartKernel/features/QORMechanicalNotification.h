#pragma once
// Tells that something happened to a constraint, or that dragging ended; the display reads which object it is about.
#include "system/events.h"

class QORMechanicalNotification : public QORNotification {
 public:
  explicit QORMechanicalNotification(QORBaseUnknown_var object) : object(object) {}

  QORBaseUnknown_var GetInterfaceObject() const { return object; }

 private:
  QORBaseUnknown_var object;
};
