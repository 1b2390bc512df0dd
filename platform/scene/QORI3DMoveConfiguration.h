#pragma once
// How the compass stands on what it moves.
#include "system/component.h"

class QORMathAxis;

class QORI3DMoveConfiguration : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DMoveConfiguration, QORBaseUnknown, "f1db206a-2b25-4b07-9ad6-3c761df7af20", "ApplicationFrame")
  virtual void SetAxisSystem(const QORMathAxis& axis) = 0;
  virtual QORMathAxis GetAxisSystem() = 0;
};
QOR_HANDLE(QORI3DMoveConfiguration)
