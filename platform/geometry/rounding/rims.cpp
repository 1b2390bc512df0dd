#include "geometry/rounding/rims.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepPrimAPI_MakeHalfSpace.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <ElCLib.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/rounding/arcs.h"

namespace qor::kernel {
namespace {
class Rim {
 public:
  Rim(const TopoDS_Shape& edge, double size, bool isRound) : edge(TopoDS::Edge(edge)), size(size), isRound(isRound) {}

  std::optional<Wedge> Find(const Shapes& sides, const FacesAtEnds& faces) {
    if (!LiesOnRing(sides) || !EndsAtPlates(faces) || !IsFlush() || !HasRoom()) return {};
    return Make();
  }

 private:
  struct End {
    double angle;
    gp_Pln plate;  // its normal leads out of it
  };

  bool LiesOnRing(const Shapes& sides);
  bool EndsAtPlates(const FacesAtEnds& faces);
  bool IsFlush() const;
  bool HasRoom() const;
  std::optional<Wedge> Make() const;
  TopoDS_Face Outline(TopoDS_Edge& cut) const;
  TopoDS_Shape Beyond(const End& end) const;

  // From the rim towards its middle, and away from the front.
  gp_Pnt At(double angle, double inwards, double backwards) const {
    const gp_Pnt place = ElCLib::Value(angle, circle);
    return place.Translated(inwards * gp_Vec(gp_Dir(gp_Vec(place, circle.Location()))) - backwards * gp_Vec(outwards));
  }

  double Opposite() const { return (ends[0].angle + ends[1].angle) / 2 + M_PI; }

  static bool IsWithin(const TopoDS_Face& face, const gp_Pnt& place) {
    return BRepClass_FaceClassifier(face, place, Precision::Confusion()).State() == TopAbs_IN;
  }

  const TopoDS_Edge edge;
  const double size;
  const bool isRound;
  TopoDS_Face front, wall;
  gp_Circ circle;
  gp_Dir outwards;  // from the front
  std::array<End, 2> ends;
};

bool Rim::LiesOnRing(const Shapes& sides) {
  const BRepAdaptor_Curve curve(edge);
  if (curve.GetType() != GeomAbs_Circle) return false;
  circle = curve.Circle();
  ends[0].angle = curve.FirstParameter();
  ends[1].angle = curve.LastParameter();
  for (auto& side : sides) {
    const GeomAbs_SurfaceType type = BRepAdaptor_Surface(TopoDS::Face(side)).GetType();
    if (type == GeomAbs_Plane) front = TopoDS::Face(side);
    if (type == GeomAbs_Cylinder) wall = TopoDS::Face(side);
  }
  if (front.IsNull() || wall.IsNull() || size >= circle.Radius()) return false;
  outwards = OutwardsOf(front);
  return outwards.IsParallel(circle.Axis().Direction(), Precision::Angular());
}

bool Rim::EndsAtPlates(const FacesAtEnds& faces) {
  bool overhangs = false;
  for (std::size_t i : {0, 1}) {
    if (faces[i].size() != 1) return false;
    const TopoDS_Face face = TopoDS::Face(faces[i].front());
    const BRepAdaptor_Surface surface(face);
    if (surface.GetType() != GeomAbs_Plane) return false;
    const gp_Dir normal = OutwardsOf(face);
    if (!normal.IsNormal(outwards, Precision::Angular())) return false;
    ends[i].plate = gp_Pln(surface.Plane().Location(), normal);
    overhangs = overhangs || gp_Vec(surface.Plane().Location(), circle.Location()).Dot(normal) > Resolution;
  }
  return overhangs;
}

// Whether the front goes on behind the face of the plate, at both ends.
bool Rim::IsFlush() const {
  return std::ranges::all_of(ends, [&](auto& end) {
    return IsWithin(front, At(end.angle, 0, 0).Translated(-10 * Resolution * gp_Vec(end.plate.Axis().Direction())));
  });
}

// Whether the cut meets both sides all along.
bool Rim::HasRoom() const {
  return std::ranges::all_of(std::array{0.01, 0.25, 0.5, 0.75, 0.99}, [&](double part) {
    const double angle = std::lerp(ends[0].angle, ends[1].angle, part);
    return IsWithin(front, At(angle, size, 0)) && IsWithin(wall, At(angle, 0, size));
  });
}

// A ring all round, without what lies in the plates. It begins there, so that its seam goes with that.
std::optional<Wedge> Rim::Make() const {
  TopoDS_Edge cut;
  BRepPrimAPI_MakeRevol ring(Outline(cut), circle.Axis());
  TopTools_ListOfShape whole, plates;
  whole.Append(ring.Shape());
  for (auto& end : ends) plates.Append(Beyond(end));
  BRepAlgoAPI_Cut rest;
  rest.SetArguments(whole);
  rest.SetTools(plates);
  rest.Build();
  const auto solids = PartsOf(rest.Shape(), TopAbs_SOLID);
  const TopTools_ListOfShape& shown = rest.Modified(ring.Generated(cut).First());
  if (solids.size() != 1 || shown.Extent() != 1) return {};
  return Wedge{edge, solids.front(), shown.First()};
}

TopoDS_Face Rim::Outline(TopoDS_Edge& cut) const {
  const double angle = Opposite(), top = size * (1 - std::sqrt(0.5));
  const gp_Pnt corner = At(angle, 0, 0), inside = At(angle, size, 0), behind = At(angle, 0, size);
  cut = BRepBuilderAPI_MakeEdge(inside, behind);
  if (isRound) cut = ArcToSweep(inside, At(angle, top, top), behind, circle.Axis());
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(corner, inside), cut);
  cut = outline.Edge();  // as it shares its corners
  outline.Add(BRepBuilderAPI_MakeEdge(behind, corner));
  return BRepBuilderAPI_MakeFace(outline.Wire(), true);
}

// What lies in the plate, from this end half way to the other.
TopoDS_Shape Rim::Beyond(const End& end) const {
  const double angle = Opposite(), inside = (size + circle.Radius()) / 2, behind = 2 * size;
  BRepBuilderAPI_MakePolygon outline(At(angle, inside, behind), At(angle, -size, behind), At(angle, -size, -size),
                                     At(angle, inside, -size), true);
  const double length = ends[1].angle - ends[0].angle, gap = 2 * M_PI - length, way = gap / 2 + length / 4;
  BRepPrimAPI_MakeRevol sector(BRepBuilderAPI_MakeFace(outline.Wire(), true), circle.Axis(),
                               &end == &ends[0] ? way : -way, true);
  const gp_Pnt within = end.plate.Location().Translated(-gp_Vec(end.plate.Axis().Direction()));
  return BRepAlgoAPI_Common(sector.Shape(), BRepPrimAPI_MakeHalfSpace(BRepBuilderAPI_MakeFace(end.plate), within))
      .Shape();
}
}  // namespace

std::optional<Wedge> FindRimWedge(const TopoDS_Shape& rim, const Shapes& sides, const FacesAtEnds& faces, double size,
                                  bool isRound) {
  return Rim(rim, size, isRound).Find(sides, faces);
}
}  // namespace qor::kernel
