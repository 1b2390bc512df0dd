#pragma once
// Plugs that link the members of a chain.
#include "system/component.h"

QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORIShapeInOutPlugs : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeInOutPlugs, QORBaseUnknown, "f738b3d6-b75a-11d2-99a9-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int GetPlugsIN(QORListValQORISpecAttribute_var& inputs) = 0;
  virtual int GetPlugsOUT(QORListValQORISpecAttribute_var& outputs) = 0;
  virtual int GetPlugsINOUT(QORListValQORISpecAttribute_var& inputs, QORListValQORISpecAttribute_var& outputs) = 0;
  virtual int GetPlugsWithNext(const QORISpecObject_var& next, QORListValQORISpecAttribute_var& inputs,
                               QORListValQORISpecAttribute_var& outputs) = 0;
  virtual int UpdatePlugs(QORISpecObject_var previous, QORISpecObject_var next) = 0;
};
QOR_HANDLE(QORIShapeInOutPlugs)
