#include "naming/labelling.h"

#include <algorithm>

#include "geometry/QORPlane.h"
#include "naming/QORReportErrors.h"
#include "naming/pieces.h"

namespace qor::naming {
void NotThere(const QORBaseUnknown_var& cell) {
  auto* error = new QORReportConnexityError;
  if (cell) error->PutList({cell});
  qor::Raise(error);
}

// Which of the names of a merged face is wanted; null when none is.
static const Label* WantedName(const QORBrpObject* node, const Nodes& as) {
  auto& names = node->Origins();
  auto wanted = std::ranges::find_first_of(names, as);
  return wanted == names.end() ? nullptr : (*wanted)->Name();
}

const Label* NameAmong(const Nodes& nodes, const Nodes& as) {
  auto* name = nodes.front()->Name();
  for (auto* node : nodes) {
    if (auto* wanted = WantedName(node, as)) return wanted;
    name = std::min(name, node->Name(), ComesBefore);
  }
  return name;
}

Label::List SidesOf(const ScopeIndex& index, int edge, const Nodes& as) {
  Label::List smallest, wanted;
  auto take = [](Label::List& best, const Label* first, const Label* second) {
    Label::List sides{first, second};
    if (best.empty() || std::ranges::lexicographical_compare(sides, best, ComesBefore)) best = std::move(sides);
  };
  auto& faces = index.cells[std::size_t(edge)].bounded;
  for (int first : faces)
    for (int second : faces) {
      if (first == second) continue;
      auto atFirst = index.NodesBeside(first, edge), atSecond = index.NodesBeside(second, edge);
      for (std::size_t i = 0; i < atFirst.size(); ++i) {
        take(smallest, atFirst[i]->Name(), atSecond[i]->Name());
        auto *one = WantedName(atFirst[i], as), *other = WantedName(atSecond[i], as);
        if (one && other) take(wanted, one, other);
      }
    }
  return wanted.empty() ? smallest : wanted;
}

// The label of a cell by the nodes around it, whatever else it names; none when one of them is missing.
static std::optional<Label> BareLabelOf(const ScopeIndex& index, int at, const Nodes& as) {
  auto& cell = index.cells[std::size_t(at)];
  auto border = [](const Label* name) { return Intern({.kind = Label::Border, .parts = {name}}); };
  if (cell.HasName()) {
    if (!cell.node) return std::nullopt;
    auto* wanted = WantedName(cell.node, as);
    auto* name = wanted ? wanted : cell.node->Name();
    return cell.IsBorder() ? *border(name) : *name;
  }
  auto around = index.Around(at);
  for (int other : around)
    if (!index.cells[std::size_t(other)].node) return std::nullopt;

  Label label;
  if (cell.type == CellType::InnerVertex) {
    label.kind = Label::Vertex;
    for (int other : around) {
      auto* name = NameAmong(index.NodesAt(other, at), as);
      label.parts.push_back(index.cells[std::size_t(other)].IsBorder() ? border(name) : name);
    }
    std::sort(label.parts.begin(), label.parts.end(), [](auto* a, auto* b) { return Text(a) < Text(b); });
    if (label.parts.size() == 2 && index.OrderAround(at).size() == 2) label.kind = Label::Corner;
    return label.parts.size() < 2 ? std::nullopt : std::optional(label);
  }
  label.kind = Label::Edge;
  label.parts = SidesOf(index, at, as);
  return label.parts.empty() ? std::nullopt : std::optional(label);
}

std::vector<int> EndsOfDivided(const ScopeIndex& index, int division) {
  std::vector<int> ends;
  for (int edge : index.cells[std::size_t(division)].bounded) {
    int at = division;
    do {
      auto& both = index.cells[std::size_t(edge)].boundary;
      auto other = std::ranges::find_if(both, [&](int end) { return end != at; });
      if (other == both.end() || *other == division) return {};
      at = *other;
      auto& around = index.cells[std::size_t(at)].bounded;
      edge = *std::ranges::find_if(around, [&](int next) { return next != edge; });
    } while (index.FacesAround(at).size() == 2);
    ends.push_back(at);
  }
  return ends;
}

bool MayHaveOthers(const ScopeIndex& index, int at) {
  auto& edge = index.cells[std::size_t(at)];
  if (edge.type != CellType::InnerEdge) return false;
  auto isCurved = [&](int face) { return !QORPlane_var(index.cells[std::size_t(face)].cell->geometry()); };
  if (std::ranges::any_of(edge.bounded, isCurved)) return true;
  std::vector<int> makers;
  for (int face : edge.bounded)
    for (auto* node : index.NodesBeside(face, at)) makers.push_back(node->Name()->tag);
  if (std::ranges::adjacent_find(makers, std::ranges::not_equal_to()) != makers.end()) return true;
  return std::ranges::any_of(edge.boundary, [&](int end) {
    return std::ranges::any_of(index.Around(end), [&](int face) {
      if (std::ranges::count(edge.bounded, face) || !index.cells[std::size_t(face)].node) return false;
      auto nodes = index.NodesAt(face, end);
      return std::ranges::none_of(nodes, [&](auto* node) { return node->Name()->tag == makers.front(); });
    });
  });
}

// All tops of a shape with several outlines have one name. What tells one of them from the others for good is what
// bounds it in that shape alone: later ones may hide, cut or lay bare its corners. Null when only a part of it is
// meant, or more than one.
static const Label* FindInShape(const ScopeIndex& index, const std::vector<Match>& all, int face, const Label* name) {
  const auto& origins = index.cells[std::size_t(face)].node->Origins();
  const auto origin = std::ranges::find(origins, name, &QORBrpObject::Name);
  if (std::ranges::count(origins, name, &QORBrpObject::Name) != 1) return nullptr;  // others have made them one
  if (std::ranges::count_if(all, [&](auto& match) { return Bears(match.nodes.front(), {*origin}); }) > 1)
    return nullptr;
  const auto* maker = (*origin)->GetCreatingScope();
  if (maker == &index.scope || maker->IsDeleted() || maker->IsPassive() || !maker->Has(*origin)) return nullptr;
  const ScopeIndex& made = maker->Index();
  const int whole = made.CellOfNode(made.GetNames().Bearers({*origin}).front());
  const Label* label = whole < 0 ? nullptr : FindLabel(made, whole, true);
  return label && label->kind == Label::Piece && !label->rank ? label : nullptr;
}

const Label* FindLabel(const ScopeIndex& index, int cell, bool isPiece, const Nodes& as) {
  auto bare = BareLabelOf(index, cell, as);
  if (!bare) return nullptr;
  auto* whole = Intern(*bare);
  if (!isPiece && index.cells[std::size_t(cell)].dimension) return whole;
  auto all = Search(index, whole).Run();
  if (bare->kind == Label::Node)
    if (auto* inShape = FindInShape(index, all, cell, whole)) return inShape;
  if (all.size() == 1 && !MayHaveOthers(index, cell)) return whole;
  auto own = std::find_if(all.begin(), all.end(), [&](auto& match) { return match.cell == cell; });
  if (own == all.end()) return nullptr;

  auto piece = std::size_t(own - all.begin());
  Pieces pieces(index, all);
  Label label = bare->kind == Label::Node ? Label{.kind = Label::Piece, .parts = {whole}} : *bare;
  if (index.cells[std::size_t(cell)].dimension) {
    auto end = pieces.RoundEndOf(piece, as);
    label.limits[0] = end.empty() ? pieces.LimitsOf(piece, as) : end;
    if (!end.empty() && !pieces.OnlyRing().empty()) label.rank = label.count = 1;
  }
  if (all.size() == 1 && label.limits[0].empty()) return whole;
  if (label.kind == Label::Edge) label.limits[1] = label.limits[0];
  auto alike = label.limits[0].empty() ? pieces.Unlimited() : pieces.Within(label.limits[0]);
  // Two edges may run from one corner to the same other one.
  if (!label.limits[0].empty() && TellsRoundEnd(*label.limits[0].front())) {
    pieces.TellRing(label, piece);
  } else if (label.limits[0].empty() ||
             (alike.size() > 1 && std::ranges::count(alike, piece) && !pieces.AreOne(alike))) {
    label.rank = pieces.RankAmong(alike, piece);
    label.count = int(alike.size());
  }
  return Intern(std::move(label));
}

const Label* FindLimit(const ScopeIndex& index, int cell, const Nodes& as) {
  auto* plain = FindLabel(index, cell, true, as);
  auto order = plain && plain->kind == Label::Vertex ? index.OrderAround(cell) : std::vector<int>();
  if (order.size() < 3) return plain;
  Label label{.kind = Label::Corner};
  for (int face : order) label.parts.push_back(NameAmong(index.NodesAt(face, cell), as));
  auto first =
      std::min_element(label.parts.begin(), label.parts.end(), [](auto* a, auto* b) { return Text(a) < Text(b); });
  std::rotate(label.parts.begin(), first, label.parts.end());
  auto* corner = Intern(std::move(label));
  return Search(index, corner).Run().size() == 1 ? corner : plain;
}

Nodes NodesIn(const ScopeIndex& index, const Label& edge) {
  Nodes nodes;
  for (auto* part : edge.parts) std::ranges::copy(index.GetNames().Find(part), std::back_inserter(nodes));
  return nodes;
}

const Label* Undivided(const ScopeIndex& index, const Label* edge) {
  const auto own = edge->kind == Label::Edge ? Find(index, edge) : std::vector<Match>();
  if (own.size() != 1 || edge->limits[0].empty() || TellsRoundEnd(*edge->limits[0].front())) return edge;
  Label label{.kind = Label::Edge, .parts = edge->parts};
  const auto all = Search(index, Intern(label)).Run();
  const auto found = std::ranges::find(all, own.front().cell, &Match::cell);
  if (found == all.end()) return edge;
  const Nodes as = NodesIn(index, *edge);
  const Pieces pieces(index, all);
  const auto piece = std::size_t(found - all.begin());
  const bool isOnRing = IsOnRing(index, found->cell);
  label.limits[0] = label.limits[1] = isOnRing ? pieces.OuterEndsOf(piece, as) : pieces.CutEndOf(piece, as);
  if (label.limits[0].empty()) return edge;
  if (!isOnRing)
    pieces.TellRing(label, piece);
  else if (!pieces.OnlyOne().empty())
    label.rank = label.count = 1;
  return Intern(std::move(label));
}

const Label* AtRoundEnd(const ScopeIndex& index, const Label* edge) {
  if (edge->kind != Label::Edge) return edge;
  const auto all = Search(index, Intern({.kind = Label::Edge, .parts = edge->parts})).Run();
  if (all.empty() || Find(index, edge).size() != all.size() || !IsOnRing(index, all.front().cell)) return edge;
  const Label::List end = Pieces(index, all).EndOfRing(0, NodesIn(index, *edge));
  if (end.empty()) return edge;
  return Intern({.kind = Label::Edge, .parts = edge->parts, .limits = {end, end}, .rank = 1, .count = 1});
}

const Label* LabelOf(const ScopeIndex& index, int cell, bool isPiece, const Nodes& as) {
  auto* label = FindLabel(index, cell, isPiece, as);
  if (!label) NotThere(index.cells[std::size_t(cell)].cell);
  auto isOfAnother = [&](auto* face) { return face->tag != label->parts.front()->tag; };
  if (label->kind == Label::Vertex && label->rank && std::ranges::any_of(label->parts, isOfAnother))
    return FindLimit(index, cell, as);
  if (!IsDivision(*label) || label->rank) return label;
  // It goes when the edge is one again, and any other division of it has the same faces.
  Label division = *label;
  for (int end : EndsOfDivided(index, cell))
    if (auto* limit = FindLimit(index, end, as)) AddOnce(division.limits[0], limit);
  return Intern(std::move(division));
}
}  // namespace qor::naming
