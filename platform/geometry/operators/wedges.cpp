#include "geometry/operators/wedges.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepPrimAPI_MakeHalfSpace.hxx>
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
using Edges = std::vector<TopoDS_Shape>;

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

constexpr double MostBlunt = 0.11;  // somewhat more than what the kernel takes for smooth

gp_Pnt PointOf(const TopoDS_Shape& corner) { return BRep_Tool::Pnt(TopoDS::Vertex(corner)); }

// From the corner into the edge.
gp_Dir Along(const TopoDS_Shape& edge, const TopoDS_Shape& corner) {
  const TopoDS_Vertex first = TopExp::FirstVertex(TopoDS::Edge(edge)), last = TopExp::LastVertex(TopoDS::Edge(edge));
  const gp_Vec along(PointOf(first), PointOf(last));
  return corner.IsSame(first) ? along : -along;
}

class Place {
 public:
  Place(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound)
      : edge(edge), all(all), size(size), isRound(isRound) {}

  std::optional<Wedge> Find() {
    if (!LiesBetweenFlatFaces() || !EndsUpright() || !(IsBlunt() || IsCramped()) || !HasRoomAside()) return {};
    return Make();
  }

  // Here the others go on at some corners, where each takes its half.
  std::optional<Wedge> FindAmong(const Edges& others) {
    if (!LiesBetweenFlatFaces() || !HasRoomAside()) return {};
    Wedge wedge = Make(3 * width);
    for (auto& corner : PartsOf(edge, TopAbs_VERTEX))
      if (const auto end = EndAt(corner, others); !end || !CutAt(*end, wedge)) return {};
    return wedge;
  }

 private:
  bool LiesBetweenFlatFaces();
  bool EndsUpright() const;
  std::optional<gp_Pln> EndAt(const TopoDS_Shape& corner, const Edges& others) const;
  static bool CutAt(const gp_Pln& end, Wedge& wedge);
  bool IsBlunt() const;
  bool IsCramped() const;
  bool HasRoomAside() const;
  Wedge Make(double beyond = 0) const;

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
bool Place::IsBlunt() const { return NormalOf(sides[0]).Angle(NormalOf(sides[1])) < MostBlunt; }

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

// Its normal leads away from the edge.
std::optional<gp_Pln> Place::EndAt(const TopoDS_Shape& corner, const Edges& others) const {
  constexpr double Sharpest = M_PI / 3;
  const gp_Dir inside = Along(edge, corner);
  std::optional<gp_Dir> normal;
  for (auto& other : others)
    if (!other.IsSame(edge) &&
        std::ranges::any_of(PartsOf(other, TopAbs_VERTEX), [&](auto& end) { return end.IsSame(corner); }))
      normal = gp_Vec(Along(other, corner)) - gp_Vec(inside);
  if (!normal)
    for (auto& face : all.facesAt.FindFromKey(corner)) {
      if (std::ranges::any_of(sides, [&](auto& side) { return side.IsSame(face); })) continue;
      if (normal || !IsFlat(face)) return {};
      normal = NormalOf(face) * inside < 0 ? NormalOf(face) : -NormalOf(face);
    }
  if (!normal || normal->Angle(-inside) > Sharpest) return {};
  return gp_Pln(PointOf(corner), *normal);
}

bool Place::CutAt(const gp_Pln& end, Wedge& wedge) {
  const gp_Pnt outside = end.Location().Translated(gp_Vec(end.Axis().Direction()));
  BRepAlgoAPI_Cut rest(wedge.solid, BRepPrimAPI_MakeHalfSpace(BRepBuilderAPI_MakeFace(end), outside));
  const auto solids = PartsOf(rest.Shape(), TopAbs_SOLID);
  const TopTools_ListOfShape& shown = rest.Modified(wedge.cut);
  if (solids.size() != 1 || shown.Extent() != 1) return false;
  wedge.solid = solids.front();
  wedge.cut = shown.First();
  return true;
}

// It may begin before the edge and end behind it.
Wedge Place::Make(double beyond) const {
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
  const gp_Vec along(from, to), before = beyond * along.Normalized();
  gp_Trsf back;
  back.SetTranslation(-before);
  BRepBuilderAPI_Transform placed(BRepBuilderAPI_MakeFace(outline.Wire(), true), back);
  BRepPrimAPI_MakePrism prism(placed.Shape(), along + 2 * before);
  return {edge, prism.Shape(), prism.Generated(placed.ModifiedShape(cut)).First()};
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

bool AreStraight(const TopoDS_Shape& one, const TopoDS_Shape& other) {
  return BRepAdaptor_Curve(TopoDS::Edge(one)).GetType() == GeomAbs_Line &&
         BRepAdaptor_Curve(TopoDS::Edge(other)).GetType() == GeomAbs_Line;
}

// Edges that go on in each other, at least once with so slight a bend that the kernel takes it for none.
Edges FindBent(const Edges& edges) {
  Edges bent;
  auto isKnown = [&](const TopoDS_Shape& edge) {
    return std::ranges::any_of(bent, [&](auto& one) { return one.IsSame(edge); });
  };
  auto forEachCorner = [&](auto&& visit) {
    for (auto& one : edges)
      for (auto& other : edges)
        if (TopoDS_Vertex corner;
            !one.IsSame(other) && TopExp::CommonVertex(TopoDS::Edge(one), TopoDS::Edge(other), corner))
          visit(one, other, corner);
  };
  forEachCorner([&](auto& one, auto& other, auto& corner) {
    if (isKnown(one) || !AreStraight(one, other)) return;
    const double bend = M_PI - Along(one, corner).Angle(Along(other, corner));
    if (bend > SmoothAngle && bend < MostBlunt) bent.push_back(one);
  });
  for (std::size_t before = 0; std::exchange(before, bent.size()) != bent.size();)
    forEachCorner([&](auto& one, auto& other, auto&) {
      if (isKnown(one) && !isKnown(other)) bent.push_back(other);
    });
  return bent;
}

// All or none.
std::vector<Wedge> FindAlongBends(const Edges& edges, const Neighbours& all, double size, bool isRound) {
  const Edges bent = FindBent(edges);
  std::vector<Wedge> wedges;
  for (auto& edge : bent) {
    const auto wedge = Place(edge, all, size, isRound).FindAmong(bent);
    if (!wedge) return {};
    wedges.push_back(*wedge);
  }
  return wedges;
}
}  // namespace

std::vector<Wedge> FindWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                              bool isRound) {
  const Neighbours neighbours(solid);
  std::vector<Wedge> wedges = FindAlongBends(edges, neighbours, size, isRound);
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.edge.IsSame(edge); })) continue;
    auto wedge = Place(edge, neighbours, size, isRound).Find();
    if (!wedge) wedge = FindAtRim(edge, neighbours, size, isRound);
    if (wedge) wedges.push_back(*wedge);
  }
  return wedges;
}
}  // namespace qor::kernel
