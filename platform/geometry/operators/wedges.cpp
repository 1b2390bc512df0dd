#include "geometry/operators/wedges.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRep_Tool.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <Geom_Plane.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>
#include <optional>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/rims.h"

namespace qor::kernel {
namespace {
struct Neighbours {
  explicit Neighbours(const TopoDS_Shape& solid) {
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_FACE, facesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesOf);
  }

  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt, facesOf;
};

bool IsFlat(const TopoDS_Shape& face) {
  return BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane));
}

gp_Dir NormalOf(const TopoDS_Shape& face) { return OutwardsOf(TopoDS::Face(face)); }

class Place {
 public:
  Place(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound)
      : edge(edge), all(all), size(size), isRound(isRound) {}

  std::optional<Wedge> Find() {
    if (!LiesBetweenFlatFaces() || !EndsUpright() || !(IsBlunt() || IsCramped()) || !HasRoomAside()) return {};
    return Make();
  }

 private:
  bool LiesBetweenFlatFaces();
  bool EndsUpright() const;
  bool IsBlunt() const;
  bool IsCramped() const;
  bool HasRoomAside() const;
  Wedge Make() const;

  gp_Pnt At(double part, int side) const {
    return from.Translated(part * gp_Vec(from, to) + width * gp_Vec(inwards[std::size_t(side)]));
  }

  const TopoDS_Shape& edge;
  const Neighbours& all;
  const double size;
  const bool isRound;
  std::vector<TopoDS_Shape> sides;
  std::array<gp_Dir, 2> inwards;  // from the edge into either face
  gp_Pnt from, to;
  double width = 0;  // that is taken from either face
};

bool Place::LiesBetweenFlatFaces() {
  if (BRepAdaptor_Curve(TopoDS::Edge(edge)).GetType() != GeomAbs_Line) return false;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.push_back(face);
  if (sides.size() != 2 || !std::ranges::all_of(sides, IsFlat)) return false;
  from = BRep_Tool::Pnt(TopExp::FirstVertex(TopoDS::Edge(edge)));
  to = BRep_Tool::Pnt(TopExp::LastVertex(TopoDS::Edge(edge)));
  for (std::size_t i : {0, 1}) {
    const auto border = PartsOf(sides[i], TopAbs_EDGE);
    const bool isBack =
        std::ranges::find_if(border, [&](auto& one) { return one.IsSame(edge); })->Orientation() == TopAbs_REVERSED;
    inwards[i] = NormalOf(sides[i]) ^ gp_Dir(isBack ? gp_Vec(to, from) : gp_Vec(from, to));
  }
  const double half = inwards[0].Angle(inwards[1]) / 2;
  width = isRound ? size / std::tan(half) : size;
  return inwards[0] * NormalOf(sides[1]) < -std::sin(SmoothAngle);  // else it is an inner edge
}

bool Place::EndsUpright() const {
  const gp_Dir along(gp_Vec(from, to));
  return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& end) {
    return std::ranges::all_of(all.facesAt.FindFromKey(end), [&](auto& face) {
      const bool isSide = std::ranges::any_of(sides, [&](auto& side) { return side.IsSame(face); });
      return isSide || (IsFlat(face) && NormalOf(face).IsParallel(along, Precision::Angular()));
    });
  });
}

// The kernel takes its sides for one smooth face then, and leaves the edge alone.
bool Place::IsBlunt() const {
  constexpr double Most = 0.11;  // somewhat more than the kernel's own limit
  return NormalOf(sides[0]).Angle(NormalOf(sides[1])) < Most;
}

// Whether a border that begins at its end is shorter than what is taken.
bool Place::IsCramped() const {
  return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& end) {
    return std::ranges::any_of(all.edgesAt.FindFromKey(end), [&](auto& border) {
      if (border.IsSame(edge)) return false;
      const gp_Pnt first = BRep_Tool::Pnt(TopExp::FirstVertex(TopoDS::Edge(border))),
                   last = BRep_Tool::Pnt(TopExp::LastVertex(TopoDS::Edge(border)));
      return first.Distance(last) < width - Precision::Confusion();
    });
  });
}

// Whether the cut meets both faces all along.
bool Place::HasRoomAside() const {
  for (int side : {0, 1})
    for (double part : {0.01, 0.25, 0.5, 0.75, 0.99})
      if (BRepClass_FaceClassifier(TopoDS::Face(sides[std::size_t(side)]), At(part, side), Precision::Confusion())
              .State() != TopAbs_IN)
        return false;
  return true;
}

Wedge Place::Make() const {
  const gp_Pnt first = At(0, 0), last = At(0, 1);
  TopoDS_Edge cut = BRepBuilderAPI_MakeEdge(first, last);
  if (isRound) {
    const gp_Vec middle = gp_Vec(inwards[0]) + gp_Vec(inwards[1]);
    const double half = inwards[0].Angle(inwards[1]) / 2;
    const gp_Pnt top = from.Translated((size / std::sin(half) - size) * middle.Normalized());
    cut = BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(first, top, last).Value());
  }
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(from, first), cut);
  cut = outline.Edge();  // as it shares its corners
  outline.Add(BRepBuilderAPI_MakeEdge(last, from));
  BRepPrimAPI_MakePrism prism(BRepBuilderAPI_MakeFace(outline.Wire(), true), gp_Vec(from, to));
  return {edge, prism.Shape(), prism.Generated(cut).First()};
}

std::optional<Wedge> FindAtRim(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound) {
  std::vector<TopoDS_Shape> sides;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.push_back(face);
  auto othersAt = [&](const TopoDS_Shape& corner) {
    std::vector<TopoDS_Shape> others;
    for (auto& face : all.facesAt.FindFromKey(corner))
      if (std::ranges::none_of(sides, [&](auto& side) { return side.IsSame(face); })) others.push_back(face);
    return others;
  };
  const TopoDS_Edge rim = TopoDS::Edge(edge.Oriented(TopAbs_FORWARD));
  return FindRimWedge(rim, sides, {othersAt(TopExp::FirstVertex(rim)), othersAt(TopExp::LastVertex(rim))}, size,
                      isRound);
}
}  // namespace

std::vector<Wedge> FindWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                              bool isRound) {
  const Neighbours neighbours(solid);
  std::vector<Wedge> wedges;
  for (auto& edge : edges) {
    auto wedge = Place(edge, neighbours, size, isRound).Find();
    if (!wedge) wedge = FindAtRim(edge, neighbours, size, isRound);
    if (wedge) wedges.push_back(*wedge);
  }
  return wedges;
}
}  // namespace qor::kernel
