#pragma once
// An open body (geometrical set).
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIHSXTool : public QORBaseUnknown {
  QOR_INTERFACE(QORIHSXTool, QORBaseUnknown, "b6a0d0a8-6f50-11d2-adef-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual int ListRootElements(QORListValQORISpecObject_var& elements) = 0;
  virtual int ListLeafElements(QORListValQORISpecObject_var& elements) = 0;
};
QOR_HANDLE(QORIHSXTool)
