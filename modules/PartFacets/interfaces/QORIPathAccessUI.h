#pragma once
// Path of a feature under a context.
#include "system/component.h"

class QORPathElement;

class QORIPathAccessUI : public QORBaseUnknown {
  QOR_INTERFACE(QORIPathAccessUI, QORBaseUnknown, "927e440c-d96d-11d3-b118-006094eb3062", "MecModInterfaces")
  // context may be null
  virtual HRESULT ExtractPathElement(QORPathElement* context, QORPathElement*& path) = 0;
};
QOR_HANDLE(QORIPathAccessUI)
