#pragma once
// Connects a shape feature's plugs to its body.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfTool : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfTool, QORBaseUnknown, "579c7e30-9666-11d2-adfc-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual void ConnectToolOutputs(const QORISpecObject_var& child) = 0;
  virtual void ConnectToolInputs(const QORISpecObject_var& child) = 0;
};
QOR_HANDLE(QORIMfTool)
