#include "naming/course.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCircle.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORVertex.h"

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

namespace {
constexpr double Small = 1e-3;  // millimetres

// The line or circle of an edge, from where it begins.
class Track {
 public:
  Track(const QORCell_var& edge, const QORMathPoint& begin, const QORMathPoint& end) : origin(begin) {
    const QORGeometry_var curve = edge->geometry();
    if (const QORCircle_var circle = curve) {
      const QORMathPlane plane = circle->plane();
      const QORCrvLimits limits = circle->limits();
      const bool isForward = circle->point(limits.low).DistanceTo(begin) < circle->point(limits.high).DistanceTo(begin);
      origin = plane.GetOrigin();
      radius = circle->radius();
      along = (begin - origin) / radius;
      across = (isForward ? 1 : -1) * (plane.GetNormal() ^ along);
    } else if (QORLine_var(curve)) {
      along = (end - begin) / end.DistanceTo(begin);
    }
  }

  bool IsKnown() const { return along.Norm() > 0; }

  // How far along the piece begins and ends; nothing when it lies beside.
  std::optional<QORCrvLimits> Find(const QORMathPoint& begin, const QORMathPoint& end) const {
    const auto from = Find(begin), to = Find(end);
    if (!from || !to || (*to < *from && !radius)) return {};
    return QORCrvLimits(*from, *to < *from ? *to + QOR2PI : *to);
  }

  std::optional<double> Find(const QORMathPoint& place) const {
    const QORMathVector way = place - origin;
    const double x = way * along, y = way * across;
    if ((way - x * along - y * across).Norm() > Small) return {};
    if (!radius) return x;
    if (std::abs(std::hypot(x, y) - radius) > Small) return {};
    const double angle = std::atan2(y, x);
    return angle < -Small / radius ? angle + QOR2PI : angle;
  }

 private:
  QORMathPoint origin;
  QORMathVector along, across;  // of a circle, seen from its centre
  double radius = 0;
};
}  // namespace

// No third face is there. The kernel may leave a round one in two parts.
static bool OnlyDivides(const ScopeIndex& index, int corner) {
  const auto faces = index.FacesAround(corner);
  std::set<const QORBrpObject*> names;
  for (int face : faces)
    if (auto* node = index.cells[std::size_t(face)].node) names.insert(node->Origins().front());
  return faces.size() == 2 || (faces.size() == 3 && names.size() == 2);
}

Course::Course(const ScopeIndex& index, const std::vector<Match>& pieces) : index(&index) {
  for (auto& piece : pieces) {
    edges.push_back(piece.cell);
    ends.push_back(EndsOf(index, piece));
  }
  if (std::ranges::any_of(ends, [](auto& both) { return both[Begin] < 0 || both[End] < 0; })) ends.clear();
  for (auto& one : ends)
    for (auto& next : ends)
      if (one[End] == next[Begin] && OnlyDivides(index, one[End])) divisions.insert(one[End]);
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

std::size_t Course::Outermost(std::size_t piece, Way way) const {
  const auto passed = Follow(piece, way, {});
  const auto last = std::ranges::find_if(passed, [&](auto other) { return !divisions.count(ends[other][way]); });
  return last == passed.end() ? piece : *last;
}

QORMathPoint Course::PlaceOf(std::size_t piece, Way way) const {
  return QORVertex_var(index->cells[std::size_t(ends[piece][way])].cell)->nextPoint(nullptr)->GetPoint();
}

std::set<std::size_t> Course::Between(std::size_t first, std::size_t last) const {
  const Track track(index->cells[std::size_t(edges[first])].cell, PlaceOf(first, Begin), PlaceOf(first, End));
  auto find = [&](std::size_t piece) { return track.Find(PlaceOf(piece, Begin), PlaceOf(piece, End)); };
  const auto end = track.IsKnown() ? find(last) : std::nullopt;
  std::set<std::size_t> found;
  for (std::size_t piece = 0; end && end->low > 0 && piece < ends.size(); ++piece)
    if (const auto at = find(piece); at && at->low > -Small && at->high < end->high + Small) found.insert(piece);
  return found;
}

std::optional<double> Course::Reach(std::size_t piece, const QORMathPoint& place) const {
  const QORCell_var edge = index->cells[std::size_t(edges[piece])].cell;
  if (!QORLine_var(edge->geometry())) return {};
  return Track(edge, PlaceOf(piece, Begin), PlaceOf(piece, End)).Find(place);
}

std::optional<double> Course::Reach(std::size_t piece, std::size_t other, Way way) const {
  return Reach(piece, PlaceOf(other, way));
}

std::optional<double> Course::Reach(std::size_t piece, const QORCell_var& face) const {
  const QORLine_var line = index->cells[std::size_t(edges[piece])].cell->geometry();
  if (!line) return {};
  QORDistanceMin way(line, face);
  const double farthest = index->body->factory()->modelSize();
  way.setLimits(1, {-farthest, farthest});
  return way.distance() < Small ? Reach(piece, way.point(1)) : std::nullopt;
}

bool Course::AreOne(const std::vector<std::size_t>& pieces) const {
  if (!IsKnown() || pieces.empty()) return false;
  auto found = Follow(pieces.front(), End, {});
  found.merge(Follow(pieces.front(), Begin, {}));
  return std::ranges::all_of(pieces, [&](auto piece) { return found.count(piece) > 0; });
}
}  // namespace qor::naming
