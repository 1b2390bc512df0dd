#include "geometry/rounding/DressedEdge.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepGProp.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <Bnd_Box.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <GProp_GProps.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "geometry/operators/flat_faces.h"
#include "geometry/rounding/arcs.h"

namespace qor::kernel {
// The two faces beside the edge; none unless whatever runs along it keeps its distance.
static std::vector<Side> StraightSidesOf(const TopoDS_Shape& edge, const BRepAdaptor_Curve& curve,
                                         const Neighbours& all) {
  if (curve.GetType() != GeomAbs_Line && curve.GetType() != GeomAbs_Circle) return {};
  std::vector<Side> sides;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.emplace_back(face, edge);
  const bool areStraight =
      sides.size() == 2 && std::ranges::all_of(sides, [&](auto& side) { return side.IsStraightAcross(curve); });
  return areStraight ? sides : std::vector<Side>();
}

static std::array<gp_Dir, 2> InwardsOf(const std::vector<Side>& sides, const BRepAdaptor_Curve& curve) {
  if (sides.empty()) return {};
  return {sides[0].InwardsAt(curve, curve.FirstParameter()), sides[1].InwardsAt(curve, curve.FirstParameter())};
}

DressedEdge::DressedEdge(const TopoDS_Shape& given, const Neighbours& all, double size, bool isRound, bool runsAsKernel)
    : edge(given.Oriented(TopAbs_FORWARD)),
      all(all),
      size(size),
      isRound(isRound),
      runsAsKernel(isRound && runsAsKernel),
      curve(TopoDS::Edge(edge)),
      sides(StraightSidesOf(edge, curve, all)),
      from(curve.Value(curve.FirstParameter())),
      inwards(InwardsOf(sides, curve)),
      width(isRound && !sides.empty() ? size / std::tan(inwards[0].Angle(inwards[1]) / 2) : size),
      bulge(sides.empty() ? 0 : -(inwards[0] * sides[1].NormalAt(curve.FirstParameter()))) {}

// Whether it lies on the line or circle of the other edge.
bool DressedEdge::GoesOnFrom(const TopoDS_Shape& other) const {
  const BRepAdaptor_Curve before(TopoDS::Edge(other));
  return Resolution >
         (before.GetType() == GeomAbs_Line ? before.Line().Distance(Middle()) : before.Circle().Distance(Middle()));
}

// How far one side leads towards the middle of the bend, as a part of the way there.
double DressedEdge::ReachOf(int side) const {
  if (curve.GetType() == GeomAbs_Line) return 0;
  const gp_Vec middle(from, curve.Circle().Location());
  return WayOn(side).Dot(middle) / middle.SquareMagnitude();
}

// Whether the cut would end in the middle of the bend, or go beyond it.
bool DressedEdge::TurnsWithin() const { return std::max(ReachOf(0), ReachOf(1)) > 1 - Resolution; }

bool DressedEdge::EndsUpright() const {
  return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& end) {
    const gp_Dir along = Along(edge, end);
    return std::ranges::all_of(all.EndsAt(edge, end), [&](auto& face) {
      return IsFlat(face) && OutwardsOf(TopoDS::Face(face)).IsParallel(along, Precision::Angular());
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

// So little further in that it touches none of what stands beside the edge, which confuses the kernel. Where it takes
// the whole width of a face, if only on a part of the way, it stays at that: it would come out beyond. So would one
// that takes the whole wall of a bore, as a wider ring is also higher.
gp_Trsf DressedEdge::Inwards() const {
  const double little = 5e-5 * width;
  gp_Vec way;
  bool isFree = true;
  for (int side : {0, 1}) {
    if (std::ranges::any_of(Samples, [&](double part) { return IsAtBorder(side, part); }))
      isFree = false;
    else
      way += little * gp_Vec(inwards[std::size_t(side)]);
  }
  gp_Trsf moved;
  moved.SetTranslation(way);
  if (curve.GetType() == GeomAbs_Line) return moved;
  const gp_Vec middle(from, curve.Circle().Location());
  const double part = way.Dot(middle) / middle.SquareMagnitude();  // of the way to the axis
  if (std::abs(part) < Precision::Angular()) return moved;
  if (part < 0 && !isFree) return {};
  moved.SetScale(from.Translated(way / part), 1 - part);
  return moved;
}

// Where nothing opens its sides, it may not break through into a hollow behind them.
std::optional<Wedge> DressedEdge::Checked(const Wedge& wedge) const {
  const auto mayLeave = [](const DressedEdge& one) { return one.IsOpen() || !one.HasRoomAside(); };
  if (mayLeave(*this) || std::ranges::any_of(wedge.rest, [&](auto& one) {
        const DressedEdge part(one, all, size, isRound);
        return !part.LiesBetweenStraightSides() || mayLeave(part);
      }))
    return wedge;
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
Shapes DressedEdge::Taken() const {
  Shapes taken;
  for (int side : {0, 1})
    if (std::ranges::all_of(Samples, [&](double part) { return IsAtBorder(side, part); }))
      taken.push_back(sides[std::size_t(side)].face);
  return taken;
}

// Whether the cut just reaches another border of the face there.
bool DressedEdge::IsAtBorder(int side, double part) const {
  const TopoDS_Face& within = sides[std::size_t(side)].within;
  return !within.IsNull() &&
         BRepClass_FaceClassifier(within, At(part, side), Precision::Confusion()).State() == TopAbs_ON;
}

// It may just reach the other border of the face.
bool DressedEdge::Meets(int side, double part) const {
  const TopoDS_Face& within = sides[std::size_t(side)].within;
  const gp_Pnt end = At(part, side).Translated(-10 * Precision::Confusion() * gp_Vec(inwards[std::size_t(side)]));
  return within.IsNull() || BRepClass_FaceClassifier(within, end, Precision::Confusion()).State() == TopAbs_IN;
}

// The flat face beside it.
const Side* DressedEdge::Front() const {
  const auto front = std::ranges::find_if(sides, [](auto& side) { return IsFlat(side.face); });
  return front == sides.end() ? nullptr : &*front;
}

// The section of a rounding, at a part of the way along the edge.
TopoDS_Edge DressedEdge::MakeArc(const gp_Pnt& first, const gp_Pnt& last, double start, bool touches) const {
  const gp_Vec middle = gp_Vec(inwards[0]) + gp_Vec(inwards[1]);
  const double half = inwards[0].Angle(inwards[1]) / 2;
  const gp_Pnt top = Moved(from.Translated((size / std::sin(half) - size) * middle.Normalized()), start);
  // There the kernel takes a part of the way for one point, when it sees that the cut is a ring. Else it looks closer.
  if (touches) return BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(first, top, last).Value());
  if (curve.GetType() == GeomAbs_Line) return ArcToSweep(first, top, last, curve.Line().Position());
  const gp_Ax1 axis = curve.Circle().Axis();
  if (runsAsKernel && Front()) {  // as that of the flat side
    const gp_Pln plane = BRepAdaptor_Surface(Front()->face).Plane();
    const gp_Vec turn = gp_Vec(first, top) ^ gp_Vec(top, last), away(axis.Location(), Moved(from, start));
    if ((turn ^ away) * (gp_Vec(plane.XAxis().Direction()) ^ gp_Vec(plane.YAxis().Direction())) < 0)
      return ArcToSweep(last, top, first, axis);
  }
  return ArcToSweep(first, top, last, axis);
}

// It may begin before the edge and end behind it. It may just touch the plane of a wall that ends it, or fade out.
Wedge DressedEdge::Make(double before, double behind, bool touches) const {
  const bool isBack = runsAsKernel && curve.GetType() == GeomAbs_Line;  // the axis runs against the sweep
  if (isBack) std::swap(before, behind);
  const double start = isBack ? 1 + before / Length() : -before / Length(),
               part = (isBack ? -1 : 1) * (1 + (before + behind) / Length());
  const int inner = ReachOf(1) > ReachOf(0);
  const gp_Pnt corner = Moved(from, start), first = At(start, inner), last = At(start, !inner);
  gp_Pnt begin = first;  // of the cut
  if (const double reach = ReachOf(inner); reach > 1) {
    const double part = (reach - 1) / (reach - ReachOf(!inner));
    begin = Moved(from.Translated((1 - part) * WayOn(inner) + part * WayOn(!inner)), start);
  }
  TopoDS_Edge cut = BRepBuilderAPI_MakeEdge(begin, last);
  if (isRound) cut = MakeArc(first, last, start, touches);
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
  if (curve.GetType() == GeomAbs_Line)
    return along(BRepPrimAPI_MakePrism(profile, gp_Vec(from, Moved(from, part)), true));
  if (IsClosed()) return along(BRepPrimAPI_MakeRevol(profile, curve.Circle().Axis()));
  // Its far end gets a surface of its own in the body: where it had one here, the kernel met other cutters less
  // exactly.
  return along(
      BRepPrimAPI_MakeRevol(profile, curve.Circle().Axis(), part * (curve.LastParameter() - curve.FirstParameter())));
}
}  // namespace qor::kernel
