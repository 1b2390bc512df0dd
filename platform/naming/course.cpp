#include "naming/course.h"

#include <algorithm>

namespace qor::naming {
// -1 where it is unknown.
static std::array<int, 2> EndsOf(const ScopeIndex& index, const Match& piece) {
  std::array<int, 2> ends{-1, -1};
  auto& edge = index.cells[std::size_t(piece.cell)];
  if (!index.body || edge.type != CellType::InnerEdge || piece.isEitherWay) return ends;
  auto faces = edge.cell->bounded(index.body);
  auto isFirst = [&](auto& face) {
    return index.cells[std::size_t(index.Find(face.cell))].node == piece.nodes.front();
  };
  auto first = std::find_if(faces.begin(), faces.end(), isFirst);
  int direction = first == faces.end() ? 0 : index.DirectionOutside(*first);
  if (!direction) return ends;
  for (int corner : edge.boundary)
    for (auto& [other, side] : index.cells[std::size_t(corner)].cell->bounded(index.body))
      if (index.Find(other) == piece.cell) ends[side == direction ? Course::Begin : Course::End] = corner;
  return ends;
}

Course::Course(const ScopeIndex& index, const std::vector<Match>& pieces) {
  for (auto& piece : pieces) ends.push_back(EndsOf(index, piece));
  if (std::ranges::any_of(ends, [](auto& both) { return both[Begin] < 0 || both[End] < 0; })) ends.clear();
  for (auto& one : ends)
    for (auto& next : ends)
      if (one[End] == next[Begin] && index.FacesAround(one[End]).size() == 2) divisions.insert(one[End]);
}

std::set<std::size_t> Course::Follow(std::size_t piece, Way way, const std::set<std::size_t>& last) const {
  std::set<std::size_t> found{piece};
  while (!last.count(piece) && divisions.count(ends[piece][way])) {
    auto isNext = [&](auto& other) { return other[way == Begin ? End : Begin] == ends[piece][way]; };
    piece = std::size_t(std::ranges::find_if(ends, isNext) - ends.begin());
    if (!found.insert(piece).second) break;  // once round
  }
  return found;
}

bool Course::AreOne(const std::vector<std::size_t>& pieces) const {
  if (!IsKnown() || pieces.empty()) return false;
  auto found = Follow(pieces.front(), End, {});
  found.merge(Follow(pieces.front(), Begin, {}));
  return std::ranges::all_of(pieces, [&](auto piece) { return found.count(piece) > 0; });
}
}  // namespace qor::naming
