#include "geometry/operators/wedges.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepGProp.hxx>
#include <BRepGProp_Face.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <GProp_GProps.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>
#include <optional>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/arcs.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/inner_corners.h"
#include "geometry/operators/rims.h"
#include "geometry/operators/seams.h"

namespace qor::kernel {
namespace {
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

constexpr double MostBlunt = 0.11;  // somewhat more than what the kernel takes for smooth

Handle(Geom_Surface) SurfaceOf(const TopoDS_Shape& face) { return BRep_Tool::Surface(TopoDS::Face(face)); }

bool IsFlat(const TopoDS_Shape& face) { return SurfaceOf(face)->IsKind(STANDARD_TYPE(Geom_Plane)); }

bool Has(const Edges& edges, const TopoDS_Shape& edge) {
  return std::ranges::any_of(edges, [&](auto& one) { return one.IsSame(edge); });
}

gp_Pnt PointOf(const TopoDS_Shape& corner) { return BRep_Tool::Pnt(TopoDS::Vertex(corner)); }

// From the corner into the edge.
gp_Dir Along(const TopoDS_Shape& edge, const TopoDS_Shape& corner) {
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  const bool isFirst = corner.IsSame(TopExp::FirstVertex(TopoDS::Edge(edge.Oriented(TopAbs_FORWARD))));
  gp_Pnt place;
  gp_Vec along;
  curve.D1(isFirst ? curve.FirstParameter() : curve.LastParameter(), place, along);
  return isFirst ? along : -along;
}

double RadiusOf(const TopoDS_Shape& edge) {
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

Side::Side(const TopoDS_Shape& given, const TopoDS_Shape& edge) : face(TopoDS::Face(given)) {
  const TopoDS_Face forward = TopoDS::Face(face.Oriented(TopAbs_FORWARD));
  for (auto& wire : PartsOf(forward, TopAbs_WIRE)) {
    const Edges all = PartsOf(wire, TopAbs_EDGE);
    const auto own = std::ranges::find_if(all, [&](auto& one) { return one.IsSame(edge); });
    if (own == all.end()) {
      others.push_back(wire);
      continue;
    }
    border = TopoDS::Edge(*own);
    around = all;
    if (!wire.IsSame(BRepTools::OuterWire(forward))) continue;
    within = TopoDS::Face(forward.EmptyCopied());
    BRep_Builder().Add(within, wire);
  }
}

// Then whatever runs along the edge at some distance from it keeps that.
bool Side::IsStraightAcross(const BRepAdaptor_Curve& edge) const {
  const BRepAdaptor_Surface surface(face);
  if (edge.GetType() == GeomAbs_Line) return surface.GetType() == GeomAbs_Plane;
  const gp_Ax1 axis = edge.Circle().Axis();
  auto isAbout = [&](const gp_Ax1& own) {
    return own.IsCoaxial(axis, Precision::Angular(), Precision::Confusion()) ||
           own.IsCoaxial(axis.Reversed(), Precision::Angular(), Precision::Confusion());
  };
  switch (surface.GetType()) {
    case GeomAbs_Plane:
      return surface.Plane().Axis().IsParallel(axis, Precision::Angular());
    case GeomAbs_Cylinder:
      return isAbout(surface.Cylinder().Axis());
    case GeomAbs_Cone:
      return isAbout(surface.Cone().Axis());
    default:
      return false;
  }
}

gp_Dir Side::NormalAt(double parameter) const {
  double first, last;
  const gp_Pnt2d at = BRep_Tool::CurveOnSurface(border, face, first, last)->Value(parameter);
  gp_Pnt place;
  gp_Vec normal;
  BRepGProp_Face(face).Normal(at.X(), at.Y(), place, normal);
  return normal;
}

// From the edge into the face.
gp_Dir Side::InwardsAt(const BRepAdaptor_Curve& edge, double parameter) const {
  gp_Pnt place;
  gp_Vec along;
  edge.D1(parameter, place, along);
  const bool isBack = (border.Orientation() == TopAbs_REVERSED) != (face.Orientation() == TopAbs_REVERSED);
  return NormalAt(parameter) ^ gp_Dir(isBack ? -along : along);
}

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

  // Here the others go on at some corners, where each takes its half.
  std::optional<Wedge> FindAmong(const Edges& others, const Edges& later, bool needsRoom) {
    if (!LiesBetweenStraightSides() || (TurnsWithin() && !IsTurnedBy(others)) || (needsRoom && !HasRoomAside()))
      return {};
    if (IsClosed()) return Checked(Make());
    if (const Edges ring = RingWith(others); !ring.empty()) {
      Wedge all = MakeRound();
      all.rest = ring;
      return Checked(all);
    }
    if (CanGoRound(others)) {
      if (TakesOthersAllRound()) RaiseOperator("The edges leave no room");
      return Checked(Make(-Length() / 4, -Length() / 4)) ? std::optional(MakeRound()) : std::nullopt;
    }
    Edges ends;
    std::vector<Wedge::Cut> cuts;  // that end this one
    std::array<double, 2> beyond{}, inside{};
    for (auto& corner : PartsOf(edge, TopAbs_VERTEX)) {
      const std::size_t side = corner.Orientation() == TopAbs_REVERSED;
      if (const auto inner = InnerCornerAt(corner)) {
        const auto turn = TurnAt(*inner, later);
        if (!turn) return {};
        beyond[side] = inside[side] = turn->way;
        if (std::ranges::any_of(cuts, [&](auto& cut) { return cut.edge.IsSame(turn->cut.edge); })) continue;
        ends.push_back(turn->room);
        cuts.push_back(turn->cut);
        continue;
      }
      const auto end = EndAt(corner, others);
      if (!end) return {};
      if (end->Axis().IsParallel({{}, Along(edge, corner)}, Precision::Angular())) {
        beyond[side] = end->Distance(PointOf(corner));
        if (beyond[side] > 0) inside[side] = -Length() / 4;  // near its end it leaves the solid by right
        continue;
      }
      ends.push_back(RoomBehind(*end));
      beyond[side] = inside[side] = 3 * width;
    }
    auto wedge = MakeBetween(ends, inside);
    if (!wedge || !Checked(*wedge)) return {};
    if (inside != beyond) wedge = MakeBetween(ends, beyond);
    if (wedge)
      for (auto& [other, cut] : cuts)
        for (auto& face : PartsOf(wedge->solid, TopAbs_FACE))
          if (!cut.IsNull() && SurfaceOf(face) == SurfaceOf(cut)) wedge->others.push_back({other, face});
    return wedge;
  }

  bool LiesBetweenStraightSides();
  std::optional<Wedge> FindFoot();

  bool Reaches(const TopoDS_Shape& solid) const {
    return AreWithin(Resolution, BRepBuilderAPI_MakeVertex(Middle()), solid);
  }

  bool GoesOnFrom(const TopoDS_Shape& other) const;
  Edges Taken() const;

  // Whether a hole or another border of its sides lies within the width.
  bool ReachesOthers() { return LiesBetweenStraightSides() && !TurnsWithin() && IsOpen(); }

  // Whether it meets one of them at an inner corner, and that is no mirror image. The kernel rounds such corners off,
  // or finds nothing.
  bool TurnsIntoArc(const Edges& others) {
    return LiesBetweenStraightSides() && !TurnsWithin() &&
           std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
             const auto inner = InnerCornerAt(corner);
             return inner && Has(others, inner->other) && inner->own.IsArcUnlike(inner->next);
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
  };

  struct Turn {
    TopoDS_Shape room;  // that stays behind the other border
    Wedge::Cut cut;     // along that
    double way;         // into the room
  };

  gp_Trsf Inwards() const;
  std::optional<Wedge> Checked(const Wedge&) const;
  bool IsOpen() const;
  std::optional<double> Bulge();
  bool IsAcross(const TopoDS_Shape& border) const;
  bool MeetsSides() const;
  bool Meets(int side, double part) const;
  TopoDS_Shape LimitAt(const TopoDS_Shape& border, const TopoDS_Face&) const;
  double ReachOf(int side) const;
  bool TurnsWithin() const;
  bool IsTurnedBy(const Edges& others) const;
  bool EndsUpright() const;
  Edges EndsAt(const TopoDS_Shape& corner) const;
  std::optional<gp_Pln> EndAt(const TopoDS_Shape& corner, const Edges& others) const;
  bool IsNarrowSlope(const TopoDS_Face&, const TopoDS_Shape& corner) const;
  gp_Pln WayOut(const TopoDS_Shape& corner) const;
  TopoDS_Shape RoomBehind(const gp_Pln& end) const;
  std::optional<InnerCorner> InnerCornerAt(const TopoDS_Shape& corner) const;
  std::optional<Turn> TurnAt(const InnerCorner&, const Edges& cutLater) const;
  bool CutAt(const TopoDS_Shape& end, Wedge& wedge) const;
  std::optional<Wedge> MakeBetween(const Edges& ends, const std::array<double, 2>& beyond) const;
  bool IsBlunt() const;
  bool IsCramped() const;
  bool HasRoomAside() const;
  Wedge Make(double before = 0, double behind = 0) const;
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
  const BRepAdaptor_Curve curve;
  std::vector<Side> sides;
  std::array<gp_Dir, 2> inwards;  // from the beginning of the edge into either face
  gp_Pnt from;
  double width = 0;  // that is taken from either face
};

// How far its sides lean over each other, negative between walls that meet at a foot; none when they are not straight.
std::optional<double> DressedEdge::Bulge() {
  if (curve.GetType() != GeomAbs_Line && curve.GetType() != GeomAbs_Circle) return {};
  sides.clear();
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.emplace_back(face, edge);
  if (sides.size() != 2 || !std::ranges::all_of(sides, [&](auto& side) { return side.IsStraightAcross(curve); }))
    return {};
  from = curve.Value(curve.FirstParameter());
  for (std::size_t i : {0, 1}) inwards[i] = sides[i].InwardsAt(curve, curve.FirstParameter());
  const double half = inwards[0].Angle(inwards[1]) / 2;
  width = isRound ? size / std::tan(half) : size;
  return -(inwards[0] * sides[1].NormalAt(curve.FirstParameter()));
}

bool DressedEdge::LiesBetweenStraightSides() {
  const auto bulge = Bulge();
  return bulge && *bulge > std::sin(SmoothAngle);
}

// From before the edge to behind it, without what lies beyond the borders of its sides.
std::optional<Wedge> DressedEdge::FindFoot() {
  const auto bulge = Bulge();
  if (!bulge || *bulge > -std::sin(SmoothAngle) || std::max(ReachOf(0), ReachOf(1)) > 1 + Precision::Confusion() ||
      !MeetsSides())
    return {};
  const bool isLine = curve.GetType() == GeomAbs_Line;
  const double beyond = isLine ? 3 * width : M_PI * curve.Circle().Radius() - Length() / 2;  // then all round
  const Wedge foot = Make(beyond, beyond);
  TopTools_ListOfShape whole, limits;
  whole.Append(foot.solid);
  for (auto& side : sides)
    if (IsFlat(side.face) && !isLine) {
      const gp_Vec room = 2 * width * gp_Vec(OutwardsOf(side.face));
      const TopoDS_Shape above = BRepPrimAPI_MakePrism(side.face, room);
      whole.First() = BRepAlgoAPI_Common(whole.First(), above).Shape();
    } else {
      for (auto& border : PartsOf(side.face, TopAbs_EDGE))
        if (!border.IsSame(edge) && (isLine || IsAcross(border))) limits.Append(LimitAt(border, side.face));
    }
  TopoDS_Shape parts = whole.First();
  if (!limits.IsEmpty()) {
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(whole);
    splitter.SetTools(limits);
    splitter.Build();
    parts = splitter.Shape();
  }
  Edges own = PartsOf(parts, TopAbs_SOLID);
  std::erase_if(own, [&](auto& part) { return !Reaches(part); });
  if (own.size() != 1) return {};
  Edges shown = PartsOf(own.front(), TopAbs_FACE);
  std::erase_if(shown, [&](auto& face) { return SurfaceOf(face) != SurfaceOf(foot.cut); });
  if (shown.size() != 1) return {};
  return Wedge{edge, own.front(), shown.front()};
}

// Whether it lies on the line or circle of the other edge.
bool DressedEdge::GoesOnFrom(const TopoDS_Shape& other) const {
  const BRepAdaptor_Curve before(TopoDS::Edge(other));
  return Resolution >
         (before.GetType() == GeomAbs_Line ? before.Line().Distance(Middle()) : before.Circle().Distance(Middle()));
}

// Whether a border of a round wall runs straight up from the edge.
bool DressedEdge::IsAcross(const TopoDS_Shape& border) const {
  const BRepAdaptor_Curve other(TopoDS::Edge(border));
  return other.GetType() == GeomAbs_Line && curve.GetType() == GeomAbs_Circle &&
         other.Line().Direction().IsParallel(curve.Circle().Axis().Direction(), Precision::Angular());
}

// Whether the cut meets each flat face somewhere, and a round one all along.
bool DressedEdge::MeetsSides() const {
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    const auto meets = [&](double part) { return Meets(side, part); };
    return IsFlat(sides[std::size_t(side)].face) ? std::ranges::any_of(Samples, meets)
                                                 : std::ranges::all_of(Samples, meets);
  });
}

// The face that stands upon this one there, or else one that would.
TopoDS_Shape DressedEdge::LimitAt(const TopoDS_Shape& border, const TopoDS_Face& face) const {
  const BRepAdaptor_Curve along(TopoDS::Edge(border));
  const double middle = (along.FirstParameter() + along.LastParameter()) / 2;
  const gp_Dir inside = Side(face, border).InwardsAt(along, middle);
  for (auto& other : all.facesOf.FindFromKey(border))
    if (!other.IsSame(face) && Side(other, border).NormalAt(middle) * inside > std::sin(SmoothAngle)) return other;
  return BRepPrimAPI_MakePrism(border, 2 * width * gp_Vec(Side(face, border).NormalAt(middle))).Shape();
}

// How far one side leads towards the middle of the bend, as a part of the way there.
double DressedEdge::ReachOf(int side) const {
  if (curve.GetType() == GeomAbs_Line) return 0;
  const gp_Vec middle(from, curve.Circle().Location());
  return WayOn(side).Dot(middle) / middle.SquareMagnitude();
}

// Whether the cut would end in the middle of the bend, or go beyond it.
bool DressedEdge::TurnsWithin() const { return std::max(ReachOf(0), ReachOf(1)) > 1 - Resolution; }

// A flat cut can go up to the middle where others go on at both ends: beyond, these meet.
bool DressedEdge::IsTurnedBy(const Edges& others) const {
  return !isRound && std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(others, [&](auto& other) {
      return !other.IsSame(edge) &&
             std::ranges::any_of(PartsOf(other, TopAbs_VERTEX), [&](auto& end) { return end.IsSame(corner); });
    });
  });
}

bool DressedEdge::EndsUpright() const {
  return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& end) {
    const gp_Dir along = Along(edge, end);
    return std::ranges::all_of(all.facesAt.FindFromKey(end), [&](auto& face) {
      const bool isSide = std::ranges::any_of(sides, [&](auto& side) { return side.face.IsSame(face); });
      return isSide || (IsFlat(face) && OutwardsOf(TopoDS::Face(face)).IsParallel(along, Precision::Angular()));
    });
  });
}

// The kernel takes its sides for one smooth face then, and leaves the edge alone.
bool DressedEdge::IsBlunt() const { return M_PI - inwards[0].Angle(inwards[1]) < MostBlunt; }

// Whether a border that begins at its end is shorter than what is taken.
bool DressedEdge::IsCramped() const {
  return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& end) {
    return std::ranges::any_of(all.edgesAt.FindFromKey(end), [&](auto& border) {
      if (border.IsSame(edge)) return false;
      const gp_Pnt first = PointOf(TopExp::FirstVertex(TopoDS::Edge(border))),
                   last = PointOf(TopExp::LastVertex(TopoDS::Edge(border)));
      return first.Distance(last) < width - Precision::Confusion();
    });
  });
}

bool DressedEdge::IsOpen() const {
  Bnd_Box around;
  BRepBndLib::Add(edge, around, false);
  around.Enlarge(width + Resolution);
  return std::ranges::any_of(sides, [&](auto& side) {
    return std::ranges::any_of(side.others, [&](auto& wire) {
      Bnd_Box room;  // there may be hundreds of holes
      BRepBndLib::Add(wire, room, false);
      return !around.IsOut(room) && AreWithin(width + Resolution, edge, wire);
    });
  });
}

// So little further in that it touches none of what stands beside the edge, which confuses the kernel.
gp_Trsf DressedEdge::Inwards() const {
  const double little = 5e-5 * width;
  const gp_Vec way = little * (gp_Vec(inwards[0]) + gp_Vec(inwards[1]));
  gp_Trsf moved;
  moved.SetTranslation(way);
  if (curve.GetType() == GeomAbs_Line) return moved;
  const gp_Vec middle(from, curve.Circle().Location());
  const double part = way.Dot(middle) / middle.SquareMagnitude();  // of the way to the axis
  if (std::abs(part) > Precision::Angular()) moved.SetScale(from.Translated(way / part), 1 - part);
  return moved;
}

// Where nothing opens its sides, it may not break through into a hollow behind them.
std::optional<Wedge> DressedEdge::Checked(const Wedge& wedge) const {
  if (IsOpen() || !HasRoomAside()) return wedge;
  TopTools_ListOfShape solids, wedges;
  solids.Append(all.solid);
  wedges.Append(BRepBuilderAPI_Transform(wedge.solid, Inwards()).Shape());
  BRepAlgoAPI_Cut outside;
  outside.SetArguments(wedges);
  outside.SetTools(solids);
  outside.SetNonDestructive(true);
  outside.Build();
  GProp_GProps whole, left;
  BRepGProp::VolumeProperties(wedge.solid, whole);
  BRepGProp::VolumeProperties(outside.Shape(), left);
  if (left.Mass() > 1e-4 * whole.Mass()) return {};
  return wedge;
}

// Whether the cut meets both faces all along, but where other shapes reach into it.
bool DressedEdge::HasRoomAside() const {
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    return std::ranges::all_of(Samples, [&](double part) { return Meets(side, part); });
  });
}

// The faces of which it takes the whole width.
Edges DressedEdge::Taken() const {
  Edges taken;
  for (int side : {0, 1}) {
    const TopoDS_Face& within = sides[std::size_t(side)].within;
    const auto isAtBorder = [&](double part) {
      return BRepClass_FaceClassifier(within, At(part, side), Precision::Confusion()).State() == TopAbs_ON;
    };
    if (!within.IsNull() && std::ranges::all_of(Samples, isAtBorder)) taken.push_back(sides[std::size_t(side)].face);
  }
  return taken;
}

// It may just reach the other border of the face.
bool DressedEdge::Meets(int side, double part) const {
  const TopoDS_Face& within = sides[std::size_t(side)].within;
  const gp_Pnt end = At(part, side).Translated(-10 * Precision::Confusion() * gp_Vec(inwards[std::size_t(side)]));
  return within.IsNull() || BRepClass_FaceClassifier(within, end, Precision::Confusion()).State() == TopAbs_IN;
}

// The faces there that are not beside the edge.
Edges DressedEdge::EndsAt(const TopoDS_Shape& corner) const {
  Edges ends;
  for (auto& face : all.facesAt.FindFromKey(corner))
    if (std::ranges::none_of(sides, [&](auto& side) { return side.face.IsSame(face); })) ends.push_back(face);
  return ends;
}

// Its normal leads away from the edge.
std::optional<gp_Pln> DressedEdge::EndAt(const TopoDS_Shape& corner, const Edges& others) const {
  constexpr double Sharpest = M_PI / 3;
  const gp_Dir inside = Along(edge, corner);
  std::optional<gp_Dir> normal;
  for (auto& other : others)
    if (!other.IsSame(edge) &&
        std::ranges::any_of(PartsOf(other, TopAbs_VERTEX), [&](auto& end) { return end.IsSame(corner); })) {
      if (normal) return {};
      normal = gp_Vec(Along(other, corner)) - gp_Vec(inside);
    }
  if (!normal) {
    const Edges faces = EndsAt(corner);
    if (faces.size() != 1 || !IsFlat(faces.front()) || IsNarrowSlope(TopoDS::Face(faces.front()), corner))
      return WayOut(corner);
    normal = OutwardsOf(TopoDS::Face(faces.front()));
    if (*normal * inside > 0) normal->Reverse();
  }
  if (normal->Angle(-inside) > Sharpest) return {};
  return gp_Pln(PointOf(corner), *normal);
}

// Whether the cutter reaches beyond a face that leads inwards from the end of the edge.
bool DressedEdge::IsNarrowSlope(const TopoDS_Face& face, const TopoDS_Shape& corner) const {
  const gp_Dir inside = Along(edge, corner), normal = OutwardsOf(face);
  if (normal * inside >= 0 || normal.IsParallel(inside, Precision::Angular())) return false;
  return std::ranges::any_of(std::array{0, 1}, [&](int side) {
    const gp_Pnt aside = At(corner.Orientation() == TopAbs_REVERSED, side);
    const double height = gp_Vec(aside, PointOf(corner)).Dot(normal) / gp_Vec(inside).Dot(normal);
    const gp_Pnt place = aside.Translated(height * gp_Vec(inside));
    return BRepClass_FaceClassifier(face, place, Precision::Confusion()).State() == TopAbs_OUT;
  });
}

// Where the edge ends at a rim that was cut or rounded before, the cutter runs on until it has left that.
gp_Pln DressedEdge::WayOut(const TopoDS_Shape& corner) const {
  constexpr double Clear = 10 * Resolution;  // what ends closer to a face is taken to end on it
  const gp_Dir outwards = -Along(edge, corner);
  gp_Trsf upright;
  upright.SetTransformation(gp_Ax3(PointOf(corner), outwards));
  Bnd_Box room;
  for (auto& face : EndsAt(corner)) BRepBndLib::Add(face.Moved(upright), room, false);
  return gp_Pln(PointOf(corner).Translated((room.CornerMax().Z() + Clear) * gp_Vec(outwards)), outwards);
}

// Only what is near the end, as an edge may come round to it again.
TopoDS_Shape DressedEdge::RoomBehind(const gp_Pln& end) const {
  const double reach = 5 * width;
  const gp_Ax3& place = end.Position();
  const gp_Pnt corner = place.Location().Translated(-reach * (gp_Vec(place.XDirection()) + gp_Vec(place.YDirection())));
  return BRepPrimAPI_MakeBox(gp_Ax2(corner, place.Direction(), place.XDirection()), 2 * reach, 2 * reach, reach)
      .Solid();
}

// Where another border of a flat face beside it turns into that face.
std::optional<DressedEdge::InnerCorner> DressedEdge::InnerCornerAt(const TopoDS_Shape& corner) const {
  if (!inwards[0].IsNormal(inwards[1], Precision::Angular())) return {};
  auto borderOf = [&](const Side& side, const TopoDS_Shape& one) {
    const BRepAdaptor_Curve line(TopoDS::Edge(one));
    const bool isFirst = corner.IsSame(TopExp::FirstVertex(TopoDS::Edge(one.Oriented(TopAbs_FORWARD))));
    return Border(line, PointOf(corner), -Along(one, corner),
                  side.InwardsAt(line, isFirst ? line.FirstParameter() : line.LastParameter()));
  };
  for (std::size_t i : {0, 1}) {
    if (!IsFlat(sides[i].face)) continue;
    for (auto& other : sides[i].around) {
      if (other.IsSame(edge) || !Has(PartsOf(other, TopAbs_VERTEX), corner)) continue;
      const InnerCorner found{borderOf(sides[i], edge), borderOf(Side(sides[i].face, other), other), inwards[1 - i],
                              other};
      if (found.own.TurnsInto(found.next)) return found;
    }
  }
  return {};
}

// What stays behind the other border there, or behind what will be cut along that.
std::optional<DressedEdge::Turn> DressedEdge::TurnAt(const InnerCorner& corner, const Edges& cutLater) const {
  Turn turn{
      corner.next.Room(corner.own, width, corner.down), {corner.other, {}}, corner.own.WayInto(corner.next, width)};
  if (curve.GetType() == GeomAbs_Circle) turn.way = std::min(turn.way, Rest() / 2);
  if (!Has(cutLater, corner.other)) return turn;
  DressedEdge next(corner.other, all, size, isRound);
  if (!next.LiesBetweenStraightSides()) return {};
  const double beyond = next.curve.GetType() == GeomAbs_Circle ? next.Rest() / 2 : 6 * width;
  const Wedge cut = next.Make(beyond, beyond);
  turn.room = BRepAlgoAPI_Cut(turn.room, cut.solid).Shape();
  turn.cut.face = cut.cut;
  return turn;
}

bool DressedEdge::CutAt(const TopoDS_Shape& end, Wedge& wedge) const {
  BRepAlgoAPI_Cut rest(wedge.solid, end);
  const auto solids = PartsOf(rest.Shape(), TopAbs_SOLID);
  if (solids.size() != 1 || rest.IsDeleted(wedge.cut)) return false;
  wedge.solid = solids.front();
  Edges faces = std::exchange(wedge.sides, {});
  faces.push_back(wedge.cut);
  for (auto& face : faces) {
    if (rest.IsDeleted(face)) continue;  // it lay beyond
    const TopTools_ListOfShape& shown = rest.Modified(face);
    if (shown.Extent() > 1) return false;
    wedge.sides.push_back(shown.IsEmpty() ? face : shown.First());
  }
  wedge.cut = wedge.sides.back();
  wedge.sides.pop_back();
  return true;
}

std::optional<Wedge> DressedEdge::MakeBetween(const Edges& ends, const std::array<double, 2>& beyond) const {
  Wedge wedge = Make(beyond[0], beyond[1]);
  for (auto& end : ends)
    if (!CutAt(end, wedge)) return {};
  return wedge;
}

// The flat face beside it.
const Side* DressedEdge::Front() const {
  const auto front = std::ranges::find_if(sides, [](auto& side) { return IsFlat(side.face); });
  return front == sides.end() ? nullptr : &*front;
}

bool DressedEdge::BendsAtEnds(const Edges& others) const {
  return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(others, [&](auto& other) {
      return !other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner) &&
             M_PI - Along(edge, corner).Angle(Along(other, corner)) > SmoothAngle;
    });
  });
}

// The others on its circle, when they are all the rest of it: where the ring touches something, it has corners.
Edges DressedEdge::RingWith(const Edges& others) const {
  if (curve.GetType() != GeomAbs_Circle || !Front()) return {};
  double length = Length();
  Edges parts;
  for (auto& other : Front()->around)
    if (!other.IsSame(edge) && Has(others, other) && GoesOnFrom(other)) {
      parts.push_back(other);
      length += DressedEdge(other, all, size, isRound).Length();
    }
  return std::abs(length - 2 * M_PI * curve.Circle().Radius()) < Resolution ? parts : Edges();
}

// Whether the rest of the circle runs through the open, as far down as the cutter reaches, and the whole rim is cut:
// so it is where bores overlap. Each place near the rim is then cut as the nearest wall asks for.
bool DressedEdge::CanGoRound(const Edges& others) const {
  const Side* front = Front();
  if (curve.GetType() != GeomAbs_Circle || IsClosed() || !front || !BendsAtEnds(front->around) ||
      !std::ranges::all_of(front->around, [&](auto& one) { return Has(others, one); }))
    return false;
  constexpr double Ends = 0.01;  // of the rest, where it meets the solid
  const double rest = Rest() / Length(), start = 1 + Ends * rest;
  const TopoDS_Edge down = BRepBuilderAPI_MakeEdge(Moved(from, start), At(start, front == &sides[0]));
  BRepPrimAPI_MakeRevol way(down, curve.Circle().Axis(),
                            (1 - 2 * Ends) * rest * (curve.LastParameter() - curve.FirstParameter()));
  return !AreWithin(Precision::Confusion(), way.Shape(), all.solid);
}

// Whether a cutter that goes all round meets the front again where it is farthest from the edge.
// Such as a pin that stands in the other bore.
bool DressedEdge::TakesOthersAllRound() const {
  const TopoDS_Shape cutter = MakeRound().solid;
  Bnd_Box room;
  BRepBndLib::Add(cutter, room, false);
  TopTools_MapOfShape atFront;
  for (auto& border : PartsOf(Front()->face, TopAbs_EDGE))
    for (auto& face : all.facesOf.FindFromKey(border)) atFront.Add(face);
  return std::ranges::any_of(PartsOf(all.solid, TopAbs_FACE), [&](auto& face) {
    if (atFront.Contains(face)) return false;
    Bnd_Box own;
    BRepBndLib::Add(face, own, false);
    return !room.IsOut(own) && AreWithin(Precision::Confusion(), cutter, face);
  });
}

bool DressedEdge::IsFrontBehind() const {
  if (curve.GetType() != GeomAbs_Circle || IsClosed() || !Front()) return false;
  const gp_Pnt place = At(1 + Rest() / Length() / 2, Front() != &sides[0]);
  return BRepClass_FaceClassifier(Front()->face, place, Precision::Confusion()).State() == TopAbs_IN;
}

// It may begin before the edge and end behind it.
Wedge DressedEdge::Make(double before, double behind) const {
  const double start = -before / Length(), part = 1 + (before + behind) / Length();
  const int inner = ReachOf(1) > ReachOf(0);
  const gp_Pnt corner = Moved(from, start), first = At(start, inner), last = At(start, !inner);
  gp_Pnt begin = first;  // of the cut
  if (const double reach = ReachOf(inner); reach > 1) {
    const double part = (reach - 1) / (reach - ReachOf(!inner));
    begin = Moved(from.Translated((1 - part) * WayOn(inner) + part * WayOn(!inner)), start);
  }
  TopoDS_Edge cut = BRepBuilderAPI_MakeEdge(begin, last);
  if (isRound) {
    const gp_Vec middle = gp_Vec(inwards[0]) + gp_Vec(inwards[1]);
    const double half = inwards[0].Angle(inwards[1]) / 2;
    const gp_Pnt top = Moved(from.Translated((size / std::sin(half) - size) * middle.Normalized()), start);
    cut =
        ArcToSweep(first, top, last, curve.GetType() == GeomAbs_Line ? curve.Line().Position() : curve.Circle().Axis());
  }
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(corner, first));
  if (!first.IsEqual(begin, Precision::Confusion())) outline.Add(BRepBuilderAPI_MakeEdge(first, begin));
  outline.Add(cut);
  cut = outline.Edge();  // as it shares its corners
  outline.Add(BRepBuilderAPI_MakeEdge(last, corner));
  const TopoDS_Face profile = BRepBuilderAPI_MakeFace(outline.Wire(), true);
  auto along = [&](auto&& sweep) {
    Wedge wedge{edge, sweep.Shape(), sweep.Generated(cut).First()};
    for (auto& face : PartsOf(wedge.solid, TopAbs_FACE))
      if (!face.IsSame(wedge.cut) && (before > 0 || !face.IsSame(sweep.FirstShape())) &&
          (behind > 0 || !face.IsSame(sweep.LastShape())))
        wedge.sides.push_back(face);
    return wedge;
  };
  if (curve.GetType() == GeomAbs_Line) return along(BRepPrimAPI_MakePrism(profile, gp_Vec(from, Moved(from, part))));
  if (IsClosed()) return along(BRepPrimAPI_MakeRevol(profile, curve.Circle().Axis()));
  return along(
      BRepPrimAPI_MakeRevol(profile, curve.Circle().Axis(), part * (curve.LastParameter() - curve.FirstParameter())));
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

// Edges that reach others on their sides, or go on in each other with so slight a bend that the kernel takes it for
// none, and all that go on from there.
Edges FindHard(const Edges& edges, const Neighbours& all, double size, bool isRound) {
  Edges hard;
  auto forEachCorner = [&](auto&& visit) {
    for (auto& one : edges)
      for (auto& other : edges)
        if (TopoDS_Vertex corner;
            !one.IsSame(other) && TopExp::CommonVertex(TopoDS::Edge(one), TopoDS::Edge(other), corner))
          visit(one, other, corner);
  };
  for (auto& edge : edges)
    if (DressedEdge dressed(edge, all, size, isRound);
        dressed.ReachesOthers() || dressed.ReachesBeyond(edges) || dressed.TurnsIntoArc(edges))
      hard.push_back(edge);
  forEachCorner([&](auto& one, auto& other, auto& corner) {
    if (Has(hard, one) || !AreStraight(one, other)) return;
    const double bend = M_PI - Along(one, corner).Angle(Along(other, corner));
    if (bend > SmoothAngle && bend < MostBlunt) hard.push_back(one);
  });
  for (std::size_t before = 0; std::exchange(before, hard.size()) != hard.size();)
    forEachCorner([&](auto& one, auto& other, auto&) {
      if (Has(hard, one) && !Has(hard, other)) hard.push_back(other);
    });
  return hard;
}

// As where the roundings of a rim meet: the cutter runs straight on there.
bool FadesOut(const TopoDS_Shape& edge, const Neighbours& all) {
  std::vector<Side> sides;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.emplace_back(face, edge);
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  return sides.size() == 2 &&
         std::ranges::any_of(std::array{curve.FirstParameter(), curve.LastParameter()}, [&](double end) {
           return sides[0].NormalAt(end).Angle(sides[1].NormalAt(end)) < SmoothAngle;
         });
}

// Both in one, so that each cut is one face. Where both just meet beyond an inner corner, the kernel leaves them in
// pieces.
Wedge Joined(const Wedge& one, const Wedge& other, bool isMerged = true) {
  BRepAlgoAPI_Fuse both(one.solid, other.solid);
  if (isMerged) both.SimplifyResult();
  if (isMerged && !BRepCheck_Analyzer(both.Shape()).IsValid()) return Joined(one, other, false);
  auto now = [&](const TopoDS_Shape& face) {
    const TopTools_ListOfShape& made = both.Modified(face);
    return made.IsEmpty() ? face : made.First();
  };
  Wedge joined = one;
  joined.solid = both.Shape();
  joined.cut = now(one.cut);
  joined.others.insert(joined.others.end(), other.others.begin(), other.others.end());
  joined.others.push_back({other.edge, other.cut});
  for (auto& cut : joined.others) cut.face = now(cut.face);
  joined.rest.push_back(other.edge);
  joined.rest.insert(joined.rest.end(), other.rest.begin(), other.rest.end());
  joined.taken.insert(joined.taken.end(), other.taken.begin(), other.taken.end());
  joined.sides.insert(joined.sides.end(), other.sides.begin(), other.sides.end());
  std::erase_if(joined.sides, [&](auto& side) { return both.IsDeleted(side); });
  for (auto& side : joined.sides) side = now(side);
  return joined;
}

// Those that end at each other's cuts.
void Join(std::vector<Wedge>& wedges) {
  for (std::size_t i = 0; i < wedges.size(); ++i)
    for (std::size_t j = 0; j < wedges.size(); ++j)
      if (i != j && std::ranges::any_of(wedges[i].others, [&](auto& cut) { return cut.edge.IsSame(wedges[j].edge); })) {
        wedges[i] = Joined(wedges[i], wedges[j]);
        wedges.erase(wedges.begin() + std::ptrdiff_t(j));
        i = 0;
        j = wedges.size();
      }
}

// All or none.
std::vector<Wedge> FindTogether(Edges edges, const Neighbours& all, double size, bool isRound, bool needRoom) {
  std::erase_if(edges, [&](auto& edge) { return FadesOut(edge, all); });
  std::vector<Wedge> wedges;
  // Tight arcs come first: what is cut along the others ends at them. The other way round these may just touch it.
  Edges order = edges;
  std::ranges::stable_sort(order, {}, RadiusOf);
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.Dresses(edge); })) continue;
    const Edges later(std::ranges::find_if(order, [&](auto& one) { return one.IsSame(edge); }) + 1, order.end());
    DressedEdge dressed(edge, all, size, isRound);
    const auto wedge = dressed.FindAmong(edges, later, needRoom);
    if (!wedge) return {};
    wedges.push_back(*wedge);
    wedges.back().taken = dressed.Taken();
  }
  Join(wedges);
  return wedges;
}
}  // namespace

std::vector<Wedge> FindWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                              bool isRound) {
  return FindTogether(edges, Neighbours(solid), size, isRound, false);
}

std::vector<Wedge> FindFeet(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                            bool isRound) {
  const Neighbours all(solid);
  std::vector<Wedge> feet;
  Edges others;
  auto isDone = [&](const TopoDS_Shape& edge) {
    const DressedEdge dressed(edge, all, size, isRound);
    const auto own = std::ranges::find_if(
        feet, [&](auto& foot) { return dressed.GoesOnFrom(foot.edge) && dressed.Reaches(foot.solid); });
    if (own != feet.end()) own->rest.push_back(edge);
    return own != feet.end();
  };
  for (auto& edge : edges) {
    DressedEdge dressed(edge, all, size, isRound);
    if (dressed.LiesBetweenStraightSides() || isDone(edge)) continue;  // a foot may go on in an outer edge
    if (const auto foot = dressed.FindFoot()) {
      feet.push_back(*foot);
      feet.back().taken = dressed.Taken();
    } else {
      others.push_back(edge);
    }
  }
  return std::ranges::all_of(others, isDone) ? feet : std::vector<Wedge>();
}

std::vector<Wedge> FindNeededWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                                    bool isRound) {
  const Neighbours neighbours(solid);
  std::vector<Wedge> wedges = FindTogether(FindHard(edges, neighbours, size, isRound), neighbours, size, isRound, true);
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.edge.IsSame(edge); })) continue;
    auto wedge = DressedEdge(edge, neighbours, size, isRound).Find();
    if (!wedge) wedge = FindAtRim(edge, neighbours, size, isRound);
    if (wedge) wedges.push_back(*wedge);
  }
  return wedges;
}

bool EndWhereShapesTouch(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid) {
  const Neighbours all(solid);
  return std::ranges::any_of(edges, [&](auto& edge) {
    return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
      return std::ranges::any_of(all.edgesAt.FindFromKey(corner), [&](auto& other) {
        return !other.IsSame(edge) && Along(edge, corner).Angle(Along(other, corner)) < SmoothAngle;
      });
    });
  });
}
}  // namespace qor::kernel
