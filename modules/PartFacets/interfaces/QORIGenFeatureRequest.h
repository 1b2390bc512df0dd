#pragma once
// Lines a feature adds to drawings.
#include "system/component.h"

class QORMathLine;
using QORListPtrQORMathLine = QORListPtr<QORMathLine*>;

class QORIGenFeatureRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIGenFeatureRequest, QORBaseUnknown, "7cd59c6e-d0bc-11d2-99b2-0004ac9617e5", "MecModInterfaces")
  virtual int GetLines(int kind, QORListPtrQORMathLine& lines) = 0;
};
QOR_HANDLE(QORIGenFeatureRequest)
