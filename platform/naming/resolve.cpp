// A piece of a face or edge is known by what bounds it: the corners and closed edges that no other piece has. As long
// as one of them is there the piece is, however it grew, shrank or merged; without any it is gone. Its neighbour has
// other corners, even where the same faces meet: their order around a corner is another one.
#include "naming/resolve.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <optional>
#include <set>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORElementarySurface.h"
#include "geometry/QORIZRKObject.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORSphere.h"
#include "geometry/way_round.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"
#include "naming/course.h"

namespace qor::naming {
namespace {
using Nodes = std::vector<QORBrpObject*>;

constexpr double SmallestTurn = 1e-6;  // angle
constexpr double Resolution = 0.001;

[[noreturn]] void NotThere(const QORBaseUnknown_var& cell = {}) {
  auto* error = new QORReportConnexityError;
  if (cell) error->PutList({cell});
  qor::Raise(error);
}

// Which of the names of a merged face is wanted; null when none is.
const Label* WantedName(const QORBrpObject* node, const Nodes& as) {
  auto& names = node->Origins();
  auto wanted = std::ranges::find_first_of(names, as);
  return wanted == names.end() ? nullptr : (*wanted)->Name();
}

// Of these the wanted name, else the smallest one.
const Label* NameAmong(const Nodes& nodes, const Nodes& as) {
  auto* name = nodes.front()->Name();
  for (auto* node : nodes) {
    if (auto* wanted = WantedName(node, as)) return wanted;
    name = std::min(name, node->Name(), ComesBefore);
  }
  return name;
}

// Where two faces meet and no third one, their edge is only divided.
bool IsDivision(const Label& corner) { return corner.kind == Label::Corner && corner.parts.size() == 2; }

// The seam of a round face ends at a corner that is nothing else.
bool IsSeam(const Label& corner) {
  return std::ranges::any_of(corner.parts, [&](auto* part) { return std::ranges::count(corner.parts, part) > 1; });
}

class Search {
 public:
  // What bounds a piece may have been rounded: then the fillet stands for the faces that it joins, if these met there.
  enum Meaning { Itself, InItsPlace };

  Search(const ScopeIndex& index, const Label* label, Meaning meaning = Itself)
      : index(index), label(label), meaning(meaning) {
    for (auto* part : label->kind == Label::Node ? Label::List{label} : label->parts)
      names.push_back(meaning == Itself ? index.names.Find(part) : index.names.FindAnywhere(part));
  }

  std::vector<Match> Run() const {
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

  // Two pieces of a face may touch in one corner. Each lies beside others there, at least on one of its sides.
  bool IsCornerOf(int face, int vertex) const {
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

  std::optional<Match> MatchAt(int cell) const {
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

 private:
  const IndexedCell& At(int cell) const { return index.cells[std::size_t(cell)]; }

  bool Stands(const QORBrpObject* node, const Origins& ofPart) const {
    return Bears(node, ofPart) || (meaning == InItsPlace && Joins(node, ofPart) && JoinsOnly(node, names));
  }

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

  std::vector<Match> Among(const std::vector<int>& cells) const {
    std::vector<Match> found;
    for (int cell : cells)
      if (auto match = MatchAt(cell)) found.push_back(*match);
    return found;
  }

  // An edge between two faces, or a vertex between two wire edges.
  std::optional<Match> MeetAt(int cell) const {
    for (int first : At(cell).bounded)
      for (int second : At(cell).bounded)
        if (first != second && Meet(cell, first, second))
          return Match{cell, {At(first).node, At(second).node}, Meet(cell, second, first)};
    return std::nullopt;
  }

  bool Meet(int cell, int first, int second) const {
    if (!At(first).node || !At(second).node) return false;
    auto atFirst = index.NodesBeside(first, cell), atSecond = index.NodesBeside(second, cell);
    for (std::size_t i = 0; i < atFirst.size(); ++i)
      if (Stands(atFirst[i], names[0]) && Stands(atSecond[i], names[1])) return true;
    return false;
  }

  // Whether the cell is what the label names at this position of the corner.
  bool IsAt(int vertex, std::size_t part, int cell) const {
    if (!At(cell).node || At(cell).IsBorder() != (label->parts[part]->kind == Label::Border)) return false;
    auto nodes = index.NodesAt(cell, vertex);
    return std::any_of(nodes.begin(), nodes.end(), [&](auto* node) { return Stands(node, names[part]); });
  }

  std::optional<Match> CornerAt(int vertex) const {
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

  const ScopeIndex& index;
  const Label* label;
  const Meaning meaning;
  std::vector<Origins> names;  // for each part of the label
};

std::vector<Match> Find(const ScopeIndex& index, const Label* label);
const Label* FindLimit(const ScopeIndex& index, int cell, const Nodes& as);
bool MayHaveOthers(const ScopeIndex& index, int at);
Label::List SidesOf(const ScopeIndex& index, int edge, const Nodes& as);

// A ring between a plane and one of these is all that they have in common, however much of it is left.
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
std::vector<int> RingOf(const ScopeIndex& index, int edge) {
  std::vector<int> ring{edge};
  for (std::size_t i = 0; i < ring.size(); ++i)
    for (int corner : index.cells[std::size_t(ring[i])].boundary) {
      auto& around = index.cells[std::size_t(corner)].bounded;
      if (around.size() > 2 || index.FacesAround(corner).size() != 2) return {};
      for (int next : around) AddOnce(ring, next);
    }
  return ring;
}

class Pieces {
  using RoundEnds = std::vector<std::pair<QORBrpObject*, Label::Kind>>;

 public:
  Pieces(const ScopeIndex& index, const std::vector<Match>& all) : index(index), all(all), course(index, all) {
    for (auto& match : all) bounds.push_back(BoundsOf(match.cell));
  }

  // Where it is a ring that may have others beside it.
  Label::List RoundEndOf(std::size_t piece, const Nodes& as) const {
    return IsRing(piece) && !IsWholeRing(index, all[piece].cell) ? EndOfRing(piece, as) : Label::List();
  }

  // At which end of a round face.
  Label::List EndOfRing(std::size_t piece, const Nodes& as) const {
    const auto ends = RoundEndsOf(all[piece].cell);
    if (ends.empty()) return {};
    return {Intern({.kind = ends.front().second, .parts = {NameAmong({ends.front().first}, as)}})};
  }

  // What bounds this piece and no other one. What old features made comes first: it lasts longest. The youngest stays,
  // too, as it tells from which result on the piece is one of its own.
  Label::List LimitsOf(std::size_t piece, const Nodes& as = {}) const {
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

  // Of all that the piece goes over into.
  Label::List OuterEndsOf(std::size_t piece, const Nodes& as) const {
    if (!course.IsKnown()) return {};
    return EndsOf(course.Outermost(piece, Course::Begin), course.Outermost(piece, Course::End), as);
  }

  // Where others have cut into a ring that is an end of a round face, and what is left hangs together.
  Label::List CutEndOf(std::size_t piece, const Nodes& as) const {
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

  // Which of several rings, when a bore begins or ends more than once in the same face.
  void TellRing(Label& label, std::size_t piece) const {
    const auto rings = Apart(AtRoundEnd(*label.limits[0].front()), label.limits[0]);
    const auto own = std::ranges::find_if(rings, [&](auto& ring) { return std::ranges::count(ring, piece) > 0; });
    if (rings.size() < 2 || own == rings.end()) return;
    Label end = *label.limits[0].front();
    end.rank = int(own - rings.begin()) + 1;
    end.count = int(rings.size());
    label.limits[0] = label.limits[1] = {Intern(std::move(end))};
  }

  // What hangs together of these, one after the other along the axis of the round face: that goes along when it turns.
  std::vector<std::vector<std::size_t>> Apart(std::vector<std::size_t> pieces, const Label::List& limits) const {
    std::vector<std::vector<std::size_t>> found;
    while (!pieces.empty()) {
      found.push_back(HangingOn(pieces.front(), pieces));
      std::erase_if(pieces, [&](auto piece) { return std::ranges::count(found.back(), piece) > 0; });
    }
    const QORMathVector axis = AxisOf(limits);
    std::ranges::sort(found, [&](auto& a, auto& b) { return ComesFirst(a.front(), b.front(), axis); });
    return found;
  }

  // Those that one of the limits bounds still.
  std::vector<std::size_t> Within(const Label::List& given) const {
    if (given.front()->kind == Label::Node) return Beside(given);
    if (TellsRoundEnd(*given.front())) return AtRoundEnd(*given.front());
    bool tellsWay = TellsWay(*given.front());
    if (tellsWay && course.IsKnown()) return Along(given);
    Label::List limits = given;
    std::vector<std::size_t> times(all.size());
    for (auto*& limit : limits) {
      std::vector<std::size_t> bounded;
      for (auto* name : tellsWay ? limit->parts : Label::List{limit})
        if (bounded.empty()) bounded = BoundedBy(name);
      for (auto piece : bounded) ++times[piece];
      if (tellsWay) limit = limit->parts.front();
    }
    // A piece that tells its ends shares them with its neighbours, but not both.
    std::size_t enough = tellsWay && std::ranges::count(times, limits.size()) ? limits.size() : 1;
    std::set<std::size_t> found;
    for (std::size_t i = 0; i < all.size(); ++i)
      if (times[i] >= enough) found.insert(i);
    // Nothing bounds the piece any more because the features are gone that parted it from the others, or the edge has
    // closed to a ring.
    bool isOne = found.empty() && all.size() == 1;
    if (isOne && ((!IsParted(all[0].cell) &&
                   std::ranges::all_of(limits, [&](auto* limit) { return IsUndone(limit) && Names(limit, all[0]); })) ||
                  (tellsWay && IsWholeRing(index, all[0].cell))))
      found.insert(0);
    return {found.begin(), found.end()};
  }

  // Whether they are one piece that is only divided.
  bool AreOne(const std::vector<std::size_t>& pieces) const {
    if (pieces.empty() || course.AreOne(pieces)) return !pieces.empty();
    auto ring = RingOf(index, all[pieces.front()].cell);
    return std::ranges::all_of(pieces, [&](auto piece) { return std::ranges::count(ring, all[piece].cell) > 0; });
  }

  // Whether they are what is left of the end of a round face that was whole.
  bool AreOneEnd(const std::vector<std::size_t>& pieces, const Label::List& limits) const {
    return !limits.empty() && TellsRoundEnd(*limits.front()) &&
           std::ranges::none_of(pieces, [&](auto piece) { return IsRing(piece); });
  }

  // All that lies between the ends of a piece that others have parted since.
  std::set<std::size_t> PartsOf(const Label::List& limits) const {
    if (limits.empty() || !TellsWay(*limits.front()) || !course.IsKnown()) return {};
    const Ends ends = FindEnds(limits);
    const bool areClear = ends[0].pieces.size() == 1 && ends[1].pieces.size() == 1;
    return areClear ? course.Between(*ends[0].pieces.begin(), *ends[1].pieces.begin()) : std::set<std::size_t>();
  }

  bool HasLostEnd(const Label::List& limits) const {
    if (!course.IsKnown()) return false;
    return std::ranges::any_of(FindEnds(limits), [](auto& end) { return end.pieces.empty(); });
  }

  // Whether a straight piece would end before it begins.
  bool IsInverted(const Label::List& limits) const {
    if (!course.IsKnown()) return false;
    const Ends ends = FindEnds(limits);
    const auto& known = ends[0].pieces.empty() ? ends[1].pieces : ends[0].pieces;
    const bool isWhole = std::ranges::find_first_of(ends[0].pieces, ends[1].pieces) != ends[0].pieces.end();
    if (known.empty() || isWhole) return false;
    const std::size_t piece = *known.begin();
    std::optional<double> reach[2];
    for (auto way : {Course::Begin, Course::End})
      if (!ends[way].pieces.empty()) reach[way] = course.Reach(piece, *ends[way].pieces.begin(), way);
    for (auto* limit : limits)
      for (auto* corner : limit->parts)
        if (auto& found = reach[limit->kind == Label::Begin ? Course::Begin : Course::End]; !found)
          found = ReachOfCovered(corner, piece);
    return reach[0] && reach[1] && *reach[1] <= *reach[0];
  }

  std::vector<std::size_t> Every() const {
    std::vector<std::size_t> every(all.size());
    std::iota(every.begin(), every.end(), 0);
    return every;
  }

  // All, when they are one.
  std::vector<std::size_t> OnlyOne() const { return AreOne(Every()) ? Every() : std::vector<std::size_t>(); }

  std::vector<std::size_t> OnlyRing() const { return IsRing(0) ? OnlyOne() : std::vector<std::size_t>(); }

  // Without limits: rings, and what has no corner of its own.
  std::vector<std::size_t> Unlimited() const {
    std::vector<std::size_t> found;
    for (std::size_t i = 0; i < all.size(); ++i)
      if (!At(all[i].cell).dimension || LimitsOf(i).empty()) found.push_back(i);
    return found;
  }

  // By place and size, never by the order of cells: the kernel changes it whenever a later operation is added.
  int RankAmong(const std::vector<std::size_t>& alike, std::size_t piece) const {
    int rank = 1;
    for (auto other : alike) rank += ComesFirst(other, piece, {});
    return rank;
  }

 private:
  const IndexedCell& At(int cell) const { return index.cells[std::size_t(cell)]; }

  // Corners, ends and closed edges.
  std::set<int> BoundsOf(int cell) const {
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

  // --- Pieces that tell where they begin and end ---

  Label::List EndsOf(std::size_t first, std::size_t last, const Nodes& as) const {
    Label::List limits;
    for (auto way : {Course::Begin, Course::End}) {
      auto names = NamesOfEnd(way == Course::Begin ? first : last, way, as);
      auto kind = way == Course::Begin ? Label::Begin : Label::End;
      if (!names.empty()) limits.push_back(Intern({.kind = kind, .parts = std::move(names)}));
    }
    return limits;
  }

  // Where faces of several shapes are one, the corner lasts as long as one of the shapes has it that make the edge:
  // when one grows beyond the other, their faces come apart.
  Label::List NamesOfEnd(std::size_t piece, Course::Way way, const Nodes& as) const {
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

  struct Leaving {  // a corner by one way
    std::set<std::size_t> pieces;
    bool isLost = false;  // the corner itself, though what joins its faces may be there
    bool isDivision = false;
  };

  Leaving FindLeaving(const Label* corner, Course::Way way) const {
    Leaving found;
    found.isDivision = IsDivision(*corner);
    auto search = [&](auto&& isCorner) {
      for (std::size_t i = 0; i < all.size(); ++i)
        if (isCorner(course.At(i, way))) found.pieces.insert(i);
      return !found.pieces.empty();
    };
    std::set<int> corners;
    for (auto& match : Find(index, corner)) corners.insert(match.cell);
    if (found.isDivision && corners.size() > 1) corners.clear();  // there was one
    found.isLost = !search([&](int at) { return corners.count(at) > 0; });
    if (!found.isLost || found.isDivision || corner->rank) return found;
    Search inItsPlace(index, corner, Search::InItsPlace);
    search([&](int at) { return inItsPlace.MatchAt(at).has_value(); });
    return found;
  }

  using Ends = std::array<Leaving, 2>;

  Ends FindEnds(const Label::List& limits) const {
    Ends ends;
    for (auto* limit : limits) {
      auto way = limit->kind == Label::Begin ? Course::Begin : Course::End;
      for (auto* corner : limit->parts)
        if (ends[way].pieces.empty()) ends[way] = FindLeaving(corner, way);
    }
    return ends;
  }

  // How far along the line of a straight piece the corner was, by the walls that made it: others may cover them there.
  std::optional<double> ReachOfCovered(const Label* corner, std::size_t piece) const {
    for (auto* part : corner->parts) {
      const auto* maker = part->kind == Label::Node ? index.scope.GetGraph()->FindScope(part->tag) : nullptr;
      const auto names = index.names.Find(part);
      if (!maker || std::ranges::any_of(all[piece].nodes, [&](auto* side) { return Bears(side, names); })) continue;
      const ScopeIndex& made = maker->Index();
      for (int wall : made.names.Bearers(made.names.Find(part)))
        if (const int face = made.CellOfNode(wall); face >= 0 && made.cells[std::size_t(face)].dimension == 2)
          if (const auto reach = course.Reach(piece, made.cells[std::size_t(face)].cell)) return reach;
    }
    return {};
  }

  // From where the piece began to where it ended. One end is enough to know it by: it may have grown and shrunk at the
  // other, and may be divided now. But it never goes on over a division at which it ended. Divisions look all the same,
  // so the other end has to be there as it was: what begins at a rounded corner may have been laid bare by the
  // rounding.
  std::vector<std::size_t> Along(const Label::List& limits) const {
    const Ends ends = FindEnds(limits);
    std::vector<std::size_t> both;
    std::ranges::set_intersection(ends[0].pieces, ends[1].pieces, std::back_inserter(both));
    if (!both.empty()) return both;
    std::set<std::size_t> found;
    for (auto [from, to] : {std::pair{Course::Begin, Course::End}, std::pair{Course::End, Course::Begin}})
      for (auto piece : ends[from].pieces) {
        if ((ends[from].isDivision && ends[to].isLost) || (ends[to].isDivision && ends[from].isLost)) continue;
        bool endsHere = ends[to].isDivision && ends[to].isLost;
        found.merge(endsHere ? std::set{piece} : course.Follow(piece, to, ends[to].pieces));
      }
    if (found.empty() && !ends[0].isDivision && !ends[1].isDivision) return InWhole();
    return {found.begin(), found.end()};
  }

  // Nothing bounds the piece any more. The edge is in one now, and contains it when nothing parts it from others.
  std::vector<std::size_t> InWhole() const {
    const auto pieces = Every();
    auto isWhole = [&](auto& match) { return IsWholeRing(index, match.cell) || !MayHaveOthers(index, match.cell); };
    bool isOne = all.size() == 1 || AreOne(pieces);
    return isOne && std::ranges::all_of(all, isWhole) ? pieces : std::vector<std::size_t>();
  }

  std::vector<std::size_t> HangingOn(std::size_t first, const std::vector<std::size_t>& pieces) const {
    std::vector<std::size_t> reached{first};
    for (std::size_t i = 0; i < reached.size(); ++i)
      for (auto piece : pieces)
        if (std::ranges::find_first_of(bounds[reached[i]], bounds[piece]) != bounds[reached[i]].end())
          AddOnce(reached, piece);
    return reached;
  }

  bool IsClosed(const std::vector<std::size_t>& pieces) const {
    return std::ranges::all_of(pieces, [&](auto piece) {
      return std::ranges::all_of(bounds[piece], [&](int corner) {
        return std::ranges::count_if(pieces, [&](auto other) { return bounds[other].count(corner) > 0; }) == 2;
      });
    });
  }

  // --- Ends of round faces ---

  bool IsRing(std::size_t piece) const {
    int cell = all[piece].cell;
    return At(cell).dimension == 1 && !RingOf(index, cell).empty();
  }

  // At which ends of round faces the edge lies, or the other side of a chamfer or fillet that it bounds.
  RoundEnds RoundEndsOf(int edge, const Origins& wanted = {}) const {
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

  // Whether the surface has neither a plane nor an axis.
  bool IsFree(int face) const {
    QORGeometry_var surface = At(face).cell->geometry();
    QORIZRKObject_var kind = surface;
    return kind && !QORPlane_var(surface) && !kind->isA(qor::RunsRoundAxis);
  }

  // The oldest face comes first.
  RoundEnds OwnRoundEndsOf(int edge) const {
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
        for (auto* node : index.NodesBeside(face, edge))
          ends.emplace_back(node, turn > 0 ? Label::Lower : Label::Upper);
    }
    std::ranges::sort(ends, [](auto& a, auto& b) { return ComesBefore(a.first->Name(), b.first->Name()); });
    return ends;
  }

  std::vector<std::size_t> AtRoundEnd(const Label& end) const {
    std::vector<std::size_t> found;
    auto face = index.names.Find(end.parts.front());
    for (std::size_t i = 0; !face.empty() && i < all.size(); ++i)
      if (auto ends = RoundEndsOf(all[i].cell, face); !ends.empty() && ends.front().second == end.kind)
        found.push_back(i);
    return found;
  }

  // Null when they tell no end of a round face.
  QORMathVector AxisOf(const Label::List& limits) const {
    if (limits.empty() || !TellsRoundEnd(*limits.front())) return {};
    for (int position : index.names.Bearers(index.names.Find(limits.front()->parts.front()))) {
      const int face = index.CellOfNode(position);
      const QORElementarySurface_var surface = face < 0 ? nullptr : At(face).cell->geometry();
      if (surface) return surface->GetAxis().GetThirdDirection();
    }
    return {};
  }

  // --- Others ---

  std::vector<std::size_t> BoundedBy(const Label* limit) const {
    std::vector<std::size_t> found;
    auto isThere = [&](const Search& search, auto&& isLimit) {
      for (std::size_t i = 0; i < all.size(); ++i)
        if (std::ranges::any_of(bounds[i], [&](int at) { return isLimit(at) && search.IsCornerOf(all[i].cell, at); }))
          found.push_back(i);
      return !found.empty();
    };
    std::set<int> cells;
    for (auto& match : Find(index, limit)) cells.insert(match.cell);
    if (isThere(Search(index, limit), [&](int bound) { return cells.count(bound) > 0; }) || limit->rank) return found;
    Search inItsPlace(index, limit, Search::InItsPlace);
    isThere(inItsPlace, [&](int bound) { return inItsPlace.MatchAt(bound).has_value(); });
    return found;
  }

  // Where a face was one with the wall of another shape, its corners may belong to that alone, and go with it.
  bool Names(const Label* limit, const Match& piece) const {
    return std::ranges::any_of(limit->parts, [&](auto* part) {
      auto names = index.names.Find(part);
      return std::ranges::any_of(piece.nodes, [&](auto* node) { return Bears(node, names); });
    });
  }

  // What is left of a face that another shape has cut may lie anywhere on it.
  bool IsParted(int cell) const {
    if (At(cell).dimension < 2 || !At(cell).node) return false;
    int maker = At(cell).node->Name()->tag;
    return std::ranges::any_of(At(cell).boundary, [&](int edge) {
      return std::ranges::any_of(At(edge).bounded, [&](int beside) {
        return beside != cell && At(beside).node && At(beside).node->Name()->tag != maker;
      });
    });
  }

  bool IsUndone(const Label* limit) const {
    auto* graph = index.scope.GetGraph();
    auto tags = Tags(limit);
    return std::any_of(tags.begin(), tags.end(), [&](int tag) { return tag > 0 ? !graph->FindScope(tag) : tag < 0; });
  }

  // Given by the faces around it: it touches all of them, or what joins them to it.
  std::vector<std::size_t> Beside(const Label::List& faces) const {
    std::vector<std::size_t> found;
    for (std::size_t i = 0; i < all.size(); ++i) {
      auto around = NodesAround(all[i].cell);
      auto isTouched = [&](auto* face) {
        auto names = index.names.FindAnywhere(face);
        return std::any_of(around.begin(), around.end(),
                           [&](auto* node) { return Bears(node, names) || Joins(node, names); });
      };
      if (std::all_of(faces.begin(), faces.end(), isTouched)) found.push_back(i);
    }
    return found;
  }

  // Over the edges of a face, or the ends of an edge.
  Nodes NodesAround(int cell) const {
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

  bool ComesFirst(std::size_t a, std::size_t b, const QORMathVector& axis) const {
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

  const ScopeIndex& index;
  const std::vector<Match>& all;
  const Course course;
  std::vector<std::set<int>> bounds;  // of each piece
};

// The names of the faces that meet in an edge, as they are wanted if that is possible, else the smallest ones.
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
std::optional<Label> BareLabelOf(const ScopeIndex& index, int at, const Nodes& as) {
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

// The corners between which an edge lies, over all its divisions. None where it is a ring.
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

bool LiesBetween(const ScopeIndex& index, int division, const Label::List& corners) {
  auto ends = EndsOfDivided(index, division);
  return std::ranges::all_of(corners, [&](auto* corner) {
    return std::ranges::any_of(Find(index, corner), [&](auto& match) { return std::ranges::count(ends, match.cell); });
  });
}

const Label* FindLabel(const ScopeIndex& index, int cell, bool isPiece, const Nodes& as = {});

// The face that had this very name in an earlier result; null when there was none in this one.
const QORBrpObject* FindWhole(const QORBrpScope& scope, const Label* piece) {
  if (scope.IsDeleted() || scope.IsPassive()) return nullptr;
  const ScopeIndex& made = scope.Index();
  const Nodes as = made.names.Find(piece);
  for (int position : made.names.Bearers(as)) {
    const int face = made.CellOfNode(position);
    if (face < 0) continue;
    const auto [known, isNew] = made.pieceNames.try_emplace({face, piece->parts.front()});
    if (isNew) known->second = Sorted(FindLabel(made, face, true, as));
    if (known->second == Sorted(piece)) return made.cells[std::size_t(face)].node;
  }
  return nullptr;
}

// What later shapes have left of a piece of a face, in however many parts: all that comes from it, also what has none
// of its corners any more. Nothing is told when no result has it as it was.
std::optional<std::vector<Match>> FindLeftOf(const Label* piece, std::vector<Match> all) {
  Nodes nodes;
  std::vector<const QORBrpScope*> makers;
  for (auto& match : all) nodes.push_back(match.nodes.front());
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    auto* node = nodes[i];
    const auto* maker = node->GetCreatingScope();
    const auto* whole = std::ranges::count(makers, maker) ? nullptr : FindWhole(*maker, piece);
    AddOnce(makers, maker);
    if (whole) {
      auto isOther = [&](auto* left) { return left != whole && !left->IsDescendantOf(whole); };
      std::erase_if(all, [&](auto& match) { return isOther(match.nodes.front()); });
      // Parts of a face that others are one with may be all theirs: there the corners tell.
      auto hasGrown = [&](auto& match) { return match.nodes.front()->Origins().size() > whole->Origins().size(); };
      return all.size() > 1 && std::ranges::any_of(all, hasGrown) ? std::nullopt : std::optional(all);
    }
    if (node->GetKind() != QORBrpObject::Modification) continue;
    for (int parent = 1; parent <= node->GetNbParents(); ++parent) AddOnce(nodes, node->GetParent(parent));
  }
  return {};
}

// Nothing when it is gone or cannot be decided.
std::vector<Match> Find(const ScopeIndex& index, const Label* label) {
  auto found = Search(index, label).Run();
  auto limits = label->limits[0];
  if (IsDivision(*label) && !limits.empty()) {
    std::erase_if(found, [&](auto& match) { return !LiesBetween(index, match.cell, limits); });
    return found;
  }
  for (auto* limit : label->limits[1]) AddOnce(limits, limit);
  if (found.empty() || (limits.empty() && !label->rank)) return found;
  if (label->kind == Label::Piece && !limits.empty() && !label->rank)
    if (auto left = FindLeftOf(label, found)) return *left;
  const bool wasAlone = !limits.empty() && label->count == 1;
  const int rank = wasAlone ? 0 : label->rank;
  Pieces pieces(index, found);
  auto take = [&](const auto& some) {
    std::vector<Match> taken;
    for (auto piece : some) taken.push_back(found[piece]);
    return taken;
  };
  auto left = limits.empty() ? pieces.Unlimited() : pieces.Within(limits);
  // Of a rim that a seam parts, earlier labels only tell the place of a piece among all of them.
  if (limits.empty() && label->kind == Label::Edge && int(found.size()) == label->count) left = pieces.Every();
  if (left.empty() && wasAlone) left = TellsRoundEnd(*limits.front()) ? pieces.OnlyRing() : pieces.OnlyOne();
  if (!limits.empty() && TellsRoundEnd(*limits.front()) && limits.front()->rank) {
    const auto rings = pieces.Apart(left, limits);
    const Label& end = *limits.front();
    return int(rings.size()) == end.count ? take(rings[std::size_t(end.rank) - 1]) : std::vector<Match>();
  }
  // What was one piece and is several now: all of them, unless there are others, which may or may not belong to it.
  if (left.size() > 1 && left.size() == found.size() && !rank) return found;
  if (!rank && left.size() > 1)
    return pieces.AreOne(left) || pieces.AreOneEnd(left, limits) ? take(left) : take(pieces.PartsOf(limits));
  if (int(left.size()) != std::max(label->count, 1)) return {};
  for (auto piece : left)
    if (!rank || pieces.RankAmong(left, piece) == rank) return {found[piece]};
  return {};
}

// Whether an edge that is alone may have been one of several, which come back when something goes that has taken them
// away. Curved faces meet more than once, and so do flat ones of two features, whose borders may have any form; those
// of one feature do when another one parted their edge.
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
const Label* FindInShape(const ScopeIndex& index, const std::vector<Match>& all, int face, const Label* name) {
  const auto& origins = index.cells[std::size_t(face)].node->Origins();
  const auto origin = std::ranges::find(origins, name, &QORBrpObject::Name);
  if (std::ranges::count(origins, name, &QORBrpObject::Name) != 1) return nullptr;  // others have made them one
  if (std::ranges::count_if(all, [&](auto& match) { return Bears(match.nodes.front(), {*origin}); }) > 1)
    return nullptr;
  const auto* maker = (*origin)->GetCreatingScope();
  if (maker == &index.scope || maker->IsDeleted() || maker->IsPassive() || !maker->Has(*origin)) return nullptr;
  const ScopeIndex& made = maker->Index();
  const int whole = made.CellOfNode(made.names.Bearers({*origin}).front());
  const Label* label = whole < 0 ? nullptr : FindLabel(made, whole, true);
  return label && label->kind == Label::Piece && !label->rank ? label : nullptr;
}

// Null when the cell cannot be named.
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

// Corners are told with their order. A corner that is selected itself is not, unless faces of other shapes meet there:
// the shape that takes it out of a body has it too, and there the order is the other way round.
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
}  // namespace

static bool TellsEnds(const Label& label) {
  return label.kind == Label::Edge && !label.limits[0].empty() && TellsWay(*label.limits[0].front());
}

static Nodes NodesIn(const ScopeIndex& index, const Label& edge) {
  Nodes nodes;
  for (auto* part : edge.parts) std::ranges::copy(index.names.Find(part), std::back_inserter(nodes));
  return nodes;
}

// By its last names, once the label does not lead to both ends any more.
static std::vector<Match> FindLast(const ScopeIndex& index, const Label* label, const Label::List& last) {
  std::vector<Match> found;
  if (last.empty() || !TellsEnds(*label)) return found;
  const auto all = Search(index, label).Run();
  if (all.empty() || !Pieces(index, all).HasLostEnd(label->limits[0])) return found;
  for (auto* name : last)
    for (auto& match : Find(index, name))
      if (std::ranges::find(found, match.cell, &Match::cell) == found.end()) found.push_back(match);
  return found;
}

// Of edges on one line: whether they share more than an end.
static bool Overlap(const QORCell_var& edge, const QORCell_var& other) {
  double low[2][3], high[2][3], longest = 0;
  for (int i : {0, 1})
    (i ? other : edge)->box().GetExtremities(low[i][0], high[i][0], low[i][1], high[i][1], low[i][2], high[i][2]);
  for (int axis : {0, 1, 2}) {
    const double common = std::min(high[0][axis], high[1][axis]) - std::max(low[0][axis], low[1][axis]);
    if (common < -Resolution) return false;
    longest = std::max(longest, common);
  }
  return longest > Resolution;
}

static bool IsInverted(const ScopeIndex& index, const Label* label) {
  const auto all = Search(index, label).Run();
  return !all.empty() && Pieces(index, all).IsInverted(label->limits[0]);
}

std::vector<Match> Resolve(const ScopeIndex& index, const Label* label, const Last& last) {
  auto found = FindLast(index, label, last.names);
  if (found.empty()) found = Find(index, label);
  const auto before = last.place && TellsEnds(*label) ? last.place->cells(1) : QORCellTable();
  const auto liesElsewhere = [&](auto& match) {
    auto& edge = index.cells[std::size_t(match.cell)].cell;
    return std::ranges::none_of(before, [&](auto& there) { return Overlap(edge, there); });
  };
  if (before.Size() && std::ranges::any_of(found, liesElsewhere) && IsInverted(index, label))
    std::erase_if(found, liesElsewhere);
  if (found.empty()) NotThere();
  return found;
}

Label::List NamesOfParts(const ScopeIndex& index, const Label* label, const Last& last) {
  Label::List names;
  if (!TellsEnds(*label)) return names;
  for (auto& part : Resolve(index, label, last))
    if (auto* name = FindLabel(index, part.cell, true, NodesIn(index, *label))) names.push_back(name);
  return names == Label::List{label} ? Label::List() : names;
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
