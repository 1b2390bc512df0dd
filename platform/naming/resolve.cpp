#include "naming/resolve.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "NumKit/QORMathBox.h"
#include "naming/QORReportErrors.h"

namespace qor::naming {
namespace {
using Nodes = std::vector<QORBrpObject*>;

[[noreturn]] void NotThere(const QORBaseUnknown_var& cell = {}) {
  auto* error = new QORReportConnexityError;
  if (cell) error->PutList({cell});
  qor::Raise(error);
}

bool AnyBears(const Nodes& nodes, const Origins& names) {
  return std::any_of(nodes.begin(), nodes.end(), [&](auto* node) { return Bears(node, names); });
}

const Label* SmallestName(const Nodes& nodes) {
  auto* name = nodes.front()->Name();
  for (auto* node : nodes) name = std::min(name, node->Name(), ComesBefore);
  return name;
}

class Search {
 public:
  Search(const ScopeIndex& index, const Label* label) : index(index), label(label) {
    for (auto* part : label->kind == Label::Node ? Label::List{label} : label->parts) {
      auto found = index.names.Find(part);
      if (found.empty()) NotThere();
      names.push_back(std::move(found));
    }
  }

  std::vector<Match> Run() {
    switch (label->kind) {
      case Label::Node:
      case Label::Piece:
        return FindNodes(false);
      case Label::Border:
        return FindNodes(true);
      case Label::Edge:
        return FindBetween();
      default:
        return FindCorners();
    }
  }

 private:
  const IndexedCell& At(int cell) const { return index.cells[std::size_t(cell)]; }

  std::vector<int> CellsOf(const Origins& ofName) const {
    std::vector<int> cells;
    for (int position : index.names.Bearers(ofName))
      if (int cell = index.CellOfNode(position); cell >= 0) cells.push_back(cell);
    return cells;
  }

  std::vector<Match> FindNodes(bool areBorders) const {
    std::vector<Match> found;
    for (int cell : CellsOf(names[0]))
      if (At(cell).IsBorder() == areBorders) found.push_back({cell, {At(cell).node}});
    return found;
  }

  // What bounds the cells of one part of the label: of the one that has the fewest, so that an edge or corner of a face
  // with thousands is found at once.
  std::vector<int> FewestBounds() const {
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

  std::vector<int> BoundsOf(const std::vector<int>& cells) const {
    std::vector<int> bounds;
    for (int cell : cells) bounds.insert(bounds.end(), At(cell).boundary.begin(), At(cell).boundary.end());
    std::sort(bounds.begin(), bounds.end());
    bounds.erase(std::unique(bounds.begin(), bounds.end()), bounds.end());
    return bounds;
  }

  // Edges between two faces, or vertices between two wire edges.
  std::vector<Match> FindBetween() const {
    std::vector<Match> found;
    for (int cell : FewestBounds())
      if (auto match = MeetAt(cell)) found.push_back(*match);
    return found;
  }

  std::optional<Match> MeetAt(int cell) const {
    for (int first : At(cell).bounded)
      for (int second : At(cell).bounded)
        if (first != second && Meet(cell, first, second)) return Match{cell, {At(first).node, At(second).node}};
    return std::nullopt;
  }

  bool Meet(int cell, int first, int second) const {
    if (!At(first).node || !At(second).node) return false;
    auto atFirst = index.NodesBeside(first, cell), atSecond = index.NodesBeside(second, cell);
    for (std::size_t i = 0; i < atFirst.size(); ++i)
      if (Bears(atFirst[i], names[0]) && Bears(atSecond[i], names[1])) return true;
    return false;
  }

  std::vector<Match> FindCorners() const {
    auto corners = FewestBounds();
    if (!corners.empty() && At(corners.front()).dimension) corners = BoundsOf(corners);
    std::vector<Match> found;
    for (int vertex : corners) {
      auto around = index.Around(vertex);
      std::vector<int> partners;
      auto fits = [&](int i, int j) {
        int cell = around[std::size_t(j)];
        bool isBorder = label->parts[std::size_t(i)]->kind == Label::Border;
        return At(cell).node && At(cell).IsBorder() == isBorder &&
               AnyBears(index.NodesAt(cell, vertex), names[std::size_t(i)]);
      };
      if (!FindPartners(int(names.size()), int(around.size()), fits, &partners)) continue;
      found.push_back({vertex, {}});
      for (int j : partners) found.back().nodes.push_back(At(around[std::size_t(j)]).node);
    }
    return found;
  }

  const ScopeIndex& index;
  const Label* label;
  std::vector<Origins> names;  // for each part of the label
};

// Pieces of one face or edge are told apart by the faces that touch them.
class Pieces {
 public:
  Pieces(const ScopeIndex& index, const std::vector<Match>& all) : index(index), all(all) {
    for (auto& match : all) neighbours.push_back(Neighbours(match.cell));
  }

  // Of a piece's neighbours those that some other piece lacks.
  Label::List LimitsOf(std::size_t piece) const {
    Label::List limits;
    for (auto& neighbour : neighbours[piece]) {
      auto* name = SmallestName(neighbour);
      auto names = index.names.FindAnywhere(name);
      bool isShared = true;
      for (std::size_t i = 0; i < all.size(); ++i) isShared = isShared && Touches(i, names);
      if (!isShared) AddOnce(limits, name);
    }
    std::sort(limits.begin(), limits.end(), ComesBefore);
    return limits;
  }

  // The pieces that touch every limit that still exists; none when no limit does. The one that touches most would be
  // the neighbour of a piece that is gone.
  std::vector<std::size_t> Within(const Label::List& limits) const {
    std::vector<Origins> left;
    for (auto* limit : limits) {
      auto names = index.names.FindAnywhere(limit);
      bool isLeft = !index.names.Find(limit).empty();
      for (std::size_t i = 0; i < all.size() && !isLeft; ++i) isLeft = Touches(i, names);
      if (isLeft) left.push_back(std::move(names));
    }
    std::vector<std::size_t> found;
    for (std::size_t i = 0; i < all.size(); ++i) {
      bool touchesAll = std::all_of(left.begin(), left.end(), [&](auto& names) { return Touches(i, names); });
      if (touchesAll && left.empty() == limits.empty()) found.push_back(i);
    }
    return found;
  }

  // By place and size, never by the order of cells: the kernel changes it whenever a later operation is added.
  int RankAmong(const std::vector<std::size_t>& alike, std::size_t piece) const {
    int rank = 1;
    for (auto other : alike) rank += ComesFirst(other, piece);
    return rank;
  }

 private:
  const IndexedCell& At(int cell) const { return index.cells[std::size_t(cell)]; }

  // Faces over the edges of a face, wire edges over the ends of one; for other edges the faces at their ends.
  std::vector<Nodes> Neighbours(int cell) const {
    std::vector<Nodes> found;
    auto add = [&](int neighbour, Nodes nodes) {
      if (neighbour != cell && At(neighbour).node) found.push_back(std::move(nodes));
    };
    if (At(cell).type == CellType::Face || At(cell).type == CellType::WireEdge) {
      for (int edge : At(cell).boundary)
        for (int neighbour : At(edge).bounded) add(neighbour, index.NodesBeside(neighbour, edge));
    } else {
      auto& own = At(cell).bounded;
      for (int vertex : At(cell).boundary)
        for (int face : index.FacesAround(vertex))
          if (std::find(own.begin(), own.end(), face) == own.end()) add(face, index.NodesAt(face, vertex));
    }
    return found;
  }

  // What was made from a limit, such as its fillet, touches in its place.
  bool Touches(std::size_t piece, const Origins& limit) const {
    auto stands = [&](auto* node) { return Bears(node, limit) || IsMadeFrom(node, limit); };
    return std::any_of(neighbours[piece].begin(), neighbours[piece].end(),
                       [&](auto& nodes) { return std::any_of(nodes.begin(), nodes.end(), stands); });
  }

  bool ComesFirst(std::size_t a, std::size_t b) const {
    auto measure = [&](std::size_t piece) {
      std::array<double, 4> values{};  // centre, then size: rings may share a centre
      QORGeometry_var geometry = At(all[piece].cell).cell;
      auto box = geometry->box();
      if (box.IsEmpty()) return values;
      double low[3], high[3];
      box.GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      for (std::size_t i = 0; i < 3; ++i) {
        values[i] = (low[i] + high[i]) / 2;
        values[3] += high[i] - low[i];
      }
      return values;
    };
    constexpr double Resolution = 0.001;
    auto first = measure(a), second = measure(b);
    for (std::size_t i = 0; i < first.size(); ++i)
      if (std::abs(first[i] - second[i]) > Resolution) return first[i] < second[i];
    return false;
  }

  const ScopeIndex& index;
  const std::vector<Match>& all;
  std::vector<std::vector<Nodes>> neighbours;  // of each piece
};

// The label of a cell by the nodes around it, whatever else it names.
Label BareLabelOf(const ScopeIndex& index, int at) {
  auto& cell = index.cells[std::size_t(at)];
  auto nodeOf = [&](int other) {
    auto* node = index.cells[std::size_t(other)].node;
    if (!node) NotThere(cell.cell);
    return node;
  };
  auto border = [](const Label* name) { return Intern({.kind = Label::Border, .parts = {name}}); };

  if (cell.HasName()) {
    auto* name = nodeOf(at)->Name();
    return cell.IsBorder() ? *border(name) : *name;
  }
  Label label;
  if (cell.type == CellType::InnerVertex) {
    label.kind = Label::Vertex;
    for (int other : index.Around(at)) {
      nodeOf(other);
      auto* name = SmallestName(index.NodesAt(other, at));
      label.parts.push_back(index.cells[std::size_t(other)].IsBorder() ? border(name) : name);
    }
    std::sort(label.parts.begin(), label.parts.end(), [](auto* a, auto* b) { return Text(a) < Text(b); });
    if (label.parts.size() < 2) NotThere(cell.cell);
    return label;
  }
  label.kind = Label::Edge;
  auto comesBefore = [](const Label::List& a, const Label::List& b) {
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(), ComesBefore);
  };
  for (int first : cell.bounded)
    for (int second : cell.bounded) {
      if (first == second) continue;
      nodeOf(first);
      nodeOf(second);
      auto atFirst = index.NodesBeside(first, at), atSecond = index.NodesBeside(second, at);
      for (std::size_t i = 0; i < atFirst.size(); ++i) {
        Label::List sides{atFirst[i]->Name(), atSecond[i]->Name()};
        if (label.parts.empty() || comesBefore(sides, label.parts)) label.parts = std::move(sides);
      }
    }
  if (label.parts.empty()) NotThere(cell.cell);
  return label;
}
}  // namespace

std::vector<Match> Resolve(const ScopeIndex& index, const Label* label) {
  auto found = Search(index, label).Run();
  auto limits = label->limits[0];
  limits.insert(limits.end(), label->limits[1].begin(), label->limits[1].end());
  if (!limits.empty() || label->rank) {
    Pieces pieces(index, found);
    auto left = pieces.Within(limits);
    if (int(left.size()) != std::max(label->count, 1)) NotThere();
    auto isMeant = [&](std::size_t piece) { return !label->rank || pieces.RankAmong(left, piece) == label->rank; };
    auto meant = std::find_if(left.begin(), left.end(), isMeant);
    if (meant == left.end()) NotThere();
    found = {found[*meant]};
  }
  if (found.empty()) NotThere();
  return found;
}

const Label* LabelOf(const ScopeIndex& index, int cell, bool isPiece) {
  auto label = BareLabelOf(index, cell);
  auto* bare = Intern(label);
  if (!isPiece && index.cells[std::size_t(cell)].dimension) return bare;
  auto all = Search(index, bare).Run();
  if (all.size() == 1) return bare;
  auto own = std::find_if(all.begin(), all.end(), [&](auto& match) { return match.cell == cell; });
  if (own == all.end()) NotThere(index.cells[std::size_t(cell)].cell);

  auto piece = std::size_t(own - all.begin());
  Pieces pieces(index, all);
  auto limits = pieces.LimitsOf(piece);
  auto alike = pieces.Within(limits);
  if (label.kind == Label::Node) label = {.kind = Label::Piece, .parts = {bare}};
  label.limits[0] = limits;
  if (label.kind == Label::Edge) label.limits[1] = limits;
  if (alike.size() > 1) {
    label.rank = pieces.RankAmong(alike, piece);
    label.count = int(alike.size());
  }
  return Intern(std::move(label));
}
}  // namespace qor::naming
