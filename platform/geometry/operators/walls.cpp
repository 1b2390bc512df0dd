#include "geometry/operators/walls.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRep_Tool.hxx>
#include <ElCLib.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/near_misses.h"
#include "geometry/operators/snapping.h"

namespace qor::kernel {
Wall::Wall(const TopoDS_Shape& face, const gp_Dir& normal, const gp_Dir& along, const QORMathPlane* drawing)
    : normal(normal), face(face), leeway(LeewayAlong(normal, drawing)) {
  if (const TopExp_Explorer corner(face, TopAbs_VERTEX); corner.More())
    line = gp_Lin(BRep_Tool::Pnt(TopoDS::Vertex(corner.Current())), along.Crossed(normal));
}

bool Wall::Reaches(double from, double to) const {
  double first = Precision::Infinite(), last = -Precision::Infinite();
  for (auto& corner : PartsOf(face, TopAbs_VERTEX)) {
    const double place = PlaceOf(BRep_Tool::Pnt(TopoDS::Vertex(corner)));
    first = std::min(first, place);
    last = std::max(last, place);
  }
  return to > first && from < last;
}

double Wall::PlaceOf(const gp_Pnt& point) const { return ElCLib::Parameter(line, point); }

bool Wall::IsNear(const gp_Pnt& corner) const {
  return std::abs(DistanceTo(corner)) < NearMiss && Reaches(PlaceOf(corner), PlaceOf(corner));
}

bool Wall::IsNear(const gp_Pnt& from, const gp_Pnt& to) const {
  const double start = DistanceTo(from), end = DistanceTo(to), most = std::max(std::abs(start), std::abs(end));
  if (most > (std::abs(end - start) > NearMiss ? leeway : NearMiss)) return false;
  const auto [low, high] = std::minmax({PlaceOf(from), PlaceOf(to)});
  return Reaches(low, high);
}

Walls::Walls(const QORZRKBody& body, const gp_Dir& along, const QORMathPlane* drawing) : along(along) {
  for (auto& face : body.Table()[2]) {
    const BRepAdaptor_Surface surface(TopoDS::Face(face->shape), false);
    if (surface.GetType() != GeomAbs_Plane) continue;
    const gp_Dir normal = surface.Plane().Axis().Direction();
    if (normal.IsNormal(along, Precision::Angular())) faces.emplace_back(face->shape, normal, along, drawing);
  }
  for (auto& edge : body.Table()[1]) {
    const BRepAdaptor_Curve curve(TopoDS::Edge(edge->shape));
    if (curve.GetType() == GeomAbs_Line && curve.Line().Direction().IsParallel(along, Precision::Angular()))
      edges.push_back(curve.Line());
  }
}
}  // namespace qor::kernel
