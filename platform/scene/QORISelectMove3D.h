#pragma once
// Follows the compass. Every operation answers 0 when it could be done.
#include "system/component.h"

class QORMathTransformation;

class QORISelectMove3D : public QORBaseUnknown {
  QOR_INTERFACE(QORISelectMove3D, QORBaseUnknown, "3e3aac89-4546-40e2-9c04-12effc4a0ab0", "ApplicationFrame")
  virtual int Init(QORBaseUnknown* configuration) = 0;  // answers QORI3DMoveConfiguration
  virtual int End() = 0;
  // The whole motion since the drag began, as the viewer shows it; what it is set to is where the compass goes.
  virtual int BeginMove(QORMathTransformation& motion) = 0;
  virtual int Move(QORMathTransformation& motion) = 0;
  virtual int EndMove(QORMathTransformation& motion) = 0;
};
QOR_HANDLE(QORISelectMove3D)
