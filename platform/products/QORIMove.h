#pragma once
// Answered by whatever can be moved as a whole: features, selections, positions of products.
#include "system/component.h"
#include "system/lists.h"

class QORMathTransformation;

class QORIMove : public QORBaseUnknown {
  QOR_INTERFACE(QORIMove, QORBaseUnknown, "aba48931-71ac-445e-b87f-3cd2b8cf2738", "QORProductStructure1")
  virtual void Move(const QORMathTransformation& move) = 0;
  virtual QORListValQORBaseUnknown_var GetMovable() const = 0;  // what moves with it, itself included
};
QOR_HANDLE(QORIMove)
