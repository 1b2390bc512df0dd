#pragma once
// Something that constraints move. What moves together with it is listed as its movable objects.
#include "system/component.h"
#include "system/lists.h"

class QORMathTransformation;

class QORIMove : public QORBaseUnknown {
  QOR_INTERFACE(QORIMove, QORBaseUnknown, "005a349f-77f9-5727-b598-662767d1db8f", "QORProductStructure1")
  virtual void Move(const QORMathTransformation& motion) = 0;
  virtual QORListValQORBaseUnknown_var GetMovable() = 0;
};
QOR_HANDLE(QORIMove)

namespace qor {
inline QORListValQORBaseUnknown_var MovablesOf(const QORBaseUnknown_var& object) {  // none of what nothing moves
  QORIMove_var move = object;
  return move ? move->GetMovable() : QORListValQORBaseUnknown_var();
}
}  // namespace qor
