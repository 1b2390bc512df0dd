#pragma once
// What a change of activity does to the chain.
#include "system/component.h"

class QORIMechanicalActivity : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalActivity, QORBaseUnknown, "72c502da-b5ed-11d2-99a8-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int ApplyActivation() = 0;
  virtual int ApplyInactivation() = 0;
};
QOR_HANDLE(QORIMechanicalActivity)
