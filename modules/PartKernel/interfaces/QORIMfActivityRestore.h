#pragma once
// Subscribes a loaded solid to its activity parameter.
#include "system/component.h"

class QORIMfActivityRestore : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfActivityRestore, QORBaseUnknown, "cf7469fe-96ce-11d3-bdf8-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void RestoreActivitySubscription() = 0;
};
QOR_HANDLE(QORIMfActivityRestore)
