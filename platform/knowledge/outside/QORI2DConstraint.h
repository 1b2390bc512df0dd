#pragma once
// A constraint of a sketch.
#include "knowledge/outside/sketch_codes.h"
#include "system/component.h"

QOR_DECLARE(QORISketch)

class QORI2DConstraint : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DConstraint, QORBaseUnknown, "b7c7e07e-64e8-53ef-b459-e93fc4beb03e", "SketcherInterfaces")
  virtual QORISketch_var GetSketch() = 0;
  virtual int CanSwap() = 0;  // 1: its elements can lie the other way round
  virtual HRESULT Swap() = 0;
  virtual int GetType2D() = 0;  // a QOR2DCstType
};
QOR_HANDLE(QORI2DConstraint)
