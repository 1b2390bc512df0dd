#include "neighbours/sketch/join_ends.h"

#include <algorithm>

#include "neighbours/sketch/Drawn.h"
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

void JoinEnds(const std::vector<QORISpecObject_var>& elements) {
  std::vector<QORISpecObject_var> order = elements;
  std::ranges::stable_partition(order, [](auto& element) { return ReadDrawn(element).shape == Drawn::Arc; });
  std::vector<QORMathPoint2D> known;
  for (auto& element : order) {
    Drawn drawn = ReadDrawn(element);
    if (drawn.shape != Drawn::Line && drawn.shape != Drawn::Arc) continue;
    std::vector<double> numbers = drawn.numbers;
    std::vector<QORMathPoint2D> own;
    for (int end = drawn.shape == Drawn::Arc ? 1 : 0, last = end + 1; end <= last; ++end) {
      QORMathPoint2D place = drawn.At(end);
      auto near = std::ranges::find_if(known, [&](auto& one) { return one.DistanceTo(place) < MeantAsOne; });
      if (near != known.end() && near->DistanceTo(place) >= Joined) {
        place = *near;
        near->GetCoord(numbers[std::size_t(2 * end)], numbers[std::size_t(2 * end) + 1]);
      }
      own.push_back(place);
    }
    if (own[0].DistanceTo(own[1]) < Joined) continue;  // nothing would be left of it
    known.insert(known.end(), own.begin(), own.end());
    if (numbers == drawn.numbers) continue;
    if (drawn.shape == Drawn::Arc) MakeRound(numbers);
    WriteDrawn(element, numbers);
  }
}
}  // namespace neighbours
