#pragma once
// Where the ray of a pick met what was picked.
#include "system/component.h"

class QORMathPoint;

class QORGraphicElementIntersection : public QORBaseUnknown {
  QOR_INTERFACE(QORGraphicElementIntersection, QORBaseUnknown, "26e9bc2c-d6e7-42d4-a15b-2d41ea568c94", "Visualization")
  virtual QORMathPoint GetIntersection() = 0;
};
QOR_HANDLE(QORGraphicElementIntersection)
