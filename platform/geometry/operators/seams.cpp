#include "geometry/operators/seams.h"

#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Surface.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Wire.hxx>
#include <algorithm>
#include <cmath>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/own_surfaces.h"

namespace qor::kernel {
bool AreWithin(double distance, const TopoDS_Shape& one, const TopoDS_Shape& other) {
  BRepExtrema_DistShapeShape way(one, other);
  return way.IsDone() && way.Value() < distance;
}

bool EndAtSeams(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double distance) {
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt;
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesAt);
  auto isReached = [&](const TopoDS_Shape& corner, const TopoDS_Shape& face) {
    // Where a seam was cut away, the edge in its place still closes the surface.
    return std::ranges::any_of(PartsOf(face, TopAbs_EDGE), [&](auto& edge) {
      return BRep_Tool::IsClosed(TopoDS::Edge(edge), TopoDS::Face(face)) && AreWithin(distance, corner, edge);
    });
  };
  // A seam also ends within a rim, which the kernel rounds well.
  auto isSpoilt = [&](const TopoDS_Shape& corner) {
    auto& around = edgesAt.FindFromKey(corner);
    auto isSeen = [&](auto& edge) { return facesAt.FindFromKey(edge).Extent() > 1; };
    return std::ranges::count_if(around, isSeen) > 2 && std::ranges::any_of(around, [&](auto& edge) {
             return std::ranges::any_of(facesAt.FindFromKey(edge), [&](auto& face) { return isReached(corner, face); });
           });
  };
  return std::ranges::any_of(edges,
                             [&](auto& edge) { return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), isSpoilt); });
}

static std::pair<double, double> RangeAround(const TopoDS_Face& face, const TopoDS_Shape& wire) {
  double from, to, low, high;
  BRepTools::UVBounds(face, TopoDS::Wire(wire), from, to, low, high);
  return {from, to};
}

// Each border is moved by so many turns.
template <class Turns>
static TopoDS_Face OnOwnSurface(const TopoDS_Face& face, const Turns& turnsOf) {
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  return PutOn(Handle(Geom_Surface)::DownCast(surface->Copy()), face,
               [&](auto& border) { return gp_Vec2d(turnsOf(border) * surface->UPeriod(), 0); });
}

TopoDS_Face OnOwnSurface(const TopoDS_Face& face) {
  if (!BRep_Tool::Surface(face)->IsUPeriodic()) return {};
  return OnOwnSurface(face, [](auto&) { return 0; });
}

TopoDS_Face WithHolesInside(const TopoDS_Face& given) {
  const TopoDS_Face face = TopoDS::Face(given.Oriented(TopAbs_FORWARD));
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  if (!surface->IsUPeriodic()) return {};
  const TopoDS_Wire border = BRepTools::OuterWire(face);
  const double begin = RangeAround(face, border).first;
  auto turnsOf = [&](const TopoDS_Shape& wire) {
    if (wire.IsSame(border)) return 0.;
    auto [from, to] = RangeAround(face, wire);
    return -std::floor(((from + to) / 2 - begin) / surface->UPeriod());
  };
  const auto wires = PartsOf(face, TopAbs_WIRE);
  if (std::ranges::all_of(wires, [&](auto& wire) { return turnsOf(wire) == 0; })) return {};
  return OnOwnSurface(given, turnsOf);
}
}  // namespace qor::kernel
