#include "neighbours/sketch/settling/Drawn.h"

#include <algorithm>
#include <cmath>

#include "NumKit/QORMathConstants.h"

namespace neighbours {
// The angle under which one point sees the other, from 0 to a full turn.
static double AngleOf(const QORMathPoint2D& from, const QORMathPoint2D& to) {
  double angle = std::atan2(to.GetY() - from.GetY(), to.GetX() - from.GetX());
  return angle < 0 ? angle + QOR2PI : angle;
}

QORCrvLimits Drawn::Limits() const {
  if (shape == Line) return {0, At(0).DistanceTo(At(1))};
  if (shape == Circle) return {0, QOR2PI};
  double start = AngleOf(At(0), At(1)), end = AngleOf(At(0), At(2));
  return {start, end > start ? end : end + QOR2PI};
}

QORMathPoint2D Drawn::Evaluate(double parameter) const {
  double length = shape == Line ? At(0).DistanceTo(At(1)) : 0;
  if (shape == Line) return length > 0 ? At(0) + parameter / length * (At(1) - At(0)) : At(0);
  return At(0) + Radius() * QORMathVector2D(std::cos(parameter), std::sin(parameter));
}

// Beyond the end that is nearer.
double Drawn::ParameterNear(const QORMathPoint2D& point) const {
  if (shape == Line) return (point - At(0)) * (At(1) - At(0)) / At(0).DistanceTo(At(1));
  QORCrvLimits limits = Limits();
  double angle = AngleOf(At(0), point);
  if (angle < limits.low) angle += QOR2PI;
  return angle - limits.high > limits.low + QOR2PI - angle ? angle - QOR2PI : angle;
}

Drawn Shifted(Drawn drawn, const QORMathVector2D& way) {
  for (std::size_t i = 0; i < drawn.numbers.size() / 2 * 2; ++i) drawn.numbers[i] += i % 2 ? way.GetY() : way.GetX();
  return drawn;
}

// Each shape has its count of numbers.
Drawn::Shape ShapeOf(const std::vector<double>& numbers) {
  constexpr Drawn::Shape shapes[] = {Drawn::Nothing, Drawn::Nothing, Drawn::Point, Drawn::Circle,
                                     Drawn::Line,    Drawn::Nothing, Drawn::Arc};
  return numbers.size() < std::size(shapes) ? shapes[numbers.size()] : Drawn::Nothing;
}

bool AreNear(const std::vector<double>& some, const std::vector<double>& others) {
  return std::ranges::equal(some, others, [](double a, double b) { return std::abs(a - b) < Joined; });
}
}  // namespace neighbours
