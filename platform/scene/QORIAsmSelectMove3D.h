#pragma once
// Follows the compass in an assembly, and goes before QORISelectMove3D. Every operation answers 0 when it could be
// done.
#include "system/component.h"

class QORMathTransformation;

class QORIAsmSelectMove3D : public QORBaseUnknown {
  QOR_INTERFACE(QORIAsmSelectMove3D, QORBaseUnknown, "334f93c4-79f8-4575-b7e8-09df762145c0", "ApplicationFrame")
  virtual int Init(QORBaseUnknown* configuration) = 0;  // answers QORI3DMoveConfiguration
  virtual int End() = 0;
  // The whole motion since the drag began, in the frame of the object worked in; both may change it.
  virtual int BeginMove(QORMathTransformation& motion) = 0;
  virtual int Move(QORMathTransformation& motion) = 0;
  virtual int EndMove(QORMathTransformation& motion) = 0;
};
QOR_HANDLE(QORIAsmSelectMove3D)
