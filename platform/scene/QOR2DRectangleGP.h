#pragma once
// A rectangle between two opposite corners.
#include "scene/QOR2DPolylineGP.h"

class QOR2DRectangleGP : public QOR2DPolylineGP {
  QOR_CLASS(QOR2DRectangleGP, QOR2DPolylineGP)
  static constexpr bool CreatedByName = false;

  QOR2DRectangleGP(const QORMathPoint2Df& a, const QORMathPoint2Df& b, int = 0)
      : QOR2DPolylineGP({a, {b.x, a.y}, b, {a.x, b.y}}, 1) {}
};
