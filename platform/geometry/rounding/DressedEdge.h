#pragma once
// An edge that is to be cut or rounded, with the faces beside it and the plain cutter that runs along it.
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <array>
#include <optional>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/seams.h"
#include "geometry/rounding/Neighbours.h"
#include "geometry/rounding/Side.h"
#include "geometry/rounding/Wedge.h"

namespace qor::kernel {
inline constexpr double MostBlunt = 0.11;  // somewhat more than what the kernel takes for smooth

class DressedEdge {
 public:
  // The axis of a rounding may run as the kernel lets it. By that the names of borders tell at which end they lie.
  DressedEdge(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound, bool runsAsKernel = false);

  // Where neither is so, its sides are not straight, or continue each other. Then nothing else may be asked of them.
  bool LiesBetweenStraightSides() const { return bulge > std::sin(SmoothAngle); }

  bool IsFoot() const { return bulge < -std::sin(SmoothAngle); }

  // The cutter, where the kernel would leave the edge alone or find no room at its ends.
  std::optional<Wedge> Find() const {
    if (!LiesBetweenStraightSides() || TurnsWithin() || !EndsUpright() || !(IsBlunt() || IsCramped()) ||
        !HasRoomAside())
      return {};
    return Checked(Make());
  }

  std::optional<Wedge> Checked(const Wedge&) const;
  Wedge Make(double before = 0, double behind = 0, bool touches = false) const;

  Wedge MakeRound() const { return Make(Rest() / 2, Rest() / 2); }

  bool TurnsWithin() const;
  bool Meets(int side, double part) const;
  bool HasRoomAside() const;

  // Whether it lies between straight sides that are wide enough all along.
  bool HasRoom() const { return LiesBetweenStraightSides() && !TurnsWithin() && HasRoomAside(); }

  // Whether a hole or another border of its sides lies within the width.
  bool ReachesOthers() const { return LiesBetweenStraightSides() && !TurnsWithin() && IsOpen(); }

  Shapes Taken() const;
  bool GoesOnFrom(const TopoDS_Shape& other) const;

  bool Reaches(const TopoDS_Shape& solid) const {
    return AreWithin(Resolution, BRepBuilderAPI_MakeVertex(Middle()), solid);
  }

  const Side* Front() const;
  double ReachOf(int side) const;

  bool IsClosed() const {
    return curve.Value(curve.FirstParameter()).Distance(curve.Value(curve.LastParameter())) < Resolution;
  }

  double Length() const {
    const double range = curve.LastParameter() - curve.FirstParameter();
    return curve.GetType() == GeomAbs_Line ? range : range * curve.Circle().Radius();
  }

  double Rest() const { return 2 * M_PI * curve.Circle().Radius() - Length(); }  // of the circle

  // The place at the beginning of the edge, after a part of the way along it.
  gp_Pnt Moved(const gp_Pnt& place, double part) const {
    const double way = part * (curve.LastParameter() - curve.FirstParameter());
    if (curve.GetType() == GeomAbs_Line) return place.Translated(way * gp_Vec(curve.Line().Direction()));
    return place.Rotated(curve.Circle().Axis(), way);
  }

  // Where the cut ends on that side, which is no further away than the middle of a bend.
  gp_Pnt At(double part, int side) const {
    return Moved(from.Translated(WayOn(side) / std::max(1., ReachOf(side))), part);
  }

  static constexpr std::array Samples{0.01, 0.25, 0.5, 0.75, 0.99};  // parts of the edge

  const TopoDS_Shape edge;
  const Neighbours& all;
  const double size;
  const bool isRound, runsAsKernel;
  const BRepAdaptor_Curve curve;
  const std::vector<Side> sides;        // two; none when they are not straight
  const gp_Pnt from;                    // where it begins
  const std::array<gp_Dir, 2> inwards;  // from there into either face
  const double width;                   // that is taken from either face

 private:
  bool IsOpen() const;
  bool IsAtBorder(int side, double part) const;
  bool EndsUpright() const;
  bool IsBlunt() const;
  bool IsCramped() const;
  gp_Trsf Inwards() const;
  TopoDS_Edge MakeArc(const gp_Pnt& first, const gp_Pnt& last, double start, bool touches) const;

  gp_Pnt Middle() const { return curve.Value(MiddleOf(curve)); }

  gp_Vec WayOn(int side) const { return width * gp_Vec(inwards[std::size_t(side)]); }

  const double bulge;  // how far its sides lean over each other, negative between walls that meet at a foot
};
}  // namespace qor::kernel
