#include "geometry/rounding/Foot.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <algorithm>

#include "geometry/operators/flat_faces.h"

namespace qor::kernel {
// From before the edge to behind it, without what lies beyond the borders of its sides.
std::optional<Wedge> Foot::Find(const Shapes& others, bool fadesOut) const {
  if (!IsFoot() || LeansAway() || std::max(ReachOf(0), ReachOf(1)) > 1 + Precision::Confusion() || !MeetsSides())
    return {};
  const double before = LengthBeyond(TopExp::FirstVertex(TopoDS::Edge(edge)), others),
               behind = LengthBeyond(TopExp::LastVertex(TopoDS::Edge(edge)), others);
  const Wedge whole = Make(before, behind, fadesOut);
  Shapes own = PartsOf(WithinBorders(whole.solid, others), TopAbs_SOLID);
  std::erase_if(own, [&](auto& part) { return !Reaches(part); });
  if (own.size() != 1) return {};
  Wedge found{edge, own.front(), {}};
  for (auto& face : PartsOf(found.solid, TopAbs_FACE))
    if (SurfaceOf(face) == SurfaceOf(whole.cut))
      found.others.push_back({edge, face});
    else if (LiesAcross(face, -before / Length()) || LiesAcross(face, 1 + behind / Length()))
      found.sides.push_back(face);
  if (found.others.empty()) return {};
  found.cut = found.others.front().face;
  found.others.erase(found.others.begin());
  return found;
}

// Beside a round wall that leans away, something has to be added above that, too, and not only above the plate.
bool Foot::LeansAway() const {
  return curve.GetType() == GeomAbs_Circle && inwards[0] * inwards[1] < -std::sin(SmoothAngle);
}

// Where a circle lies deepest behind a wall that it runs into, as seen from its middle.
static gp_Vec TowardsDeepest(const gp_Circ& circle, const gp_Pnt& place, const TopoDS_Shape& wall,
                             const gp_Dir& outwards) {
  const BRepAdaptor_Surface surface(TopoDS::Face(wall));
  if (surface.GetType() != GeomAbs_Cylinder) return -gp_Vec(outwards);
  const gp_Pnt middle = surface.Cylinder().Location();
  const bool isBoss = gp_Vec(middle, place) * gp_Vec(outwards) > 0;
  return isBoss ? gp_Vec(circle.Location(), middle) : gp_Vec(middle, circle.Location());
}

// How far the cutter runs on there until something ends it: on an arc all round. Where a wall stands in its way, it
// ends below that, as it would come out of it again. Round a sharp corner, two feet meet far away.
double Foot::LengthBeyond(const TopoDS_Shape& corner, const Shapes& others) const {
  if (curve.GetType() == GeomAbs_Line) {
    double length = 3 * width;
    for (auto& other : others)
      if (!other.IsSame(edge) && AreStraight(edge, other) && Has(PartsOf(other, TopAbs_VERTEX), corner))
        length = std::max(length, 1.1 * width / std::tan(Along(edge, corner).Angle(Along(other, corner)) / 2));
    return length;
  }
  const gp_Circ circle = curve.Circle();
  const gp_Pnt place = PointOf(corner);
  const gp_Vec onwards = -gp_Vec(Along(edge, corner)), away = gp_Vec(circle.Location(), place).Normalized();
  for (auto& border : all.edgesAt.FindFromKey(corner)) {
    if (!IsAcross(border)) continue;
    for (auto& wall : all.facesOf.FindFromKey(border)) {
      const gp_Dir outwards = Side(wall, border).NormalAt(MiddleOf(BRepAdaptor_Curve(TopoDS::Edge(border))));
      if (onwards * gp_Vec(outwards) > -std::sin(SmoothAngle)) continue;
      const gp_Vec deepest = TowardsDeepest(circle, place, wall, outwards);
      return std::min(Rest() / 2, circle.Radius() * std::atan2(deepest * onwards, deepest * away));
    }
  }
  return Rest() / 2;
}

// Without what lies beyond the borders of its sides.
TopoDS_Shape Foot::WithinBorders(const TopoDS_Shape& cutter, const Shapes& others) const {
  const bool isLine = curve.GetType() == GeomAbs_Line;
  TopTools_ListOfShape whole, limits;
  whole.Append(cutter);
  for (auto& side : sides)
    if (IsFlat(side.face) && !isLine) {
      const gp_Vec room = 2 * width * gp_Vec(OutwardsOf(side.face));
      const TopoDS_Shape above = BRepPrimAPI_MakePrism(side.face, room, true);
      whole.First() = BRepAlgoAPI_Common(whole.First(), above).Shape();
    } else {
      for (auto& border : PartsOf(side.face, TopAbs_EDGE))
        if (!border.IsSame(edge) && (isLine || IsAcross(border))) limits.Append(LimitAt(border, side.face, others));
    }
  if (limits.IsEmpty()) return whole.First();
  BRepAlgoAPI_Splitter splitter;
  splitter.SetArguments(whole);
  splitter.SetTools(limits);
  splitter.Build();
  return splitter.Shape();
}

// Whether a face of the cutter ends it at a part of the way along the edge. Nothing of that may show in the end.
bool Foot::LiesAcross(const TopoDS_Shape& face, double part) const {
  if (!IsFlat(face)) return false;
  gp_Pnt place;
  gp_Vec along;
  curve.D1(curve.FirstParameter() + part * (curve.LastParameter() - curve.FirstParameter()), place, along);
  const gp_Pln plane = BRepAdaptor_Surface(TopoDS::Face(face)).Plane();
  if (!plane.Axis().Direction().IsParallel(along, Precision::Angular()) || plane.Distance(place) > Resolution)
    return false;
  if (curve.GetType() == GeomAbs_Line) return true;
  const gp_Pnt middle = curve.Circle().Location();  // beyond it, another face may lie in the same plane
  return gp_Vec(middle, place) * gp_Vec(middle, PointOf(PartsOf(face, TopAbs_VERTEX).front())) > 0;
}

// Whether a border of a round wall runs straight up from the edge.
bool Foot::IsAcross(const TopoDS_Shape& border) const {
  const BRepAdaptor_Curve other(TopoDS::Edge(border));
  return other.GetType() == GeomAbs_Line && curve.GetType() == GeomAbs_Circle &&
         other.Line().Direction().IsParallel(curve.Circle().Axis().Direction(), Precision::Angular());
}

// Whether the cut meets each flat face somewhere, or what stands there, and a round one all along.
bool Foot::MeetsSides() const {
  const auto endsWithin = [&](int side, double part) {
    return BRepClass3d_SolidClassifier(all.solid, At(part, side), Precision::Confusion()).State() == TopAbs_IN;
  };
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    const auto meets = [&](double part) { return Meets(side, part); };
    if (!IsFlat(sides[std::size_t(side)].face)) return std::ranges::all_of(Samples, meets);
    return std::ranges::any_of(Samples, meets) ||
           (!EndsAtOther(sides[std::size_t(side)]) &&
            std::ranges::any_of(Samples, [&](double part) { return endsWithin(side, part); }));
  });
}

// Whether it would take all of the face and go on into what was added at the foot across: a surface that leans less
// than half upright. Together they would leave a step or a kink in place of the face between them.
bool Foot::EndsAtOther(const Side& side) const {
  const auto distance = [&](const gp_Pnt& place) {
    return curve.GetType() == GeomAbs_Line ? curve.Line().Distance(place) : curve.Circle().Distance(place);
  };
  const auto isWithin = [&](const TopoDS_Shape& corner) { return distance(PointOf(corner)) < width - Resolution; };
  if (!std::ranges::all_of(PartsOf(side.face, TopAbs_VERTEX), isWithin)) return false;
  return std::ranges::any_of(side.around, [&](auto& border) {
    const BRepAdaptor_Curve across(TopoDS::Edge(border));
    if (distance(across.Value(MiddleOf(across))) < Resolution) return false;
    const Side own(side.face, border);
    const gp_Dir inside = own.InwardsAt(across, MiddleOf(across)), outwards = own.NormalAt(MiddleOf(across));
    return std::ranges::any_of(all.facesOf.FindFromKey(border), [&](auto& other) {
      const gp_Dir next = Side(other, border).NormalAt(MiddleOf(across));
      return !other.IsSame(side.face) && next * inside > -std::sin(SmoothAngle) &&
             next * outwards > std::cos(M_PI / 4) - Precision::Confusion();
    });
  });
}

// How far a wall reaches beyond a place on another one.
static double ReachBeyond(const gp_Pnt& place, const gp_Dir& outwards, const TopoDS_Face& wall) {
  const BRepAdaptor_Surface surface(wall);
  if (surface.GetType() != GeomAbs_Cylinder) return HUGE_VAL;
  return gp_Vec(place, surface.Cylinder().Location()) * gp_Vec(outwards) + surface.Cylinder().Radius();
}

// How a straight border would go on past the end of the edge where it begins, or past its other end when it is shorter
// than the cutter is wide, which would pass beside it.
Shapes Foot::ExtensionsOf(const TopoDS_Shape& border, bool isPastEdge) const {
  const Shapes ends = PartsOf(border, TopAbs_VERTEX), own = PartsOf(edge, TopAbs_VERTEX);
  if (!AreStraight(edge, border) || std::ranges::none_of(ends, [&](auto& end) { return Has(own, end); })) return {};
  Shapes extensions;
  for (auto& end : ends) {
    const gp_Pnt place = PointOf(end);
    if (Has(own, end) ? isPastEdge : curve.Line().Distance(place) < width - Resolution)
      extensions.push_back(BRepBuilderAPI_MakeEdge(place, place.Translated(-2 * width * gp_Vec(Along(border, end)))));
  }
  return extensions;
}

// The wall goes on as far as the border on which it stands.
TopoDS_Shape Foot::Extended(const TopoDS_Shape& wall, const TopoDS_Shape& border, const gp_Dir& upwards) const {
  Shapes parts{wall};
  for (auto& line : ExtensionsOf(border, false))
    parts.push_back(BRepPrimAPI_MakePrism(line, 2 * width * gp_Vec(upwards)));
  return Together(parts);
}

// Two directions from the border of a face, given its normal and that of the next one. Both rise by 1 above the face.
static gp_Vec AlongNext(const gp_Dir& outwards, const gp_Dir& next) {
  const double turn = outwards * next;
  return (gp_Vec(outwards) - turn * gp_Vec(next)) / (1 - turn * turn);
}

static gp_Vec Between(const gp_Dir& outwards, const gp_Dir& next) {
  return (gp_Vec(outwards) + gp_Vec(next)) / (1 + outwards * next);
}

// What ends the cutter at a border of the face on which it lies. Seen along the border:
//
//   a wall stands there      the next face goes on      a foot goes on round the corner,
//                                                       and each of both takes its half
//
//           | limit                \ limit                     / limit
//           |                       \                         /
//   ________|                ________\                ________/
//     face                     face   \                 face |
//                                      \ other               | other
//
// Beside a next face that is round, the limit stands upright.
TopoDS_Shape Foot::LimitAt(const TopoDS_Shape& border, const TopoDS_Face& face, const Shapes& others) const {
  const BRepAdaptor_Curve along(TopoDS::Edge(border));
  const double middle = MiddleOf(along);
  const gp_Dir inside = Side(face, border).InwardsAt(along, middle), outwards = Side(face, border).NormalAt(middle);
  gp_Vec upwards = outwards;
  for (auto& other : all.facesOf.FindFromKey(border)) {
    if (other.IsSame(face)) continue;
    const gp_Dir next = Side(other, border).NormalAt(middle);
    if (next * inside > std::sin(SmoothAngle)) {
      const bool isHigh = ReachBeyond(along.Value(middle), outwards, TopoDS::Face(other)) > width;
      if (!isHigh && GoesRound(border, other, others)) break;  // it came out behind a small boss, whose foot goes on
      return Extended(other, border, Side(other, border).InwardsAt(along, middle));
    }
    if (next.IsParallel(outwards, SmoothAngle)) continue;  // where a round wall just touches this one, they never meet
    if (GoesRound(border, other, others))
      upwards = Between(outwards, next);
    else if (IsFlat(other))
      upwards = AlongNext(outwards, next);
  }
  Shapes lines = ExtensionsOf(border, true);
  lines.push_back(border);
  return BRepPrimAPI_MakePrism(Together(lines), 2 * width * upwards).Shape();
}

// Whether one of the others is the foot of that face, and begins where this one ends.
bool Foot::GoesRound(const TopoDS_Shape& border, const TopoDS_Shape& face, const Shapes& others) const {
  return std::ranges::any_of(others, [&](auto& other) { return GoesRoundTo(other, border, face); });
}

// Whether the other edge begins at the same end of that border, as the foot of that face.
bool Foot::GoesRoundTo(const TopoDS_Shape& other, const TopoDS_Shape& border, const TopoDS_Shape& face) const {
  if (other.IsSame(edge) || !Has(PartsOf(face, TopAbs_EDGE), other) ||
      std::ranges::none_of(PartsOf(border, TopAbs_VERTEX), [&](auto& corner) {
        return Has(PartsOf(edge, TopAbs_VERTEX), corner) && Has(PartsOf(other, TopAbs_VERTEX), corner);
      }))
    return false;
  return DressedEdge(other, all, size, isRound).IsFoot();
}

// Whether one of the others leaves an end of it in the same direction: what is taken along that goes on over the foot.
bool Foot::FadesOutAt(const Shapes& others) const {
  return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(others, [&](auto& other) {
      return !other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner) &&
             Along(edge, corner).Angle(Along(other, corner)) < SmoothAngle;
    });
  });
}
}  // namespace qor::kernel
