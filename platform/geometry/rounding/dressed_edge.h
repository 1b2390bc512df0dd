#pragma once
// An edge that is to be cut or rounded, with the faces beside it and the cutter that runs along it.
#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>
#include <optional>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/rounding/inner_corners.h"
#include "geometry/operators/seams.h"
#include "geometry/rounding/wedges.h"

namespace qor::kernel {
using Edges = std::vector<TopoDS_Shape>;

struct Neighbours {
  explicit Neighbours(const TopoDS_Shape& solid) : solid(solid) {
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_FACE, facesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesOf);
  }

  const TopoDS_Shape solid;
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt, facesOf;
};

inline constexpr double MostBlunt = 0.11;  // somewhat more than what the kernel takes for smooth

inline Handle(Geom_Surface) SurfaceOf(const TopoDS_Shape& face) { return BRep_Tool::Surface(TopoDS::Face(face)); }

inline bool IsFlat(const TopoDS_Shape& face) { return SurfaceOf(face)->IsKind(STANDARD_TYPE(Geom_Plane)); }

inline bool Has(const Edges& edges, const TopoDS_Shape& edge) {
  return std::ranges::any_of(edges, [&](auto& one) { return one.IsSame(edge); });
}

inline gp_Pnt PointOf(const TopoDS_Shape& corner) { return BRep_Tool::Pnt(TopoDS::Vertex(corner)); }

// From the corner into the edge.
inline gp_Dir Along(const TopoDS_Shape& edge, const TopoDS_Shape& corner) {
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  const bool isFirst = corner.IsSame(TopExp::FirstVertex(TopoDS::Edge(edge.Oriented(TopAbs_FORWARD))));
  gp_Pnt place;
  gp_Vec along;
  curve.D1(isFirst ? curve.FirstParameter() : curve.LastParameter(), place, along);
  return isFirst ? along : -along;
}

inline double RadiusOf(const TopoDS_Shape& edge) {
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  return curve.GetType() == GeomAbs_Circle ? curve.Circle().Radius() : HUGE_VAL;
}

// A face beside an edge.
struct Side {
  Side(const TopoDS_Shape& face, const TopoDS_Shape& edge);

  bool IsStraightAcross(const BRepAdaptor_Curve&) const;
  gp_Dir NormalAt(double parameter) const;
  gp_Dir InwardsAt(const BRepAdaptor_Curve& edge, double parameter) const;

  TopoDS_Face face;
  TopoDS_Edge border;  // as the edge runs round the face
  TopoDS_Face within;  // the same without its other borders; null when the edge runs round a hole
  Edges around;        // the edge and those that it goes on in
  Edges others;        // the other borders
};

// An edge that is to be cut or rounded, with the two faces beside it.
class DressedEdge {
 public:
  DressedEdge(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound)
      : edge(edge.Oriented(TopAbs_FORWARD)), all(all), size(size), isRound(isRound), curve(TopoDS::Edge(edge)) {}

  std::optional<Wedge> Find() {
    if (!LiesBetweenStraightSides() || TurnsWithin() || !EndsUpright() || !(IsBlunt() || IsCramped()) ||
        !HasRoomAside())
      return {};
    return Checked(Make());
  }

  // Lets the axis of a rounding run as the kernel does. By it the names of borders tell at which end they lie.
  void RunAsKernel() { runsAsKernel = isRound; }

  // Here the others go on at some corners, where each takes its half.
  std::optional<Wedge> FindAmong(const Edges& others, const Edges& later, bool needsRoom);

  bool LiesBetweenStraightSides();
  bool IsFoot();
  std::optional<Wedge> FindFoot(const Edges& others, bool fadesOut);
  bool FadesOutAt(const Edges& others) const;

  bool Reaches(const TopoDS_Shape& solid) const {
    return AreWithin(Resolution, BRepBuilderAPI_MakeVertex(Middle()), solid);
  }

  bool GoesOnFrom(const TopoDS_Shape& other) const;
  Edges Taken() const;

  bool HasRoomAside() const;

  // Whether it lies between straight sides that are wide enough all along.
  bool HasRoom() { return LiesBetweenStraightSides() && !TurnsWithin() && HasRoomAside(); }

  // Whether a hole or another border of its sides lies within the width.
  bool ReachesOthers() { return LiesBetweenStraightSides() && !TurnsWithin() && IsOpen(); }

  // Whether it meets another one of those that are dressed at an inner corner, or an arc of other radius. The kernel
  // rounds such corners off, takes something of what lies behind them, or finds nothing.
  bool TurnsIntoOther(const Edges& dressed) {
    return LiesBetweenStraightSides() && !TurnsWithin() &&
           std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
             const auto inner = InnerCornerAt(corner);
             return inner && (Has(dressed, inner->other) || inner->own.IsArcUnlike(inner->next));
           });
  }

  // Whether another bore reaches less far beyond this one than is taken. The kernel does not end the cuts well then.
  bool ReachesBeyond(const Edges& others) {
    return LiesBetweenStraightSides() && IsFrontBehind() && std::ranges::all_of(Front()->around, [&](auto& one) {
             DressedEdge dressed(one, all, size, isRound);
             return dressed.LiesBetweenStraightSides() && dressed.CanGoRound(others);
           });
  }

 private:
  struct InnerCorner {
    Border own, next;
    gp_Dir down;  // from the face of which they are borders
    TopoDS_Shape other;
    gp_Pnt place;
  };

  struct Turn {
    TopoDS_Shape taken;  // by what is cut along the other border later; null when nothing is
    Wedge::Cut cut;
    double way;          // into the room
    bool isJustReached;  // by this cut
  };

  // An arc is in parts where the wall below it begins, or something touches it. What ends one part may reach into the
  // cut of another.
  struct Whole {
    struct End {
      TopoDS_Shape part, corner;
      double way = 0;  // to there, from that end of the edge itself
    };

    std::array<End, 2> ends;
    Edges rest;  // the other parts
    double length;
    gp_Pnt middle;
  };

  using Corners = std::array<std::optional<InnerCorner>, 2>;
  using Turns = std::array<std::optional<Turn>, 2>;

  gp_Trsf Inwards() const;
  std::optional<Wedge> Checked(const Wedge&) const;
  bool IsOpen() const;
  std::optional<double> Bulge();
  bool IsAcross(const TopoDS_Shape& border) const;
  bool MeetsSides() const;
  bool Meets(int side, double part) const;
  TopoDS_Shape LimitAt(const TopoDS_Shape& border, const TopoDS_Face&, const Edges& others) const;
  bool GoesRoundTo(const TopoDS_Shape& other, const TopoDS_Shape& border, const TopoDS_Shape& face) const;
  bool IsAtBorder(int side, double part) const;
  double ReachOf(int side) const;
  bool TurnsWithin() const;
  bool IsTurnedBy(const Edges& others) const;
  bool EndsUpright() const;
  Edges EndsAt(const TopoDS_Shape& corner) const;
  std::optional<gp_Pln> EndAt(const TopoDS_Shape& corner, const Edges& others) const;
  bool IsNarrowSlope(const TopoDS_Face&, const TopoDS_Shape& corner) const;
  gp_Pln WayOut(const TopoDS_Shape& corner) const;
  TopoDS_Shape RoomBehind(const gp_Pln& end) const;
  TopoDS_Shape RoomBehind(const InnerCorner&, bool isWhole = false) const;
  Slope SlopeBelow(const TopoDS_Shape& border, const gp_Dir& down) const;
  std::optional<InnerCorner> InnerCornerAt(const TopoDS_Shape& corner) const;
  bool LiesIn(const TopoDS_Shape& solid) const;
  Whole WholeAmong(const Edges& others) const;
  std::optional<Wedge> FindBetweenEnds(const Edges& others, const Edges& later) const;
  std::optional<Wedge> FindUpTo(const Whole&, const Turns&, Edges ends, const Edges& others, bool touches) const;
  std::optional<Turn> TurnAt(const InnerCorner&, const Edges& others, const Edges& cutLater) const;
  std::optional<TopoDS_Shape> PartAfter(const Whole::End&, const Edges& others) const;
  bool ComesOut(const Whole&, const InnerCorner&, double beyond) const;
  Edges RoomsAt(const Whole&, const Corners&, const Turns&) const;
  bool CutAt(const TopoDS_Shape& end, Wedge&, Edges& pieces) const;
  std::optional<Wedge> MakeBetween(const Edges& ends, const std::array<double, 2>& beyond, bool touches) const;
  bool IsBlunt() const;
  bool IsCramped() const;
  TopoDS_Edge MakeArc(const gp_Pnt& first, const gp_Pnt& last, double start, bool touches) const;
  Wedge Make(double before = 0, double behind = 0, bool touches = false) const;
  const Side* Front() const;
  bool BendsAtEnds(const Edges& others) const;
  bool CanGoRound(const Edges& others) const;
  Edges RingWith(const Edges& others) const;
  bool TakesOthersAllRound() const;
  bool IsFrontBehind() const;

  Wedge MakeRound() const { return Make(Rest() / 2, Rest() / 2); }

  double Rest() const { return 2 * M_PI * curve.Circle().Radius() - Length(); }  // of the circle

  bool IsClosed() const {
    return curve.Value(curve.FirstParameter()).Distance(curve.Value(curve.LastParameter())) < Resolution;
  }

  gp_Pnt Middle() const { return curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2); }

  double Length() const {
    const double range = curve.LastParameter() - curve.FirstParameter();
    return curve.GetType() == GeomAbs_Line ? range : range * curve.Circle().Radius();
  }

  // The place at the beginning of the edge, after a part of the way along it.
  gp_Pnt Moved(const gp_Pnt& place, double part) const {
    const double way = part * (curve.LastParameter() - curve.FirstParameter());
    if (curve.GetType() == GeomAbs_Line) return place.Translated(way * gp_Vec(curve.Line().Direction()));
    return place.Rotated(curve.Circle().Axis(), way);
  }

  gp_Vec WayOn(int side) const { return width * gp_Vec(inwards[std::size_t(side)]); }

  // Where the cut ends on that side, which is no further away than the middle of a bend.
  gp_Pnt At(double part, int side) const {
    return Moved(from.Translated(WayOn(side) / std::max(1., ReachOf(side))), part);
  }

  static constexpr std::array Samples{0.01, 0.25, 0.5, 0.75, 0.99};  // parts of the edge

  const TopoDS_Shape edge;
  const Neighbours& all;
  const double size;
  const bool isRound;
  bool runsAsKernel = false;
  const BRepAdaptor_Curve curve;
  std::vector<Side> sides;
  std::array<gp_Dir, 2> inwards;  // from the beginning of the edge into either face
  gp_Pnt from;
  double width = 0;  // that is taken from either face
};
}  // namespace qor::kernel
