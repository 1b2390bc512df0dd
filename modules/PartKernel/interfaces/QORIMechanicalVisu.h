#pragma once
// Display status of a feature.
#include "system/component.h"

class QORIMechanicalVisu : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalVisu, QORBaseUnknown, "d7cf8ff4-1667-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void SetVisuOnOff(int shown) = 0;
  virtual int GetVisuOnOff() = 0;
  virtual int GetHideOnOff() = 0;
  virtual void SetHideOnOff(int* hidden) = 0;
};
QOR_HANDLE(QORIMechanicalVisu)
