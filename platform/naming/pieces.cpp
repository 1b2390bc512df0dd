#include "naming/pieces.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORElementarySurface.h"
#include "geometry/QORIZRKObject.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORSphere.h"
#include "geometry/way_round.h"
#include "naming/QORBrpGraph.h"
#include "naming/labelling.h"

namespace qor::naming {
static constexpr double SmallestTurn = 1e-6;  // angle

bool IsOnRing(const ScopeIndex& index, int at) {
  auto& edge = index.cells[std::size_t(at)];
  auto isOneOf = [&]<class... Surface>(int face) {
    auto surface = index.cells[std::size_t(face)].cell->geometry();
    return (bool(qor::Var<Surface>(surface)) || ...);
  };
  auto isPlane = [&](int face) { return isOneOf.operator()<QORPlane>(face); };
  auto isRound = [&](int face) { return isOneOf.operator()<QORCylinder, QORCone, QORSphere>(face); };
  return !QORLine_var(edge.cell->geometry()) && std::ranges::any_of(edge.bounded, isPlane) &&
         std::ranges::any_of(edge.bounded, isRound);
}

bool IsWholeRing(const ScopeIndex& index, int at) {
  return index.cells[std::size_t(at)].boundary.empty() && IsOnRing(index, at);
}

// All parts of an edge that leads back to its begin; empty when it ends somewhere.
static std::vector<int> RingOf(const ScopeIndex& index, int edge) {
  std::vector<int> ring{edge};
  for (std::size_t i = 0; i < ring.size(); ++i)
    for (int corner : index.cells[std::size_t(ring[i])].boundary) {
      auto& around = index.cells[std::size_t(corner)].bounded;
      if (around.size() > 2 || index.FacesAround(corner).size() != 2) return {};
      for (int next : around) AddOnce(ring, next);
    }
  return ring;
}

Pieces::Pieces(const ScopeIndex& index, const std::vector<Match>& all) : index(index), all(all), course(index, all) {
  for (auto& match : all) bounds.push_back(BoundsOf(match.cell));
}

Label::List Pieces::RoundEndOf(std::size_t piece, const Nodes& as) const {
  return IsRing(piece) && !IsWholeRing(index, all[piece].cell) ? EndOfRing(piece, as) : Label::List();
}

Label::List Pieces::EndOfRing(std::size_t piece, const Nodes& as) const {
  const auto ends = RoundEndsOf(all[piece].cell);
  if (ends.empty()) return {};
  return {Intern({.kind = ends.front().second, .parts = {NameAmong({ends.front().first}, as)}})};
}

Label::List Pieces::LimitsOf(std::size_t piece, const Nodes& as) const {
  Label::List limits;
  if (course.IsKnown()) return EndsOf(piece, piece, as);
  for (int bound : bounds[piece]) {
    bool isShared = std::count_if(bounds.begin(), bounds.end(), [&](auto& one) { return one.count(bound) > 0; }) > 1;
    if (auto* limit = isShared ? nullptr : FindLimit(index, bound, as)) AddOnce(limits, limit);
  }
  auto age = [](const Label* limit) {
    auto tags = Tags(limit);
    return std::make_tuple(limit->rank, *std::max_element(tags.begin(), tags.end()), Text(limit).Characters());
  };
  std::sort(limits.begin(), limits.end(), [&](auto* a, auto* b) { return age(a) < age(b); });
  if (limits.size() > MostLimits) limits.erase(limits.begin() + MostLimits - 1, limits.end() - 1);
  return limits;
}

Label::List Pieces::OuterEndsOf(std::size_t piece, const Nodes& as) const {
  if (!course.IsKnown()) return {};
  return EndsOf(course.Outermost(piece, Course::Begin), course.Outermost(piece, Course::End), as);
}

Label::List Pieces::CutEndOf(std::size_t piece, const Nodes& as) const {
  const int edge = all[piece].cell;
  double farthest = SmallestTurn;
  Label::List end;
  for (int face : At(edge).bounded) {  // of two round faces it runs farther round the narrower one, which ends there
    const double turn = qor::WayRound(At(face).cell, At(edge).cell).u;
    if (std::abs(turn) <= farthest) continue;
    farthest = std::abs(turn);
    end = {Intern(
        {.kind = turn > 0 ? Label::Lower : Label::Upper, .parts = {NameAmong(index.NodesBeside(face, edge), as)}})};
  }
  const auto parts = end.empty() ? std::vector<std::size_t>() : AtRoundEnd(*end.front());
  if (!std::ranges::count(parts, piece)) return {};
  const auto rings = Apart(parts, end);
  return rings.size() == 1 || std::ranges::all_of(rings, [&](auto& ring) { return IsClosed(ring); }) ? end
                                                                                                     : Label::List();
}

void Pieces::TellRing(Label& label, std::size_t piece) const {
  const auto rings = Apart(AtRoundEnd(*label.limits[0].front()), label.limits[0]);
  const auto own = std::ranges::find_if(rings, [&](auto& ring) { return std::ranges::count(ring, piece) > 0; });
  if (rings.size() < 2 || own == rings.end()) return;
  Label end = *label.limits[0].front();
  end.rank = int(own - rings.begin()) + 1;
  end.count = int(rings.size());
  label.limits[0] = label.limits[1] = {Intern(std::move(end))};
}

std::vector<std::vector<std::size_t>> Pieces::Apart(std::vector<std::size_t> pieces, const Label::List& limits) const {
  std::vector<std::vector<std::size_t>> found;
  while (!pieces.empty()) {
    found.push_back(HangingOn(pieces.front(), pieces));
    std::erase_if(pieces, [&](auto piece) { return std::ranges::count(found.back(), piece) > 0; });
  }
  const QORMathVector axis = AxisOf(limits);
  std::ranges::sort(found, [&](auto& a, auto& b) { return ComesFirst(a.front(), b.front(), axis); });
  return found;
}

std::vector<std::size_t> Pieces::Within(const Label::List& given) const {
  if (given.front()->kind == Label::Node) return Beside(given);
  if (TellsRoundEnd(*given.front())) return AtRoundEnd(*given.front());
  bool tellsWay = TellsWay(*given.front());
  if (tellsWay && course.IsKnown()) return Along(given);
  Label::List limits;
  std::set<std::size_t> found;
  for (auto* limit : given) {
    std::set<std::size_t> bounded;
    for (auto* name : tellsWay ? limit->parts : Label::List{limit})
      if (bounded.empty()) bounded = BoundedBy(name);
    found.merge(bounded);
    limits.push_back(tellsWay ? limit->parts.front() : limit);
  }
  // Nothing bounds the piece any more because the features are gone that parted it from the others, or the edge has
  // closed to a ring.
  const bool isOne = found.empty() && all.size() == 1;
  auto isUndone = [&](auto* limit) { return IsUndone(limit) && Names(limit, all[0]); };
  if (isOne && ((!IsParted(all[0].cell) && std::ranges::all_of(limits, isUndone)) ||
                (tellsWay && IsWholeRing(index, all[0].cell))))
    found.insert(0);
  return {found.begin(), found.end()};
}

bool Pieces::AreOne(const std::vector<std::size_t>& pieces) const {
  if (pieces.empty() || course.AreOne(pieces)) return !pieces.empty();
  auto ring = RingOf(index, all[pieces.front()].cell);
  return std::ranges::all_of(pieces, [&](auto piece) { return std::ranges::count(ring, all[piece].cell) > 0; });
}

std::vector<std::size_t> Pieces::PartsOfFace(const std::vector<std::size_t>& faces, const Label::List& limits) const {
  std::map<int, int> walls;  // with the number of corners at which each of them ends
  for (auto* limit : limits)
    for (auto& corner : Find(index, limit))
      if (!At(corner.cell).dimension)
        for (int wall : index.FacesAround(corner.cell)) ++walls[wall];
  for (auto& match : all) walls.erase(match.cell);

  auto parts = [&](auto& wall) {
    auto isOn = [&](int side) { return [&, side](auto face) { return SideOf(wall.first, face) == side; }; };
    return std::ranges::any_of(faces, isOn(1)) && std::ranges::any_of(faces, isOn(-1));
  };
  if (faces.empty() || std::ranges::any_of(walls, parts)) return {};

  // Where the walls lead all round without any bend inwards, all between them is meant, also without a corner.
  auto encloses = [&](auto& wall) {
    return wall.second == 2 && std::ranges::all_of(faces, [&](auto face) { return SideOf(wall.first, face) != 0; });
  };
  const int own = all[faces.front()].cell;
  const bool isFlat = bool(QORPlane_var(At(own).cell->geometry()));
  if (!isFlat || walls.size() != limits.size() || !std::ranges::all_of(walls, encloses)) return faces;
  auto between = Every();
  std::erase_if(between, [&](auto face) {
    auto isBehind = [&](auto& wall) { return SideOf(wall.first, face) != SideOf(wall.first, faces.front()); };
    return SideOf(own, face) || std::ranges::any_of(walls, isBehind);
  });
  return between;
}

std::set<std::size_t> Pieces::PartsOf(const Label::List& limits) const {
  if (limits.empty() || !TellsWay(*limits.front()) || !course.IsKnown()) return {};
  const Ends ends = FindEnds(limits);
  const bool areClear = ends[0].size() == 1 && ends[1].size() == 1;
  return areClear ? course.Between(*ends[0].begin(), *ends[1].begin()) : std::set<std::size_t>();
}

bool Pieces::HasLostEnd(const Label::List& limits) const {
  if (!course.IsKnown()) return false;
  return std::ranges::any_of(FindEnds(limits), [](auto& end) { return end.empty(); });
}

bool Pieces::IsInverted(const Label::List& limits) const {
  if (!course.IsKnown()) return false;
  const Ends ends = FindEnds(limits);
  const auto& known = ends[0].empty() ? ends[1] : ends[0];
  const bool isWhole = std::ranges::find_first_of(ends[0], ends[1]) != ends[0].end();
  if (known.empty() || isWhole) return false;
  const std::size_t piece = *known.begin();
  std::optional<double> reach[2];
  for (auto way : {Course::Begin, Course::End})
    if (!ends[way].empty()) reach[way] = course.Reach(piece, *ends[way].begin(), way);
  for (auto* limit : limits)
    for (auto* corner : limit->parts)
      if (auto& found = reach[limit->kind == Label::Begin ? Course::Begin : Course::End]; !found)
        found = ReachOfCovered(corner, piece);
  return reach[0] && reach[1] && *reach[1] <= *reach[0];
}

std::vector<std::size_t> Pieces::Every() const {
  std::vector<std::size_t> every(all.size());
  std::iota(every.begin(), every.end(), 0);
  return every;
}

std::vector<std::size_t> Pieces::OnlyOne() const { return AreOne(Every()) ? Every() : std::vector<std::size_t>(); }

std::vector<std::size_t> Pieces::OnlyRing() const { return IsRing(0) ? OnlyOne() : std::vector<std::size_t>(); }

std::vector<std::size_t> Pieces::Unlimited() const {
  std::vector<std::size_t> found;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (!At(all[i].cell).dimension || LimitsOf(i).empty()) found.push_back(i);
  return found;
}

int Pieces::RankAmong(const std::vector<std::size_t>& alike, std::size_t piece) const {
  int rank = 1;
  for (auto other : alike) rank += ComesFirst(other, piece, {});
  return rank;
}

const IndexedCell& Pieces::At(int cell) const { return index.cells[std::size_t(cell)]; }

std::set<int> Pieces::BoundsOf(int cell) const {
  auto& boundary = At(cell).boundary;
  if (At(cell).dimension < 2) return {boundary.begin(), boundary.end()};
  std::set<int> found;
  for (int edge : boundary) {
    auto& ends = At(edge).boundary;
    found.insert(ends.begin(), ends.end());
    if (ends.empty()) found.insert(edge);
  }
  return found;
}

Label::List Pieces::EndsOf(std::size_t first, std::size_t last, const Nodes& as) const {
  Label::List limits;
  for (auto way : {Course::Begin, Course::End}) {
    auto names = NamesOfEnd(way == Course::Begin ? first : last, way, as);
    auto kind = way == Course::Begin ? Label::Begin : Label::End;
    if (!names.empty()) limits.push_back(Intern({.kind = kind, .parts = std::move(names)}));
  }
  return limits;
}

Label::List Pieces::NamesOfEnd(std::size_t piece, Course::Way way, const Nodes& as) const {
  const int corner = course.At(piece, way);
  Label::List names;
  if (auto* name = FindLimit(index, corner, as)) names.push_back(name);
  for (auto* side : SidesOf(index, all[piece].cell, as)) {
    Nodes ofMaker;
    for (int face : index.FacesAround(corner))
      for (auto* node : index.NodesAt(face, corner))
        if (node)
          std::ranges::copy_if(node->Origins(), std::back_inserter(ofMaker),
                               [&](auto* name) { return name->Name()->tag == side->tag; });
    if (auto* name = FindLimit(index, corner, ofMaker)) AddOnce(names, name);
  }
  return names;
}

std::set<std::size_t> Pieces::Leaving(const Label* corner, Course::Way way) const {
  auto search = [&](auto&& isCorner) {
    std::set<std::size_t> found;
    for (std::size_t i = 0; i < all.size(); ++i)
      if (isCorner(course.At(i, way))) found.insert(i);
    return found;
  };
  std::set<int> corners;
  for (auto& match : Find(index, corner)) corners.insert(match.cell);
  const auto found = search([&](int at) { return corners.count(at) > 0; });
  if (!found.empty() || IsDivision(*corner) || corner->rank) return found;
  const Search inItsPlace(index, corner, Search::InItsPlace);
  return search([&](int at) { return inItsPlace.MatchAt(at).has_value(); });
}

Pieces::Ends Pieces::FindEnds(const Label::List& limits) const {
  Ends ends;
  for (auto* limit : limits) {
    auto way = limit->kind == Label::Begin ? Course::Begin : Course::End;
    for (auto* corner : limit->parts)
      if (ends[way].empty()) ends[way] = Leaving(corner, way);
  }
  return ends;
}

std::optional<double> Pieces::ReachOfCovered(const Label* corner, std::size_t piece) const {
  for (auto* part : corner->parts) {
    const auto* maker = part->kind == Label::Node ? index.scope.GetGraph()->FindScope(part->tag) : nullptr;
    const auto names = index.GetNames().Find(part);
    if (!maker || std::ranges::any_of(all[piece].nodes, [&](auto* side) { return Bears(side, names); })) continue;
    const ScopeIndex& made = maker->Index();
    for (int wall : made.GetNames().Bearers(made.GetNames().Find(part)))
      if (const int face = made.CellOfNode(wall); face >= 0 && made.cells[std::size_t(face)].dimension == 2)
        if (const auto reach = course.Reach(piece, made.cells[std::size_t(face)].cell)) return reach;
  }
  return {};
}

// Where roundings meet, a face that comes from none of their edges may fill a gap. Once they meet without one, it is
// gone, and its corners tell nothing any more.
bool Pieces::EndedAtPatch(const Label* limit) const {
  return std::ranges::any_of(limit->parts.front()->parts, [&](auto* face) {
    return face->kind == Label::Node && face->name.empty() && face->parts.empty() &&
           index.GetNames().Find(face).empty();
  });
}

// Between parts of a face that is whole now.
static bool EndedWithinFace(const Label* limit) {
  const Label& corner = *limit->parts.front();
  return IsDivision(corner) || IsSeam(corner);
}

std::vector<std::size_t> Pieces::Along(const Label::List& limits) const {
  const Ends ends = FindEnds(limits);
  std::set<std::size_t> found;
  for (auto [from, to] : {std::pair{Course::Begin, Course::End}, std::pair{Course::End, Course::Begin}})
    for (auto piece : ends[from]) found.merge(course.Follow(piece, to, ends[to]));
  if (!found.empty()) return {found.begin(), found.end()};
  const bool areGone =
      std::ranges::all_of(limits, [&](auto* limit) { return EndedAtPatch(limit) || EndedWithinFace(limit); });
  return areGone ? OnlyOne() : InWhole();
}

std::vector<std::size_t> Pieces::InWhole() const {
  const auto pieces = Every();
  auto isWhole = [&](auto& match) { return IsWholeRing(index, match.cell) || !MayHaveOthers(index, match.cell); };
  bool isOne = all.size() == 1 || AreOne(pieces);
  return isOne && std::ranges::all_of(all, isWhole) ? pieces : std::vector<std::size_t>();
}

std::vector<std::size_t> Pieces::HangingOn(std::size_t first, const std::vector<std::size_t>& pieces) const {
  std::vector<std::size_t> reached{first};
  for (std::size_t i = 0; i < reached.size(); ++i)
    for (auto piece : pieces)
      if (std::ranges::find_first_of(bounds[reached[i]], bounds[piece]) != bounds[reached[i]].end())
        AddOnce(reached, piece);
  return reached;
}

bool Pieces::IsClosed(const std::vector<std::size_t>& pieces) const {
  return std::ranges::all_of(pieces, [&](auto piece) {
    return std::ranges::all_of(bounds[piece], [&](int corner) {
      return std::ranges::count_if(pieces, [&](auto other) { return bounds[other].count(corner) > 0; }) == 2;
    });
  });
}

bool Pieces::IsRing(std::size_t piece) const {
  int cell = all[piece].cell;
  return At(cell).dimension == 1 && !RingOf(index, cell).empty();
}

Pieces::RoundEnds Pieces::RoundEndsOf(int edge, const Origins& wanted) const {
  std::vector<int> edges{edge};
  for (std::size_t i = 0; i < edges.size(); ++i) {
    auto ends = OwnRoundEndsOf(edges[i]);
    std::erase_if(ends, [&](auto& end) { return !wanted.empty() && !Bears(end.first, wanted); });
    if (!ends.empty()) return ends;
    for (int face : At(edges[i]).bounded)
      if (IsFree(face))
        for (int beside : At(face).boundary) AddOnce(edges, beside);
  }
  return {};
}

bool Pieces::IsFree(int face) const {
  QORGeometry_var surface = At(face).cell->geometry();
  QORIZRKObject_var kind = surface;
  return kind && !QORPlane_var(surface) && !kind->isA(qor::RunsRoundAxis);
}

Pieces::RoundEnds Pieces::OwnRoundEndsOf(int edge) const {
  RoundEnds ends;
  auto parts = RingOf(index, edge);
  const double enough = parts.empty() ? SmallestTurn : QORPI;
  if (parts.empty()) parts.push_back(edge);
  for (int face : At(edge).bounded) {
    QORSurParam way;
    for (int part : parts) {
      QORSurParam more = qor::WayRound(At(face).cell, At(part).cell);
      way = {way.u + more.u, way.v + more.v};
    }
    double turn = std::abs(way.u) > enough ? way.u : way.v;
    if (std::abs(turn) > enough)
      for (auto* node : index.NodesBeside(face, edge)) ends.emplace_back(node, turn > 0 ? Label::Lower : Label::Upper);
  }
  std::ranges::sort(ends, [](auto& a, auto& b) { return ComesBefore(a.first->Name(), b.first->Name()); });
  return ends;
}

std::vector<std::size_t> Pieces::AtRoundEnd(const Label& end) const {
  std::vector<std::size_t> found;
  auto face = index.GetNames().Find(end.parts.front());
  for (std::size_t i = 0; !face.empty() && i < all.size(); ++i)
    if (auto ends = RoundEndsOf(all[i].cell, face); !ends.empty() && ends.front().second == end.kind)
      found.push_back(i);
  return found;
}

QORMathVector Pieces::AxisOf(const Label::List& limits) const {
  if (limits.empty() || !TellsRoundEnd(*limits.front())) return {};
  for (int position : index.GetNames().Bearers(index.GetNames().Find(limits.front()->parts.front()))) {
    const int face = index.CellOfNode(position);
    const QORElementarySurface_var surface = face < 0 ? nullptr : At(face).cell->geometry();
    if (surface) return surface->GetAxis().GetThirdDirection();
  }
  return {};
}

std::set<std::size_t> Pieces::BoundedBy(const Label* limit) const {
  std::set<int> cells;
  for (auto& match : Find(index, limit)) cells.insert(match.cell);
  const Search search(index, limit);
  std::set<std::size_t> found;
  for (std::size_t i = 0; i < all.size(); ++i)
    if (std::ranges::any_of(bounds[i], [&](int at) { return cells.count(at) && search.IsCornerOf(all[i].cell, at); }))
      found.insert(i);
  return found;
}

int Pieces::SideOf(int wall, std::size_t face) const {
  const QORPlane_var surface = At(wall).cell->geometry();
  if (!surface) return 0;
  const QORMathPlane plane = surface->GetMathPlane();
  double least = 0, most = 0;
  for (int bound : bounds[face]) {
    const auto box = QORGeometry_var(At(bound).cell)->box();
    const QORMathPoint middle = (box.GetStartPoint() + box.GetEndPoint()) / 2;
    const double distance = (middle - plane.GetOrigin()) * plane.GetNormal();
    least = std::min(least, distance);
    most = std::max(most, distance);
  }
  return (most > Resolution) - (least < -Resolution);
}

bool Pieces::Names(const Label* limit, const Match& piece) const {
  return std::ranges::any_of(limit->parts, [&](auto* part) {
    auto names = index.GetNames().Find(part);
    return std::ranges::any_of(piece.nodes, [&](auto* node) { return Bears(node, names); });
  });
}

bool Pieces::IsParted(int cell) const {
  if (At(cell).dimension < 2 || !At(cell).node) return false;
  int maker = At(cell).node->Name()->tag;
  return std::ranges::any_of(At(cell).boundary, [&](int edge) {
    return std::ranges::any_of(At(edge).bounded, [&](int beside) {
      return beside != cell && At(beside).node && At(beside).node->Name()->tag != maker;
    });
  });
}

bool Pieces::IsUndone(const Label* limit) const {
  auto* graph = index.scope.GetGraph();
  auto tags = Tags(limit);
  return std::any_of(tags.begin(), tags.end(), [&](int tag) { return tag > 0 ? !graph->FindScope(tag) : tag < 0; });
}

std::vector<std::size_t> Pieces::Beside(const Label::List& faces) const {
  std::vector<std::size_t> found;
  for (std::size_t i = 0; i < all.size(); ++i) {
    auto around = NodesAround(all[i].cell);
    auto isTouched = [&](auto* face) {
      auto names = index.GetNames().FindAnywhere(face);
      return std::any_of(around.begin(), around.end(),
                         [&](auto* node) { return Bears(node, names) || Joins(node, names); });
    };
    if (std::all_of(faces.begin(), faces.end(), isTouched)) found.push_back(i);
  }
  return found;
}

Nodes Pieces::NodesAround(int cell) const {
  Nodes found;
  for (int bound : At(cell).boundary) {
    bool isEdge = At(bound).dimension == 1;
    for (int neighbour : isEdge ? At(bound).bounded : index.Around(bound)) {
      auto& own = At(cell).bounded;
      if (neighbour == cell || !At(neighbour).node || std::count(own.begin(), own.end(), neighbour)) continue;
      for (auto* node : isEdge ? index.NodesBeside(neighbour, bound) : index.NodesAt(neighbour, bound))
        found.push_back(node);
    }
  }
  return found;
}

bool Pieces::ComesFirst(std::size_t a, std::size_t b, const QORMathVector& axis) const {
  auto measure = [&](std::size_t piece) {
    std::array<double, 5> values{};  // along the axis, centre, then size: rings may share a centre
    QORGeometry_var geometry = At(all[piece].cell).cell;
    auto box = geometry->box();
    if (box.IsEmpty()) return values;
    double low[3], high[3];
    box.GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
    for (std::size_t i = 0; i < 3; ++i) {
      values[i + 1] = (low[i] + high[i]) / 2;
      values[4] += high[i] - low[i];
    }
    values[0] = QORMathVector(values[1], values[2], values[3]) * axis;
    return values;
  };
  auto first = measure(a), second = measure(b);
  for (std::size_t i = 0; i < first.size(); ++i)
    if (std::abs(first[i] - second[i]) > Resolution) return first[i] < second[i];
  return false;
}
}  // namespace qor::naming
