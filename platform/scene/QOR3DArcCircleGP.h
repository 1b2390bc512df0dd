#pragma once
// An arc of a circle about the normal; angles in radians count from the reference direction.
#include "NumKit/QORMathDirectionf.h"
#include "scene/QOR3DArcEllipseGP.h"

class QOR3DArcCircleGP : public QOR3DArcEllipseGP {
  QOR_CLASS(QOR3DArcCircleGP, QOR3DArcEllipseGP)
  static constexpr bool CreatedByName = false;

  QOR3DArcCircleGP(const QORMathPointf& center, const QORMathDirectionf& normal, float radius,
                   const QORMathDirectionf& reference, float start, float end)
      : QOR3DArcEllipseGP(center, radius * reference, radius * (normal ^ reference), start, end) {}
};
