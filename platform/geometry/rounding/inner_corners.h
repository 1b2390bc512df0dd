#pragma once
// Two borders of a flat face may meet at an inner corner, as the rims of two bosses do. What is cut along one of them
// goes on into the face there, up to the other border or to what is cut along that.
#include <BRepAdaptor_Curve.hxx>
#include <Precision.hxx>
#include <TopoDS_Shape.hxx>
#include <cmath>
#include <gp_Circ.hxx>
#include <gp_Dir.hxx>
#include <gp_Pnt.hxx>

namespace qor::kernel {
// How the wall below a border begins, as seen where it was cut through: half way down, and where it becomes upright.
struct Slope {
  gp_Pnt middle, foot;
};

TopoDS_Shape HalfSpace(const gp_Pnt& from, const gp_Vec& way);

// A line or an arc that ends at a corner.
class Border {
 public:
  Border(const BRepAdaptor_Curve&, const gp_Pnt& end, const gp_Dir& onwards, const gp_Dir& intoFace);

  // Whether it goes on into the room behind the other one, without being its continuation.
  bool TurnsInto(const Border& other) const;

  bool IsArcUnlike(const Border& other) const {
    return radius != 0 && other.radius != 0 && std::abs(radius - other.radius) > Precision::Confusion();
  }

  // How far a cut of this width goes on until all of it lies in that room, or half way through.
  double WayInto(const Border& other, double width) const;

  // How far it goes on behind there. A line may come close to an arc again before it leaves that.
  double WayBehind(const Border& other, double width) const;

  // Whether a line meets the other one before it leaves the arc.
  bool MeetsWithin(const Border& arc, const Border& other) const;

  // Whether a cut of this width along an arc just touches this line, where that leads deepest into the arc.
  bool IsJustReached(const Border& arc, double width) const;

  // The room behind it and its wall, as far as a cut of this width along another one reaches.
  TopoDS_Shape Room(double behind, double width, const gp_Dir& down, const Slope& wall) const;

  // Whether that reaches as far as the other end of this border.
  bool HasRoomAt(const gp_Pnt& other, double width) const { return radius > 0 || end.Distance(other) < Back * width; }

  // Of a line: what lies behind it, and what lies beside its first half within an arc.
  TopoDS_Shape AllBehind() const { return HalfSpace(end, inwards); }

  TopoDS_Shape BeforeMiddle(const Border& arc) const { return HalfSpace(arc.middle, -gp_Vec(onwards)); }

 private:
  static constexpr double Back = 3;  // widths that the room reaches along the border itself

  gp_Pnt At(double way, double depth) const;
  double DepthAt(const gp_Pnt&) const;

  double WayToMiddle(const Border& arc) const { return gp_Vec(end, arc.middle) * gp_Vec(onwards); }  // along a line

  TopoDS_Shape Above(const Slope& wall, const gp_Dir& down, double from, double to) const;

  gp_Circ circle;
  gp_Pnt end, middle;
  gp_Dir onwards, inwards, upwards;
  double radius = 0;  // of an arc; negative where the face lies around it
};
}  // namespace qor::kernel
