#pragma once
// Something with a place of its own: a product. Positions are in millimetres.
#include "system/component.h"

class QORMathTransformation;
QOR_DECLARE(QORIMovable)

class QORIMovable : public QORBaseUnknown {
  QOR_INTERFACE(QORIMovable, QORBaseUnknown, "66f74e5c-7e50-56cc-ba8b-e51a1ee2a05f", "QORProductStructure1")
  // Absolute: from the topmost father down. A component's own place is thus that in its reference.
  virtual QORMathTransformation WorldPlace() = 0;
  // The place as the context sees it, absolute without one. Status 0: done.
  virtual QORMathTransformation PlaceIn(const QORIMovable_var& context, int& status, int flag) = 0;
  // Both send a notice of the change. A root cannot be moved.
  virtual int PutAt(const QORMathTransformation& place, const QORIMovable_var& context, int flag) = 0;  // 0: done
  // Applies a motion, given in the frame of the context, on top of the present place.
  virtual void MoveBy(const QORMathTransformation& motion, const QORIMovable_var& context, int& status, int flag) = 0;
};
QOR_HANDLE(QORIMovable)
