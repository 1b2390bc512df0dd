#include "neighbours/sketch/join_ends.h"

#include <algorithm>

#include "neighbours/sketch/solve_sketch.h"

namespace neighbours {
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

void JoinEnds(std::vector<Drawn>& elements, double limit) {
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
    if (joined.numbers == drawn->numbers) continue;
    if (drawn->shape == Drawn::Arc) MakeRound(joined.numbers);
    *drawn = joined;
  }
}
}  // namespace neighbours
