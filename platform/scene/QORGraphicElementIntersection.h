#pragma once
// Where the ray of a pick met what was picked.
#include "system/component.h"

class QORMathPoint;

class QORGraphicElementIntersection : public QORBaseUnknown {
  QOR_INTERFACE(QORGraphicElementIntersection, QORBaseUnknown, "26e9bc2c-d6e7-42d4-a15b-2d41ea568c94", "Visualization")
  virtual QORMathPoint GetIntersection() = 0;
  virtual double GetPixelSize() = 0;  // the length behind one pixel there: the mouse tells a place no better
};
QOR_HANDLE(QORGraphicElementIntersection)
