#pragma once
// A body or geometrical set.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIBasicTool : public QORBaseUnknown {
  QOR_INTERFACE(QORIBasicTool, QORBaseUnknown, "7c779326-6f50-11d2-adef-00805f9ba2f6", "MecModInterfaces")
  virtual HRESULT ListBasicTools(QORListValQORISpecObject_var& tools) = 0;  // appends direct children only
};
QOR_HANDLE(QORIBasicTool)
