#pragma once
// Constraint events of a container.
#include "system/QORInterfaceEvents.h"

class QORIMechanicalEvents : public virtual QORInterfaceEvents {
  QOR_INTERFACE(QORIMechanicalEvents, QORInterfaceEvents, "3cece394-1647-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual const char* GetCreateCstEventName() = 0;  // "OnCreateCst"
  virtual const char* GetDeleteCstEventName() = 0;  // "OnDeleteCst"
  virtual const char* GetModifyCstEventName() = 0;  // "OnModifyCst"
};
QOR_HANDLE(QORIMechanicalEvents)
