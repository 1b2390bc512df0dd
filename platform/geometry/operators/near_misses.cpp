#include "geometry/operators/near_misses.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRep_Tool.hxx>
#include <ElSLib.hxx>
#include <TopoDS.hxx>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
static double DistanceFrom(const BRepAdaptor_Surface& surface, const gp_Pnt& point) {
  auto distance = [&](const auto& from) {
    double u, v;
    ElSLib::Parameters(from, point, u, v);
    return ElSLib::Value(u, v, from).Distance(point);
  };
  switch (surface.GetType()) {
    case GeomAbs_Plane:
      return distance(surface.Plane());
    case GeomAbs_Cylinder:
      return distance(surface.Cylinder());
    case GeomAbs_Cone:
      return distance(surface.Cone());
    case GeomAbs_Sphere:
      return distance(surface.Sphere());
    case GeomAbs_Torus:
      return distance(surface.Torus());
    default:
      return Precision::Infinite();
  }
}

namespace {
struct Side {
  BRepAdaptor_Surface surface;
  Bnd_Box box;
  std::vector<gp_Pnt> corners;
};
}  // namespace

static Bnd_Box Around(const TopoDS_Shape& shape) {
  Bnd_Box box;
  BRepBndLib::Add(shape, box, false);
  box.Enlarge(NearMiss);
  return box;
}

static std::vector<Side> SidesWithin(const Bnd_Box& box, const TopoDS_Shape& shape) {
  std::vector<Side> sides;
  for (auto& face : PartsOf(shape, TopAbs_FACE)) {
    Bnd_Box own = Around(face);
    if (own.IsOut(box)) continue;
    Side& side = sides.emplace_back(Side{BRepAdaptor_Surface(TopoDS::Face(face), false), own, {}});
    for (auto& vertex : PartsOf(face, TopAbs_VERTEX)) side.corners.push_back(BRep_Tool::Pnt(TopoDS::Vertex(vertex)));
  }
  return sides;
}

static bool JustMisses(const Side& side, const Side& other) {
  return std::ranges::any_of(side.corners, [&](auto& corner) {
    double distance = DistanceFrom(other.surface, corner);
    return distance > Exact && distance < NearMiss;
  });
}

bool NearlyMeet(const TopoDS_Shape& one, const TopoDS_Shape& other) {
  auto sides = SidesWithin(Around(other), one), others = SidesWithin(Around(one), other);
  for (auto& side : sides)
    for (auto& its : others)
      if (!side.box.IsOut(its.box) && (JustMisses(side, its) || JustMisses(its, side))) return true;
  return false;
}
}  // namespace qor::kernel
