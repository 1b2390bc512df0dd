#pragma once
// How conditions are brought to hold. Ways along slopes lead there (solving_glide.cpp); where none does, the changed
// values are reached one after the other, or a place is searched for (solving_search.cpp). A drawing that is turned
// inside out does not count (solving_sound.cpp).
#include <array>
#include <cmath>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "NumKit/QORMathConstants.h"
#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/Picture.h"
#include "solver/descent.h"

namespace neighbours {
// What is off by less, as a part of the drawing's size, held before.
inline constexpr double Unchanged = 1e-9;

// What lies closer together, as a part of the drawing's size, does so by rounding alone.
inline constexpr double Unseen = 1e-12;

// A condition is determined by others when no more than this part of its direction is left to it.
inline constexpr double Determined = 1e-5;

// Hardly any drawing needs a tenth of them.
inline constexpr int Ways = 20;

// Conditions that have something in common to move.
class Solving : public solver::System {
 public:
  Solving(Picture& picture, const std::vector<int>& conditions, bool keepsSides = false);
  bool Solve(int ways, int attempts);
  bool SolveAtOnce();  // where the shortest way leads there: that costs least
  std::vector<int> FindCore();
  std::vector<int> FindShrinking();
  std::vector<int> FindOthers(const std::vector<int>& known);
  bool CanHold(int attempts);

  std::vector<double> Errors() override;
  std::vector<solver::Slope> Slopes() override;

  bool IsInsideOut() const { return IsInsideOut(initial); }

  int vanished = -1;            // what would have to shrink to nothing
  bool mayBeInsideOut = false;  // whether a drawing that is turned inside out counts

  void Keep() override { kept = picture.numbers; }

  double Share(const std::vector<double>& step) const override;

  void Step(const std::vector<double>& step) override {
    for (std::size_t i = 0; i < free.size(); ++i) Number(free[i]) = kept[std::size_t(free[i])] + step[i];
  }

 private:
  struct Row {
    int condition;
    std::size_t part;  // of what it measures
    double scale;      // from the measure to the way that something moves when it changes
  };

  // Where the ends of a line lie along one coordinate.
  struct Span {
    int line, low, high;
  };

  void Free(int element);
  void FreeFamily();
  void FreeLooseEnds();
  void KeepSides();
  QORMathVector2D Along(int element) const;
  bool HasPassed(int element) const;

  double& Number(int place) { return picture.numbers[std::size_t(place)]; }

  template <class Number>
  std::vector<Number> Measure(int condition, int side) const;
  template <class Number, class Function>
  void ForEachRow(const Function& call) const;  // with its measure
  Numbers DirectionOf(const Row& row, const Sloped& measure) const;
  bool HasSides(int condition) const;
  double OffsetFromHeld(int condition) const;
  bool HasCrossed(int condition) const;
  double Leaning(int condition) const;
  QORMathPoint2D MiddleAround(int element);
  double LeaningOfFigures(int condition);
  void ChooseSides();
  bool Holds();
  std::vector<solver::Slope> Forms();
  void KeepIndependent();
  std::vector<Span> FindSpans();
  solver::Inertia InertiaWith(const std::vector<Span>& spans) const;
  bool GlideStraight();
  bool GlideIn(int parts, double rest, const std::vector<Span>& spans = {});
  int FindVanishing();
  Numbers GrowthOf(int element);
  Numbers GrowthOf(const std::vector<Span>& spans) const;
  bool IsDetermined(const Numbers& direction) const;
  bool Arrive();
  bool ArriveStraight();
  bool Glide();
  double Off(const Row& row) const;
  bool ReachInTurn(int ways, solver::System& elastic);
  bool ReachRest(std::vector<Row> held, const std::vector<Row>& open, solver::System& elastic, int& ways);
  bool Reach(const Row& row, bool isOther, solver::System& elastic);
  void StartBeside(int attempt, double way);
  bool Search(int attempts, solver::System& elastic);
  int FindVanished() const;
  bool IsInsideOut(const std::vector<Drawn>& before) const;
  bool IsSound(const std::vector<Drawn>& before);
  bool LeadsOn(const std::vector<Drawn>& before) const;
  std::vector<Drawn> Look() const;

  Picture& picture;
  const std::vector<int>& conditions;
  const bool keepsSides;                     // lines neither shrink nor turn round where others can give way
  std::vector<int> free, unknownOf, moving;  // places; by place; elements
  std::size_t asked;                         // so many of the free ones have conditions
  std::vector<Drawn> initial;                // what moves, at the start
  std::optional<Figures> figures;            // once somebody asks for them
  std::vector<Row> rows;
  std::vector<int> sides;  // by condition
  Numbers offsets;         // by condition, at the start
  Numbers kept, start;
  std::vector<Span> squeezed;             // what would shrink to nothing together
  std::vector<QORMathVector2D> headings;  // of elements on a way on which lines may pass nothing
};

template <class Number>
std::vector<Number> Solving::Measure(int condition, int side) const {
  return picture.MeasureOff<Number>(picture.conditions[std::size_t(condition)], side,
                                    [this](int element) { return HasPassed(element); });
}

template <class Number, class Function>
void Solving::ForEachRow(const Function& call) const {
  std::vector<Number> measured;
  int last = -1;
  for (const Row& row : rows) {
    if (row.condition != last) measured = Measure<Number>(row.condition, sides[std::size_t(row.condition)]);
    last = row.condition;
    call(row, measured[row.part]);
  }
}
}  // namespace neighbours
