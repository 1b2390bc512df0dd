#pragma once
// Reserved.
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
