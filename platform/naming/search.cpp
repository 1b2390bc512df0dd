#include "naming/search.h"

#include <algorithm>

namespace qor::naming {
bool IsDivision(const Label& corner) { return corner.kind == Label::Corner && corner.parts.size() == 2; }

bool IsSeam(const Label& corner) {
  return std::ranges::any_of(corner.parts, [&](auto* part) { return std::ranges::count(corner.parts, part) > 1; });
}

Search::Search(const ScopeIndex& index, const Label* label, Meaning meaning)
    : index(index), label(label), meaning(meaning) {
  for (auto* part : label->kind == Label::Node ? Label::List{label} : label->parts)
    names.push_back(meaning == Itself ? index.GetNames().Find(part) : index.GetNames().FindAnywhere(part));
}

std::vector<Match> Search::Run() const {
  if (std::any_of(names.begin(), names.end(), [](auto& ofPart) { return ofPart.empty(); })) return {};
  switch (label->kind) {
    case Label::Node:
    case Label::Piece:
      return FindNodes(false);
    case Label::Border:
      return FindNodes(true);
    case Label::Edge:
      return Among(FewestBounds());
    default:
      auto corners = FewestBounds();
      bool areEdges = !corners.empty() && At(corners.front()).dimension;
      return Among(areEdges ? BoundsOf(corners) : corners);
  }
}

bool Search::IsCornerOf(int face, int vertex) const {
  if (label->kind != Label::Corner || At(face).dimension < 2 || At(vertex).dimension) return true;
  const auto& around = index.OrderAround(vertex);
  std::size_t count = label->parts.size(), own = std::size_t(std::ranges::find(around, face) - around.begin());
  for (std::size_t part = 0; part < count; ++part) {
    if (!IsAt(vertex, part, face)) continue;
    for (bool isNext : {false, true}) {
      auto beside = [&](std::size_t at, std::size_t size) { return (at + (isNext ? 1 : size - 1)) % size; };
      if (IsAt(vertex, beside(part, count), around[beside(own, around.size())])) return true;
    }
  }
  return false;
}

std::optional<Match> Search::MatchAt(int cell) const {
  switch (label->kind) {
    case Label::Edge:
      return MeetAt(cell);
    case Label::Vertex:
    case Label::Corner:
      return At(cell).dimension ? std::nullopt : CornerAt(cell);
    default:
      return std::nullopt;
  }
}

const IndexedCell& Search::At(int cell) const { return index.cells[std::size_t(cell)]; }

bool Search::Stands(const QORBrpObject* node, const Origins& ofPart) const {
  return Bears(node, ofPart) || (meaning == InItsPlace && Joins(node, ofPart) && JoinsOnly(node, names));
}

std::vector<int> Search::CellsOf(const Origins& ofName) const {
  std::vector<int> cells;
  for (int position : index.GetNames().Bearers(ofName))
    if (int cell = index.CellOfNode(position); cell >= 0) cells.push_back(cell);
  return cells;
}

std::vector<Match> Search::FindNodes(bool areBorders) const {
  std::vector<Match> found;
  for (int cell : CellsOf(names[0]))
    if (At(cell).IsBorder() == areBorders) found.push_back({cell, {At(cell).node}});
  return found;
}

std::vector<int> Search::FewestBounds() const {
  std::vector<int> fewest;
  auto least = std::size_t(-1);
  for (auto& ofPart : names) {
    auto cells = CellsOf(ofPart);
    std::size_t sum = 0;
    for (int cell : cells) sum += At(cell).boundary.size();
    if (sum >= least) continue;
    least = sum;
    fewest = std::move(cells);
  }
  return BoundsOf(fewest);
}

std::vector<int> Search::BoundsOf(const std::vector<int>& cells) const {
  std::vector<int> bounds;
  for (int cell : cells) bounds.insert(bounds.end(), At(cell).boundary.begin(), At(cell).boundary.end());
  std::sort(bounds.begin(), bounds.end());
  bounds.erase(std::unique(bounds.begin(), bounds.end()), bounds.end());
  return bounds;
}

std::vector<Match> Search::Among(const std::vector<int>& cells) const {
  std::vector<Match> found;
  for (int cell : cells)
    if (auto match = MatchAt(cell)) found.push_back(*match);
  return found;
}

std::optional<Match> Search::MeetAt(int cell) const {
  for (int first : At(cell).bounded)
    for (int second : At(cell).bounded)
      if (first != second && Meet(cell, first, second))
        return Match{cell, {At(first).node, At(second).node}, Meet(cell, second, first)};
  return std::nullopt;
}

bool Search::Meet(int cell, int first, int second) const {
  if (!At(first).node || !At(second).node) return false;
  auto atFirst = index.NodesBeside(first, cell), atSecond = index.NodesBeside(second, cell);
  for (std::size_t i = 0; i < atFirst.size(); ++i)
    if (Stands(atFirst[i], names[0]) && Stands(atSecond[i], names[1])) return true;
  return false;
}

bool Search::IsAt(int vertex, std::size_t part, int cell) const {
  if (!At(cell).node || At(cell).IsBorder() != (label->parts[part]->kind == Label::Border)) return false;
  auto nodes = index.NodesAt(cell, vertex);
  return std::any_of(nodes.begin(), nodes.end(), [&](auto* node) { return Stands(node, names[part]); });
}

std::optional<Match> Search::CornerAt(int vertex) const {
  bool isOrdered = label->kind == Label::Corner;
  auto around = isOrdered ? index.OrderAround(vertex) : index.Around(vertex);
  if ((IsDivision(*label) || IsSeam(*label)) && around.size() != label->parts.size()) return std::nullopt;
  auto fits = [&](int i, int j) { return IsAt(vertex, std::size_t(i), around[std::size_t(j)]); };
  std::vector<int> partners;
  auto find = isOrdered ? FindPartnersAround : FindPartners;
  if (!find(int(names.size()), int(around.size()), fits, &partners)) return std::nullopt;
  Match match{vertex, {}};
  for (int j : partners) match.nodes.push_back(At(around[std::size_t(j)]).node);
  return match;
}
}  // namespace qor::naming
