#include "neighbours/sketch/settling/join_ends.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Relation.h"

namespace neighbours {
// Solving leaves long arcs out of round by more than the kernel takes.
static bool IsRound(const Drawn& drawn) {
  constexpr double Seen = 1e-8;
  return drawn.shape != Drawn::Arc || std::abs(ArcIsRound.Measure(drawn, {}, {})[0]) < Seen;
}

// The nearest point from which both ends of the arc are equally far.
static void MakeRound(std::vector<double>& arc) {
  Drawn drawn{Drawn::Arc, arc};
  QORMathVector2D chord = drawn.At(2) - drawn.At(1);
  double square = chord * chord;
  if (!(square > 0)) return;
  QORMathPoint2D middle = drawn.At(1) + chord / 2;
  QORMathPoint2D centre = drawn.At(0) - (drawn.At(0) - middle) * chord / square * chord;
  arc[0] = centre.GetX();
  arc[1] = centre.GetY();
}

// The nearest place to the point where the line crosses the circle of the arc; the point itself where it hardly does.
static QORMathPoint2D Crossing(const Drawn& line, const Drawn& arc, const QORMathPoint2D& point) {
  QORMathVector2D way = line.Along(), toCentre = arc.At(0) - line.At(0);
  double square = way * way, middle = toCentre * way / square, radius = arc.Radius();
  double distance = (toCentre ^ way) / std::sqrt(square), half = std::sqrt(radius * radius - distance * distance);
  if (!(half > radius / 10)) return point;
  double side = (point - line.At(0)) * way / square < middle ? -1 : 1;
  return line.At(0) + (middle + side * half / std::sqrt(square)) * way;
}

// An arc that meets a line ends on it, where both stay as they were drawn. A line that followed the typed end of the
// arc would lean by as much, and turn to a very flat cone in place of a flat end.
static void EndOnLines(std::vector<Drawn>& elements, double limit) {
  auto isShort = [&](auto& drawn, int first) { return drawn.At(first).DistanceTo(drawn.At(first + 1)) < limit; };
  for (Drawn& arc : elements) {
    if (arc.shape != Drawn::Arc || isShort(arc, 1)) continue;
    for (const Drawn& line : elements) {
      if (line.shape != Drawn::Line || isShort(line, 0)) continue;
      for (int end : {1, 2}) {
        const QORMathPoint2D typed = arc.At(end);
        double gap = std::min(typed.DistanceTo(line.At(0)), typed.DistanceTo(line.At(1)));
        if (!(gap > 0 && gap < limit)) continue;
        const QORMathPoint2D crossing = Crossing(line, arc, typed);
        if (typed.DistanceTo(crossing) < limit)
          crossing.GetCoord(arc.numbers[std::size_t(2 * end)], arc.numbers[std::size_t(2 * end) + 1]);
      }
    }
  }
}

void JoinEnds(std::vector<Drawn>& elements, double limit) {
  EndOnLines(elements, limit);
  std::vector<Drawn*> order;
  for (Drawn& drawn : elements)
    if (drawn.shape == Drawn::Line || drawn.shape == Drawn::Arc) order.push_back(&drawn);
  std::ranges::stable_partition(order, [](auto* drawn) { return drawn->shape == Drawn::Arc; });
  std::ranges::stable_partition(order, [&](auto* drawn) {  // small steps stay
    return drawn->shape == Drawn::Line && drawn->At(0).DistanceTo(drawn->At(1)) < limit;
  });
  std::vector<QORMathPoint2D> known;
  for (Drawn* drawn : order) {
    Drawn joined = *drawn;
    int first = drawn->shape == Drawn::Arc ? 1 : 0;
    for (int end : {first, first + 1}) {
      auto distance = [&](auto& one) { return one.DistanceTo(drawn->At(end)); };
      auto near = std::ranges::min_element(known, {}, distance);
      if (near != known.end() && distance(*near) < limit)
        near->GetCoord(joined.numbers[std::size_t(2 * end)], joined.numbers[std::size_t(2 * end) + 1]);
    }
    if (joined.At(first).DistanceTo(joined.At(first + 1)) < Joined) continue;  // nothing would be left of it
    known.insert(known.end(), {joined.At(first), joined.At(first + 1)});
    if (joined.numbers == drawn->numbers && IsRound(joined)) continue;
    if (drawn->shape == Drawn::Arc) MakeRound(joined.numbers);
    *drawn = joined;
  }
}
}  // namespace neighbours
