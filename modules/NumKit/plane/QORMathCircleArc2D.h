#pragma once
// An arc of a circle in the plane, counter-clockwise from its start angle to its end angle.
#include "NumKit/plane/QORMathPoint2D.h"

class QORMathCircleArc2D {
 public:
  constexpr QORMathCircleArc2D() = default;  // empty
  // Runs from the first to the third point over the second; a whole circle when the first is the third. Other points on
  // a line raise an error.
  QORMathCircleArc2D(const QORMathPoint2D& first, const QORMathPoint2D& second, const QORMathPoint2D& third);

  short IsEmpty() const { return empty; }

  QORMathPoint2D GetCenter() const { return center; }

  void GetCenter(QORMathPoint2D& out) const { out = center; }

  double GetRadius() const { return radius; }

  double GetStartAngle() const { return startAngle; }

  double GetEndAngle() const { return endAngle; }

 private:
  QORMathPoint2D center;
  double radius = 0, startAngle = 0, endAngle = 0;
  short empty = 1;
};

std::ostream& operator<<(std::ostream&, const QORMathCircleArc2D&);

// Angles of the arc that starts in the first direction, passes the second and ends in the third, seen from its centre.
// The sense is 1 counter-clockwise, -1 clockwise, 0 undecided. 1: a full turn, 2: the second decides nothing, else 0.
long QORMathVectorsToAngles(const QORMathVector2D& first, const QORMathVector2D& second, const QORMathVector2D& third,
                            double& start, double& end, short& sense);
