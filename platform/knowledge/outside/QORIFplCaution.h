#pragma once
// Sheet metal asks for care with a part.
#include "system/component.h"

class QORIFplCaution : public QORBaseUnknown {
  QOR_INTERFACE(QORIFplCaution, QORBaseUnknown, "0457b293-d51a-514a-90b8-2c8e5569a496", "FplInterfaces")
  virtual void OnInsert(const QORBaseUnknown_var& destination, const QORBaseUnknown_var& inserted) = 0;
  virtual int IsShownInGraph(const QORBaseUnknown_var& child) = 0;
  virtual int IsInCaution() = 0;
};
QOR_HANDLE(QORIFplCaution)
