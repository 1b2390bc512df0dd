#pragma once
// An arc of a circle in a plane; angles in radians count from the x direction.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "scene/QOR3DArcEllipseGP.h"

class QOR2DArcCircleGP : public QOR3DArcEllipseGP {
  QOR_CLASS(QOR2DArcCircleGP, QOR3DArcEllipseGP)
  static constexpr bool CreatedByName = false;

  QOR2DArcCircleGP(const QORMathPoint2Df& center, float radius, float start, float end, int = 0, int = 1)
      : QOR3DArcEllipseGP({center.x, center.y}, {radius, 0, 0}, {0, radius, 0}, start, end) {}
};
