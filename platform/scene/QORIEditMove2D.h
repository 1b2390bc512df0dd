#pragma once
// An object of a plane that a person moves and stretches with handles.
#include "system/component.h"

class QOR2DManipulatorAgent;
class QORMathTransformation2D;

class QORIEditMove2D : public QORBaseUnknown {
  QOR_INTERFACE(QORIEditMove2D, QORBaseUnknown, "9a6b1ef9-7618-4602-adac-27fa164491cb", "ApplicationFrame")
  virtual QOR2DManipulatorAgent* Translate() = 0;  // new, with its handles
  virtual QOR2DManipulatorAgent* Rotate() = 0;     // null: cannot be turned
  // The whole motion since the drag began.
  virtual int BeginMove(const QORMathTransformation2D& motion) = 0;
  virtual int Move(const QORMathTransformation2D& motion) = 0;
  virtual int EndMove(const QORMathTransformation2D& motion) = 0;
};
QOR_HANDLE(QORIEditMove2D)
