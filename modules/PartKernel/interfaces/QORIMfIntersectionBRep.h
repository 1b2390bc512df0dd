#pragma once
// Edge where two shapes intersect.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfIntersectionBRep : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfIntersectionBRep, QORBaseUnknown, "872d36cc-3d9c-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual void SetIntersectionShapes(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2) = 0;
  virtual void GetIntersectionShapes(QORISpecObject_var& shape1, QORISpecObject_var& shape2) = 0;
  virtual void UnsetIntersectionShapes() = 0;
};
QOR_HANDLE(QORIMfIntersectionBRep)
