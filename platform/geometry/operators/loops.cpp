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
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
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

std::vector<TopoDS_Wire> RoundsOf(Ways left) {
  std::vector<TopoDS_Wire> rounds;
  Ways path;
  while (!left.empty() || !path.empty()) {
    auto next = std::ranges::find_if(left, [&](auto& way) {
      return path.empty() || way.from.IsSame(path.back().to) || way.to.IsSame(path.back().to);
    });
    if (next == left.end()) return {};
    if (!path.empty() && !next->from.IsSame(path.back().to)) next->Turn();
    path.push_back(*next);
    left.erase(next);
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
  auto rounds = RoundsOf(borders);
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
