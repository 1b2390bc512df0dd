#pragma once
// An ellipse of a sketch.
#include "system/component.h"

class QORMathPoint2D;
class QORMathDirection2D;

class QORI2DEllipse : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DEllipse, QORBaseUnknown, "424387b5-df5b-5cac-bc4f-63c71c2664b7", "SketcherInterfaces")
  virtual void GetCenter(QORMathPoint2D& center) = 0;
  virtual void GetMajorDirection(QORMathDirection2D& direction) = 0;
  virtual double GetMajorRadius() = 0;
  virtual double GetMinorRadius() = 0;
};
QOR_HANDLE(QORI2DEllipse)
