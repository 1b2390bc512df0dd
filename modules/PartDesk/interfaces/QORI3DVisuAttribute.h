#pragma once
// Applies the graphic attributes of an object to its display again.
#include "system/component.h"

class QORI3DVisuAttribute : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DVisuAttribute, QORBaseUnknown, "2de70f1f-30cc-5f8d-8336-d312a04be831", "RidadudovaZavuzazUI")
  virtual void SetGraphicAttribut() = 0;
};
QOR_HANDLE(QORI3DVisuAttribute)
