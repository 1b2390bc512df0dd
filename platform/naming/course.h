#pragma once
// The pieces of an edge one behind the other, as the border of the first face that names it runs, anticlockwise as seen
// from outside. That tells from which side a piece leaves a corner: on the other side begins its neighbour.
#include <array>
#include <optional>
#include <set>
#include <vector>

#include "NumKit/QORMathPoint.h"
#include "naming/resolve.h"

namespace qor::naming {
class Course {
 public:
  enum Way { Begin, End };

  Course() = default;
  Course(const ScopeIndex& index, const std::vector<Match>& pieces);

  // Rings have no direction, nor have edges between parts of one face, borders, and whatever lies in no solid.
  bool IsKnown() const { return !ends.empty(); }

  int At(std::size_t piece, Way way) const { return ends[piece][way]; }  // position of the corner

  // The piece and those that it goes over into, up to one of the last.
  std::set<std::size_t> Follow(std::size_t piece, Way way, const std::set<std::size_t>& last) const;
  // The piece where one ends up that way over divisions; itself in a ring.
  std::size_t Outermost(std::size_t piece, Way way) const;
  // What lies from where one piece begins to where another ends, also over gaps between them. Nothing unless all this
  // is one line or circle, and the other one comes later there.
  std::set<std::size_t> Between(std::size_t first, std::size_t last) const;
  // How far along a straight piece, or its line beyond, one end of another piece lies. Nothing where that is elsewhere.
  std::optional<double> Reach(std::size_t piece, std::size_t other, Way way) const;
  // The same for where a face would cut that line if nothing covered it there.
  std::optional<double> Reach(std::size_t piece, const QORCell_var& face) const;
  // Whether one gets from the first of these to each other one over divisions.
  bool AreOne(const std::vector<std::size_t>& pieces) const;

 private:
  QORMathPoint PlaceOf(std::size_t piece, Way way) const;
  std::optional<double> Reach(std::size_t piece, const QORMathPoint& place) const;

  const ScopeIndex* index = nullptr;
  std::vector<int> edges;  // their positions
  std::vector<std::array<int, 2>> ends;
  std::set<int> divisions;  // corners where one piece goes over into the next: no other face is there
};
}  // namespace qor::naming
