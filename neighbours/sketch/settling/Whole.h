#pragma once
// Part of a drawing that moves as one: it turns about a point and shifts, and keeps its form.
#include <set>
#include <utility>
#include <vector>

#include "neighbours/sketch/settling/Picture.h"
#include "solver/descent.h"

namespace neighbours {
class Whole : public solver::System {
 public:
  struct Way {
    double x = 0, y = 0, turn = 0;  // first it turns, by so many radians
  };

  Whole(Picture& picture, const std::set<int>& elements, const QORMathPoint2D& pivot, double size);

  // Moves on from there until the conditions that tie it to the rest hold. Answers how far they are off in the end.
  double Go(const Way& from, bool mayTurn);

  void Place(const Way& there);

  const Way& GetWay() const { return way; }

  std::vector<double> Errors() override;
  std::vector<solver::Slope> Slopes() override;

  void Keep() override { kept = way; }

  void Step(const std::vector<double>& step) override;

 private:
  double ScaleOf(const Picture::Condition& tie) const { return tie.relation->Has(Relation::Directs) ? size : 1; }

  Picture& picture;
  const Numbers start;
  const QORMathPoint2D pivot;
  std::set<std::pair<int, int>> corners;        // places of their numbers
  std::vector<const Picture::Condition*> ties;  // to the rest
  Way way, kept;
};
}  // namespace neighbours
