#pragma once
// The flat faces of a body that stand upright on a profile.
#include <gp_Lin.hxx>
#include <vector>

#include "geometry/kernel/bodies.h"

class QORMathPlane;

namespace qor::kernel {
// Seen from above, a line.
class Wall {
 public:
  Wall(const TopoDS_Shape& face, const gp_Dir& normal, const gp_Dir& along, const QORMathPlane* drawing);

  double DistanceTo(const gp_Pnt& place) const { return gp_Vec(line.Location(), place).Dot(normal); }

  bool IsNear(const gp_Pnt& corner) const;

  // Whether the line was meant to run along the wall. One beside it, which somebody wants to stand back by a few
  // thousandths, runs parallel.
  bool IsNear(const gp_Pnt& from, const gp_Pnt& to) const;

  gp_Vec normal;

 private:
  double PlaceOf(const gp_Pnt&) const;         // on the line
  bool Reaches(double from, double to) const;  // some place between these

  TopoDS_Shape face;  // most are far from what is drawn, and nobody asks how long they are
  gp_Lin line;
  double leeway;
};

// What a profile that is drawn along the direction may be flush with.
struct Walls {
  Walls(const QORZRKBody&, const gp_Dir& along, const QORMathPlane* drawing);

  gp_Dir along;
  std::vector<Wall> faces;
  std::vector<gp_Lin> edges;  // upright, too
};
}  // namespace qor::kernel
