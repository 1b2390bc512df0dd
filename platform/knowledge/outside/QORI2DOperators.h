#pragma once
// Measures between the elements of a sketch; answered by the sketch.
#include "NumKit/plane/QORMathPoint2D.h"
#include "system/component.h"

class QORI2DOperators : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DOperators, QORBaseUnknown, "c4719214-7eb9-40d6-a09e-0e8c354c1541", "SketcherInterfaces")

  // An element and the place on it from which the distance counts.
  struct End {
    QORBaseUnknown_var element;
    const double* parameter = nullptr;  // null: the nearest place
    QORMathPoint2D point = {};
    QORMathVector2D tangent = {};  // null for points
  };

  virtual HRESULT FindDistance(End& first, End& second) = 0;  // E_FAIL: they have none
  virtual HRESULT FindContact(End& first, End& second) = 0;   // where both curves come closest, or would further on
};
QOR_HANDLE(QORI2DOperators)
