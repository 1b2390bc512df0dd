#pragma once
// Origin and normal of a shape's sketch.
#include "system/component.h"

class QORMathDirection;
class QORMathPoint;

class QORICharacteristicGeomElem : public QORBaseUnknown {
  QOR_INTERFACE(QORICharacteristicGeomElem, QORBaseUnknown, "2be5727a-bc12-11d2-bc8d-006094eb3062", "MecModInterfaces")
  virtual int GetCharacteristicOrigin(QORMathPoint& origin) = 0;
  virtual int GetCharacteristicNormal(QORMathDirection& normal) = 0;
};
QOR_HANDLE(QORICharacteristicGeomElem)
