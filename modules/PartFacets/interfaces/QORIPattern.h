#pragma once
// A pattern: copies of a shape, each with its transformation. Nothing here implements or calls it: it stands for
// other applications, which rely on its identifier and on the number of its operations.
#include "system/component.h"

class QORMathTransformation;
using QORListPtrQORMathTransformation = QORListPtr<QORMathTransformation*>;

class QORIPattern : public QORBaseUnknown {
  QOR_INTERFACE(QORIPattern, QORBaseUnknown, "eca241c2-aee4-11d2-8ae8-0008c719428c", "MecModInterfaces")
  virtual int Reserved1(QORListPtrQORMathTransformation& transformations) = 0;
  virtual int Reserved2() = 0;
  virtual int Reserved3() = 0;
};
QOR_HANDLE(QORIPattern)
