#pragma once
// What selected axes, extremities and planes share.
#include "system/component.h"

QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORISpecObject)

class QORIMfBRepSubElem : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBRepSubElem, QORBaseUnknown, "896a37e2-a028-0000-0280-020b87000000", "RidadudovaZavuzaz")
  virtual QORGeometry_var ComputeGeometry(const QORIGeometricalElement_var& element) = 0;
  virtual short GetDimension() = 0;  // 1 axis, 0 extremity, 2 plane
  virtual void SetSubElementSupport(const QORISpecObject_var& support) = 0;
};
QOR_HANDLE(QORIMfBRepSubElem)
