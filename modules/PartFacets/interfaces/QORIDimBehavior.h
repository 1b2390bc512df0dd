#pragma once
// Dimension type of a constraint type.
#include "system/component.h"

class QORCstDimType;

class QORIDimBehavior : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimBehavior, QORBaseUnknown, "ef73a641-fa81-1020-8231-08006909900e", "MecModInterfaces")
  virtual QORCstDimType* GetDimType() = 0;
};
QOR_HANDLE(QORIDimBehavior)
