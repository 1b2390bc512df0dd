#include "geometry/operators/loops.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_BuilderAlgo.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepCheck_Wire.hxx>
#include <BRepClass_FaceClassifier.hxx>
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
#include <numbers>
#include <optional>
#include <unordered_map>

#include "geometry/kernel/kernel.h"

namespace qor::kernel {
Way::Way(const TopoDS_Shape& shape)
    : edge(TopoDS::Edge(shape)), from(TopExp::FirstVertex(edge, true)), to(TopExp::LastVertex(edge, true)) {}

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

namespace {
struct Heading {
  gp_Dir along;
  double bend;  // to the left
};
}  // namespace

static Heading HeadingFrom(const TopoDS_Vertex& place, const Way& way, const gp_Dir& normal) {
  BRepAdaptor_Curve curve(way.edge);
  const bool isForward = way.from.IsSame(place) == (way.edge.Orientation() != TopAbs_REVERSED);
  gp_Pnt point;
  gp_Vec first, second;
  curve.D2(isForward ? curve.FirstParameter() : curve.LastParameter(), point, first, second);
  if (!isForward) first.Reverse();
  return {first, first.Crossed(second).Dot(normal) / std::pow(first.Magnitude(), 3)};
}

// How far the way turns to the left of the last one, run back.
static std::pair<double, double> TurnAt(const TopoDS_Vertex& place, const Way& last, const Way& way,
                                        const gp_Dir& normal) {
  Heading back = HeadingFrom(place, last, normal), on = HeadingFrom(place, way, normal);
  double angle = back.along.AngleWithRef(on.along, normal);
  bool isLeft = std::abs(angle) < Precision::Angular() ? on.bend > back.bend : angle > 0;
  return {isLeft ? angle : angle + 2 * std::numbers::pi, on.bend};
}

// Takes it out of those that are left. An open end gives none.
static std::optional<Way> TakeNext(Ways& left, const TopoDS_Vertex& place, const Way& last, const gp_Dir* normal) {
  auto isThere = [&](auto& way) { return way.from.IsSame(place) || way.to.IsSame(place); };
  auto turn = [&](auto& way) { return TurnAt(place, last, way, *normal); };
  auto next = std::ranges::find_if(left, isThere);
  if (next == left.end()) return std::nullopt;
  for (auto other = next; normal && (other = std::find_if(other + 1, left.end(), isThere)) != left.end();)
    if (turn(*other) < turn(*next)) next = other;
  Way taken = *next;
  left.erase(next);
  if (!taken.from.IsSame(place)) taken.Turn();
  return taken;
}

std::vector<TopoDS_Wire> RoundsOf(Ways left, const gp_Dir* normal) {
  std::vector<TopoDS_Wire> rounds;
  Ways path;
  std::optional<Way> last;  // it may have closed a round, and is no longer in the path then
  while (!left.empty() || !path.empty()) {
    if (path.empty()) {
      last = left.front();
      left.erase(left.begin());
    } else {
      last = TakeNext(left, path.back().to, *last, normal);
    }
    if (!last) return {};
    path.push_back(*last);
    auto begin = std::ranges::find_if(path, [&](auto& way) { return way.from.IsSame(path.back().to); });
    if (begin == path.end()) continue;
    rounds.push_back(WireOf({begin, path.end()}));
    path.erase(begin, path.end());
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
  bounds.Enlarge(Resolution);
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

// Once edges are cut where they meet, each lies on one side of the other loop.
bool Loops::Loop::Contains(const Loop& other) const {
  bool isIn = false, isOut = false;
  for (auto& edge : other.edges) {
    BRepAdaptor_Curve curve(TopoDS::Edge(edge));
    gp_Pnt middle = curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
    auto state = BRepClass_FaceClassifier(face, middle, Resolution).State();
    isIn |= state == TopAbs_IN;
    isOut |= state == TopAbs_OUT;
  }
  if (isIn && isOut) RaiseOperator("The wires of the profile cross each other");
  if (!isIn && !isOut) RaiseOperator("The profile has one wire twice");
  return isIn;
}

bool Loops::Loop::Holds(const Loop& other) const {
  auto isWithin = [](const Bnd_Box& inner, const Bnd_Box& outer) {
    return !outer.IsOut(inner.CornerMin()) && !outer.IsOut(inner.CornerMax());
  };
  return !bounds.IsOut(other.bounds) && !isWithin(bounds, other.bounds) && Contains(other);
}

void Loops::Add(const TopoDS_Face& within) { loops.emplace_back(within); }

void Loops::Cut(BRepTools_History& cuts) {
  std::vector<std::pair<Loop*, Loop*>> meetings;
  for (auto& one : loops)
    for (auto* other = loops.data(); other != &one; ++other)
      if (one.MayMeet(*other)) meetings.emplace_back(&one, other);
  if (meetings.empty()) return;

  TopTools_ListOfShape edges;
  TopTools_MapOfShape known;
  for (auto& [one, other] : meetings)
    for (auto* loop : {one, other})
      for (auto& edge : loop->edges)
        if (known.Add(edge)) edges.Append(edge);
  BRepAlgoAPI_BuilderAlgo cutting;
  cutting.SetArguments(edges);
  cutting.SetNonDestructive(true);
  cutting.SetFuzzyValue(Resolution);
  Shielded([&] { cutting.Build(); });
  if (cutting.HasErrors()) RaiseOperator("The wires of the profile could not be compared");
  cuts.Merge(cutting.History());
  for (auto& loop : loops) {
    std::vector<TopoDS_Shape> pieces;
    for (auto& edge : loop.edges) {
      auto& images = cuts.Modified(edge);
      if (images.IsEmpty()) pieces.push_back(edge);
      pieces.insert(pieces.end(), images.begin(), images.end());
    }
    loop.edges = std::move(pieces);
  }
  for (auto& [one, other] : meetings) one->Contains(*other);
}

bool Loops::Join(BRepTools_History& cuts) {
  Cut(cuts);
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
  const gp_Dir normal = GeomAdaptor_Surface(plane).Plane().Axis().Direction();
  auto rounds = RoundsOf(borders, &normal);
  if (rounds.empty()) RaiseOperator("The profile bounds no face");
  for (auto& round : rounds) Add(FaceWithin(round, plane));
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
