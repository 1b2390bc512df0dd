#pragma once
// Told by the events of a parameter.
#include "knowledge/QORICkeParm.h"
#include "system/events.h"

class QORParmNotification : public QORNotification {
  QOR_CLASS(QORParmNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORParmNotification(const QORICkeParm_var& parameter) : parameter(parameter) {}

  QORBaseUnknown_var GetInterfaceObject() const { return parameter; }

 private:
  QORICkeParm_var parameter;
};
