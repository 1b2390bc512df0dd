#include "geometry/operators/loops.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_BuilderAlgo.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepCheck_Wire.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Precision.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <cmath>
#include <gp_Lin.hxx>
#include <numbers>
#include <optional>
#include <set>
#include <unordered_map>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/snapping.h"

namespace qor::kernel {
Way::Way(const TopoDS_Shape& shape)
    : drawn(TopoDS::Edge(shape)),
      edge(drawn),
      from(TopExp::FirstVertex(edge, true)),
      to(TopExp::LastVertex(edge, true)) {}

void Way::Turn() {
  edge.Reverse();
  std::swap(from, to);
}

TopoDS_Wire WireOf(std::span<const Way> ways) {
  TopoDS_Wire wire;
  BRep_Builder builder;
  builder.MakeWire(wire);
  for (auto& way : ways) builder.Add(wire, way.edge);
  return wire;
}

static gp_Pnt MiddleOf(const TopoDS_Edge& edge) {
  BRepAdaptor_Curve curve(edge);
  return curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
}

namespace {
struct Heading {
  gp_Dir along;
  gp_Vec bend;  // seen from its tip, the way bends to the left
};
}  // namespace

static Heading HeadingFrom(const TopoDS_Vertex& place, const Way& way) {
  BRepAdaptor_Curve curve(way.edge);
  const bool isForward = way.from.IsSame(place) == (way.edge.Orientation() != TopAbs_REVERSED);
  gp_Pnt point;
  gp_Vec first, second;
  curve.D2(isForward ? curve.FirstParameter() : curve.LastParameter(), point, first, second);
  if (!isForward) first.Reverse();
  if (first.Magnitude() < Precision::Confusion()) first = gp_Vec(point, MiddleOf(way.edge));  // it starts at rest
  return {first, first.Crossed(second) / std::pow(first.Magnitude(), 3)};
}

static bool RunsBack(const TopoDS_Vertex& place, const Way& last, const Way& way) {
  Heading back = HeadingFrom(place, last), on = HeadingFrom(place, way);
  return back.along.Angle(on.along) < SmoothAngle && (back.bend - on.bend).Magnitude() < SmoothAngle;
}

// How far the way turns to the left of the last one, run back.
static std::pair<double, double> TurnAt(const TopoDS_Vertex& place, const Way& last, const Way& way,
                                        const gp_Dir& normal) {
  Heading back = HeadingFrom(place, last), on = HeadingFrom(place, way);
  double angle = back.along.AngleWithRef(on.along, normal), bend = on.bend.Dot(normal);
  bool isLeft = std::abs(angle) < Precision::Angular() ? bend > back.bend.Dot(normal) : angle > 0;
  return {isLeft ? angle : angle + 2 * std::numbers::pi, bend};
}

// Takes it out of those that are left. An open end gives none. Without a plane, the first goes on that does not run
// back over the last one: nobody draws a figure so, though others may have a side there.
static std::optional<Way> TakeNext(Ways& left, const TopoDS_Vertex& place, const Way& last, const gp_Dir* normal) {
  auto isThere = [&](auto& way) { return way.from.IsSame(place) || way.to.IsSame(place); };
  auto turn = [&](auto& way) { return TurnAt(place, last, way, *normal); };
  auto goesOn = [&](auto& way) { return isThere(way) && (normal || !RunsBack(place, last, way)); };
  auto next = std::ranges::find_if(left, goesOn);
  if (next == left.end()) next = std::ranges::find_if(left, isThere);
  if (next == left.end()) return std::nullopt;
  for (auto other = next; normal && (other = std::find_if(other + 1, left.end(), isThere)) != left.end();)
    if (turn(*other) < turn(*next)) next = other;
  Way taken = *next;
  left.erase(next);
  if (!taken.from.IsSame(place)) taken.Turn();
  return taken;
}

bool IsFlat(const Ways& round) {
  if (round.size() == 1) return false;
  if (round.size() == 2) return MiddleOf(round[0].edge).Distance(MiddleOf(round[1].edge)) < Resolution;
  const gp_Pnt start = BRep_Tool::Pnt(round[0].from), end = BRep_Tool::Pnt(round[0].to);
  const gp_Lin line(start, gp_Vec(start, end));
  return std::ranges::all_of(round, [&](auto& way) {
    return line.Distance(MiddleOf(way.edge)) < Resolution && line.Distance(BRep_Tool::Pnt(way.to)) < Resolution;
  });
}

// Takes a round off the end of the path once that leads back to a place where it has been.
static bool Close(Ways& path, std::vector<Ways>& rounds) {
  auto begin = std::ranges::find_if(path, [&](auto& way) { return way.from.IsSame(path.back().to); });
  if (begin == path.end()) return false;
  rounds.emplace_back(begin, path.end());
  path.erase(begin, path.end());
  return true;
}

// As they were drawn.
static Ways Unturned(const Ways& ways) {
  Ways drawn;
  for (auto& way : ways) drawn.emplace_back(way.drawn);
  return drawn;
}

std::vector<Ways> TakeRows(Ways& drawn) {
  std::vector<Ways> rows;
  Ways path, others;
  auto leave = [&](Ways& ways) {
    std::ranges::move(Unturned(ways), std::back_inserter(others));
    ways.clear();
  };
  for (auto& way : drawn) {
    auto follows = [&] {
      const TopoDS_Vertex& end = path.back().to;
      return way.from.IsSame(end) || way.to.IsSame(end);
    };
    if (path.size() == 1 && !follows()) path.back().Turn();
    if (!path.empty() && !follows()) leave(path);
    if (!path.empty() && !way.from.IsSame(path.back().to)) way.Turn();
    path.push_back(way);
    if (!Close(path, rows)) continue;
    if (IsFlat(rows.back())) {
      leave(rows.back());
      rows.pop_back();
    } else {
      rows.back() = RoundsOf(Unturned(rows.back())).front();  // it runs as its first line does
    }
  }
  leave(path);
  drawn = std::move(others);
  return rows;
}

std::vector<Ways> RoundsOf(Ways left, const Handle(Geom_Surface) & plane) {
  std::optional<gp_Dir> normal;
  if (!plane.IsNull()) normal = GeomAdaptor_Surface(plane).Plane().Axis().Direction();
  std::vector<Ways> rounds;
  Ways path;
  std::optional<Way> last;  // it may have closed a round, and is no longer in the path then
  while (!left.empty() || !path.empty()) {
    if (path.empty()) {
      last = left.front();
      left.erase(left.begin());
    } else {
      last = TakeNext(left, path.back().to, *last, normal ? &*normal : nullptr);
    }
    if (!last) return {};
    path.push_back(*last);
    Close(path, rounds);
  }
  return rounds;
}

TopoDS_Face FaceWithin(const TopoDS_Wire& wire, const Handle(Geom_Surface) & plane) {
  BRepBuilderAPI_MakeFace face(plane, wire);
  TopoDS_Edge one, other;
  if (!face.IsDone() || BRepCheck_Wire(wire).SelfIntersect(face.Face(), one, other) != BRepCheck_NoError)
    RaiseOperator("The profile bounds no face");
  return face.Face();
}

static Bnd_Box BoundsOf(const TopoDS_Shape& shape) {
  Bnd_Box bounds;
  BRepBndLib::Add(shape, bounds);
  bounds.Enlarge(Typed);
  return bounds;
}

Loops::Loop::Loop(const TopoDS_Face& face) : face(face), bounds(BoundsOf(face)), edges(PartsOf(face, TopAbs_EDGE)) {}

TopoDS_Wire Loops::Loop::Wire() const { return BRepTools::OuterWire(face); }

bool Loops::Loop::MayMeet(const Loop& other) const {
  if (bounds.IsOut(other.bounds)) return false;
  std::vector<Bnd_Box> own;
  for (auto& edge : edges) own.push_back(BoundsOf(edge));
  return std::ranges::any_of(other.edges, [&](auto& edge) {
    Bnd_Box its = BoundsOf(edge);
    return std::ranges::any_of(own, [&](auto& box) { return !box.IsOut(its); });
  });
}

static constexpr char Crossing[] = "The wires of the profile cross each other";

// Once edges are cut where they meet, each lies on one side of the loop.
Loops::Loop::Sides Loops::Loop::SidesOf(const std::vector<TopoDS_Shape>& pieces) const {
  Sides sides;
  for (auto& edge : pieces) {
    gp_Pnt middle = MiddleOf(TopoDS::Edge(edge));
    auto state = BRepClass_FaceClassifier(face, middle, Resolution).State();
    if (state == TopAbs_IN) sides.inside.push_back(middle);
    if (state == TopAbs_OUT) sides.outside.push_back(middle);
  }
  return sides;
}

bool Loops::Loop::IsAtBorder(const std::vector<gp_Pnt>& places) const {
  return std::ranges::all_of(places, [&](auto& place) {
    return BRepExtrema_DistShapeShape(BRepBuilderAPI_MakeVertex(place).Vertex(), Wire()).Value() < 0.05;
  });
}

bool Loops::Loop::Contains(const Loop& other) const {
  const auto [inside, outside] = SidesOf(other.edges);
  if (!inside.empty() && !outside.empty())
    RaiseOperator(IsAtBorder(inside) || IsAtBorder(outside)
                      ? "The wires of the profile cross each other by less than 0.1 mm: let their lines coincide"
                      : Crossing);
  if (inside.empty() && outside.empty()) RaiseOperator("The profile has one wire twice");
  return !inside.empty();
}

bool Loops::Loop::Holds(const Loop& other) const {
  auto isWithin = [](const Bnd_Box& inner, const Bnd_Box& outer) {
    return !outer.IsOut(inner.CornerMin()) && !outer.IsOut(inner.CornerMax());
  };
  return !bounds.IsOut(other.bounds) && !isWithin(bounds, other.bounds) && Contains(other);
}

void Loops::Add(const TopoDS_Face& within) { loops.emplace_back(within); }

static Handle(BRepTools_History) CutEachOther(const TopTools_ListOfShape& edges) {
  auto cutting = MakeAlgorithm<BRepAlgoAPI_BuilderAlgo>();
  cutting->SetArguments(edges);
  cutting->SetNonDestructive(true);
  cutting->SetFuzzyValue(Resolution);
  Shielded([&] { cutting->Build(); });
  if (cutting->HasErrors()) RaiseOperator("The wires of the profile could not be compared");
  return cutting->History();
}

static std::vector<TopoDS_Shape> PiecesOf(const std::vector<TopoDS_Shape>& edges, const BRepTools_History& cuts) {
  std::vector<TopoDS_Shape> pieces;
  for (auto& edge : edges) {
    auto& images = cuts.Modified(edge);
    if (images.IsEmpty()) pieces.push_back(edge);
    pieces.insert(pieces.end(), images.begin(), images.end());
  }
  return pieces;
}

void Loops::NeedClear(const Ways& flat) const {
  for (auto& loop : loops) {
    std::vector<TopoDS_Shape> lines;
    for (auto& way : flat)
      if (!loop.bounds.IsOut(BoundsOf(way.edge))) lines.push_back(way.edge);
    if (lines.empty()) continue;
    TopTools_ListOfShape edges;
    for (auto& edge : lines) edges.Append(edge);
    for (auto& edge : loop.edges) edges.Append(edge);
    const auto [inside, outside] = loop.SidesOf(PiecesOf(lines, *CutEachOther(edges)));
    if (!loop.IsAtBorder(inside) && !loop.IsAtBorder(outside)) RaiseOperator(Crossing);
  }
}

void Loops::Cut(Changes& changes) {
  std::vector<std::pair<Loop*, Loop*>> meetings;
  std::set<Loop*> meeting;
  for (auto& one : loops)
    for (auto* other = loops.data(); other != &one; ++other)
      if (one.MayMeet(*other)) {
        meetings.emplace_back(&one, other);
        meeting.insert({&one, other});
      }
  if (meetings.empty()) return;

  std::vector<Ways> figures;
  for (auto* loop : meeting) figures.push_back(RoundsOf({loop->edges.begin(), loop->edges.end()}).front());
  auto snapped = Snap(figures, *changes.emplace_back(new BRepTools_History));
  TopTools_ListOfShape edges;
  for (std::size_t i = 0; auto* loop : meeting) {
    if (auto& figure = snapped[i++]; !figure.empty())
      *loop = Loop(FaceWithin(WireOf(figure), BRep_Tool::Surface(loop->face)));
    for (auto& edge : loop->edges) edges.Append(edge);
  }
  auto& cuts = *changes.emplace_back(CutEachOther(edges));
  for (auto* loop : meeting) loop->edges = PiecesOf(loop->edges, cuts);
  for (auto& [one, other] : meetings) one->Contains(*other);
}

bool Loops::Join(Changes& changes) {
  Cut(changes);
  std::unordered_map<const TopoDS_TShape*, int> uses;
  auto usesOf = [&](const TopoDS_Shape& edge) -> int& { return uses[edge.TShape().get()]; };
  for (auto& loop : loops)
    for (auto& edge : loop.edges) ++usesOf(edge);
  auto joined = std::ranges::stable_partition(loops, [&](auto& loop) {
    return std::ranges::all_of(loop.edges, [&](auto& edge) { return usesOf(edge) == 1; });
  });
  if (joined.empty()) return false;
  Ways borders;
  for (auto& loop : joined)
    for (auto& edge : loop.edges)
      if (std::exchange(usesOf(edge), 0) % 2) borders.emplace_back(edge);
  Handle(Geom_Surface) plane = BRep_Tool::Surface(joined.front().face);
  loops.erase(joined.begin(), loops.end());
  auto rounds = RoundsOf(borders, plane);
  if (rounds.empty()) RaiseOperator("The profile bounds no face");
  for (auto& round : rounds) Add(FaceWithin(WireOf(round), plane));
  return true;
}

void Loops::AddFaces(std::vector<TopoDS_Shape>& faces) {
  for (auto& inner : loops)
    for (auto& outer : loops)
      if (&inner != &outer && outer.Holds(inner)) {
        ++inner.depth;
        if (!inner.around || inner.around->Holds(outer)) inner.around = &outer;
      }
  for (auto& outer : loops) {
    if (outer.depth % 2) continue;
    BRepBuilderAPI_MakeFace face(outer.face);
    for (auto& inner : loops)
      if (inner.around == &outer && inner.depth == outer.depth + 1) face.Add(TopoDS::Wire(inner.Wire().Reversed()));
    faces.push_back(face.Face());
  }
}
}  // namespace qor::kernel
