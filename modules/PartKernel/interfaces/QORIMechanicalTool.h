#pragma once
// A body as an ordered list of features.
#include "system/component.h"

QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORIMechanicalTool : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalTool, QORBaseUnknown, "a1a7859e-1667-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void ReservedOperation(int value) = 0;
  virtual int ReservedCheck() = 0;
  virtual QORISpecObject_var GetLastShapeFeature() = 0;
  virtual QORISpecObject_var GetFirstShapeFeature() = 0;
  virtual QORISpecObject_var GetLastValidShapeFeature() = 0;
  virtual QORISpecAttribute_var GetCurrentResultAttribute() = 0;
  virtual QORISpecObject_var GetBooleanOperation() = 0;
};
QOR_HANDLE(QORIMechanicalTool)
