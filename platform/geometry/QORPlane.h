#pragma once
#include "geometry/QORSurface.h"
class QORMathPlane;
QOR_DECLARE(QORPlane)

class QORPlane : public virtual QORSurface {
  QOR_INTERFACE(QORPlane, QORSurface, "7018acc2-a585-48fe-9ab0-6c3bc852ea4d", "QORGeometricObjects")

  virtual QORMathPlane GetMathPlane() = 0;                                                // position 94
  virtual void frame(QORMathPoint& origin, QORMathVector& first, QORMathVector& second);  // 95
  virtual void GetMathPlane(QORMathPlane& plane);                                         // 96
  virtual void originAndNormal(QORMathPoint& origin, QORMathVector& normal);              // 97
  QORMathPoint point(const QORSurParam& parameter) override;
  void derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) override;

  int invertsPoints() override { return 1; }

  int invert(const QORMathPoint& point, QORSurParam& parameter) override;
};
QOR_HANDLE(QORPlane)
