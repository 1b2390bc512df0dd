#pragma once
#include <TopTools_MapOfShape.hxx>
#include <gp_Ax1.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/operators/loops.h"
#include "geometry/operators/walls.h"

class QORMathPlane;

namespace qor::kernel {
// What the kernel has to sweep for a profile: its faces, those that its closed flat wires bound, or its open wires.
class SweptProfile {
 public:
  SweptProfile(const TopoDS_Shape& shape, Changes changes, bool isJoined);

  // An edge or vertex of the profile in the shape: itself, or what is left of it where figures touch.
  std::vector<TopoDS_Shape> PiecesOf(const QORZRKCell&) const;

  TopoDS_Shape shape;
  Changes changes;
  bool isJoined;  // some figures touch along a line

 private:
  TopTools_MapOfShape used;
};

// The faces lie in the plane, or each in one that follows its outline. Those on different sides of the axis stay apart,
// and none may cross it.
SweptProfile SweptShapeOf(const QORZRKBody& profile, const QORMathPlane* plane = nullptr, const gp_Ax1* axis = nullptr,
                          const Walls* walls = nullptr);

// On which side of an axis a face lies that is in one plane with it; 0 for others. Raises QOROperatorError for one that
// crosses it.
int SideOf(const TopoDS_Shape& face, const gp_Ax1& axis);
}  // namespace qor::kernel
