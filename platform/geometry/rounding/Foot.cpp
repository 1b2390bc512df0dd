#include "geometry/rounding/Foot.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <algorithm>

#include "geometry/operators/flat_faces.h"

namespace qor::kernel {
// From before the edge to behind it, without what lies beyond the borders of its sides.
std::optional<Wedge> Foot::Find(const Shapes& others, bool fadesOut) const {
  if (!IsFoot() || std::max(ReachOf(0), ReachOf(1)) > 1 + Precision::Confusion() || !MeetsSides()) return {};
  const bool isLine = curve.GetType() == GeomAbs_Line;
  const double beyond = isLine ? 3 * width : M_PI * curve.Circle().Radius() - Length() / 2;  // then all round
  const Wedge foot = Make(beyond, beyond, fadesOut);
  TopTools_ListOfShape whole, limits;
  whole.Append(foot.solid);
  for (auto& side : sides)
    if (IsFlat(side.face) && !isLine) {
      const gp_Vec room = 2 * width * gp_Vec(OutwardsOf(side.face));
      const TopoDS_Shape above = BRepPrimAPI_MakePrism(side.face, room, true);
      whole.First() = BRepAlgoAPI_Common(whole.First(), above).Shape();
    } else {
      for (auto& border : PartsOf(side.face, TopAbs_EDGE))
        if (!border.IsSame(edge) && (isLine || IsAcross(border))) limits.Append(LimitAt(border, side.face, others));
    }
  TopoDS_Shape parts = whole.First();
  if (!limits.IsEmpty()) {
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(whole);
    splitter.SetTools(limits);
    splitter.Build();
    parts = splitter.Shape();
  }
  Shapes own = PartsOf(parts, TopAbs_SOLID);
  std::erase_if(own, [&](auto& part) { return !Reaches(part); });
  if (own.size() != 1) return {};
  Shapes shown = PartsOf(own.front(), TopAbs_FACE);
  std::erase_if(shown, [&](auto& face) { return SurfaceOf(face) != SurfaceOf(foot.cut); });
  if (shown.empty()) return {};
  Wedge found{edge, own.front(), shown.front()};
  for (std::size_t i = 1; i < shown.size(); ++i) found.others.push_back({edge, shown[i]});
  return found;
}

// Whether a border of a round wall runs straight up from the edge.
bool Foot::IsAcross(const TopoDS_Shape& border) const {
  const BRepAdaptor_Curve other(TopoDS::Edge(border));
  return other.GetType() == GeomAbs_Line && curve.GetType() == GeomAbs_Circle &&
         other.Line().Direction().IsParallel(curve.Circle().Axis().Direction(), Precision::Angular());
}

// Whether the cut meets each flat face somewhere, or what stands on it, and a round one all along.
bool Foot::MeetsSides() const {
  const auto endsWithin = [&](int side, double part) {
    return BRepClass3d_SolidClassifier(all.solid, At(part, side), Precision::Confusion()).State() == TopAbs_IN;
  };
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    const auto meets = [&](double part) { return Meets(side, part); };
    if (!IsFlat(sides[std::size_t(side)].face)) return std::ranges::all_of(Samples, meets);
    return std::ranges::any_of(Samples, meets) ||
           std::ranges::any_of(Samples, [&](double part) { return endsWithin(side, part); });
  });
}

// How far a wall reaches beyond a place on another one.
static double ReachBeyond(const gp_Pnt& place, const gp_Dir& outwards, const TopoDS_Face& wall) {
  const BRepAdaptor_Surface surface(wall);
  if (surface.GetType() != GeomAbs_Cylinder) return HUGE_VAL;
  return gp_Vec(place, surface.Cylinder().Location()) * gp_Vec(outwards) + surface.Cylinder().Radius();
}

// The face that stands upon this one there, or else how the next one would go on. Round an outer corner, where a foot
// goes on, each of both takes its half.
TopoDS_Shape Foot::LimitAt(const TopoDS_Shape& border, const TopoDS_Face& face, const Shapes& others) const {
  const BRepAdaptor_Curve along(TopoDS::Edge(border));
  const double middle = (along.FirstParameter() + along.LastParameter()) / 2;
  const gp_Dir inside = Side(face, border).InwardsAt(along, middle), outwards = Side(face, border).NormalAt(middle);
  gp_Vec way = outwards;
  for (auto& other : all.facesOf.FindFromKey(border)) {
    if (other.IsSame(face)) continue;
    const gp_Dir next = Side(other, border).NormalAt(middle);
    const auto goesOn = [&] {
      return std::ranges::any_of(others, [&](auto& one) { return GoesRoundTo(one, border, other); });
    };
    if (next * inside > std::sin(SmoothAngle)) {
      if (ReachBeyond(along.Value(middle), outwards, TopoDS::Face(other)) > width || !goesOn()) return other;
      break;  // else this came out behind a small boss, whose own foot takes the rest
    }
    const double turn = outwards * next;
    if (IsFlat(other) && !next.IsParallel(outwards, SmoothAngle))
      way = (gp_Vec(outwards) - turn * gp_Vec(next)) / (1 - turn * turn);
    const bool isSharp = turn < -0.5;  // there both would meet far away
    if (!isSharp && goesOn()) way = (gp_Vec(outwards) + gp_Vec(next)) / (1 + turn);
  }
  return BRepPrimAPI_MakePrism(border, 2 * width * way).Shape();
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
