#pragma once
// An element driven by a master.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORISlaveGeometry : public QORBaseUnknown {
  QOR_INTERFACE(QORISlaveGeometry, QORBaseUnknown, "8c4228fa-166a-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual int IsSlave() const = 0;
  virtual QORISpecObject_var IsSlaveTo() const = 0;
};
QOR_HANDLE(QORISlaveGeometry)
