#pragma once
// What an element of a sketch looks like, in numbers: millimetres in the plane of the sketch, and radians.
#include <algorithm>
#include <cmath>
#include <vector>

#include "NumKit/plane/QORMathPoint2D.h"
#include "geometry/QORCrvParam.h"

namespace neighbours {
// Ends closer to each other than this are one place, in millimetres.
inline constexpr double Joined = 1e-5;

struct Drawn {
  enum Shape { Nothing, Point, Line, Circle, Arc };

  Shape shape = Nothing;
  // Of a point x and y, of a line its ends, of a circle the centre and the radius, of an arc the centre and the ends,
  // between which it runs counterclockwise.
  std::vector<double> numbers = {};

  bool operator==(const Drawn&) const = default;

  explicit operator bool() const { return shape != Nothing; }

  bool IsRound() const { return shape == Circle || shape == Arc; }

  QORMathPoint2D At(int i) const { return {numbers[std::size_t(2 * i)], numbers[std::size_t(2 * i) + 1]}; }

  // Of a line, from its start to its end.
  QORMathVector2D Along() const { return At(1) - At(0); }

  // Whether it runs rather along the first axis of the sketch than along the second one, and whether exactly so.
  bool IsLevel() const { return std::abs(Along().GetY()) < std::abs(Along().GetX()); }

  bool IsStraight() const { return std::min(std::abs(Along().GetX()), std::abs(Along().GetY())) < Joined; }

  double Radius() const { return shape == Circle ? numbers[2] : At(0).DistanceTo(At(1)); }

  // The parameter of a line is the distance from its start, that of a round curve an angle.
  QORCrvLimits Limits() const;
  QORMathPoint2D Evaluate(double parameter) const;
  double ParameterNear(const QORMathPoint2D& point) const;  // also beyond the ends
};

Drawn Shifted(Drawn drawn, const QORMathVector2D& way);
Drawn::Shape ShapeOf(const std::vector<double>& numbers);
bool AreNear(const std::vector<double>& some, const std::vector<double>& others);  // the same but for rounding
}  // namespace neighbours
