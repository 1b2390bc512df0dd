#include "geometry/operators/bending.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomLib.hxx>
#include <Geom_Line.hxx>
#include <ShapeAnalysis_Surface.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/following.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
static constexpr double GivenGap = 10 * BorderGap;  // between an edge and the image that was given for its surface

gp_Pnt Bending::ImageOf(const gp_Pnt& point) const { return Kernel(map.Eval(Math(point))); }

void Bending::SetImage(const Handle(Geom_Surface) & surface, const Handle(Geom_Surface) & image) {
  surfaces[surface].image = image;
}

void Bending::SetParameters(const Handle(Geom_Surface) & surface, const QORMathTransformation2D& parameters) {
  surfaces[surface].parameters = parameters;
}

void Bending::SetImage(const TopoDS_Face& face, const TopoDS_Edge& edge, const Border& border) {
  borders[{face.TShape().get(), edge.TShape().get()}] = border;
}

TopoDS_Shape Bending::ImageOf(const TopoDS_Shape& shape) const {
  const TopoDS_Shape* image = images.Seek(shape);
  return image ? image->Composed(shape.Orientation()) : TopoDS_Shape();
}

void Bending::Run(const TopoDS_Shape& all, const QORGeoFactory_var& factory) {
  TopoDS_Shape image = Make(all);
  JoinBorders();
  BRepLib::SameParameter(image, BorderGap);
  BRepLib::UpdateTolerances(image);
  for (auto& [source, bent] : bentSurfaces) MakeBentSurface(factory, bent, source, map);
}

TopoDS_Shape Bending::Make(const TopoDS_Shape& shape) {
  if (!images.IsBound(shape)) images.Bind(shape, Build(shape.Oriented(TopAbs_FORWARD)));
  return ImageOf(shape);
}

TopoDS_Shape Bending::Build(const TopoDS_Shape& shape) {
  BRep_Builder builder;
  if (shape.ShapeType() == TopAbs_FACE) return BuildFace(TopoDS::Face(shape));
  if (shape.ShapeType() == TopAbs_EDGE) return BuildEdge(TopoDS::Edge(shape));
  if (shape.ShapeType() == TopAbs_VERTEX) {
    TopoDS_Vertex vertex;
    const TopoDS_Vertex& source = TopoDS::Vertex(shape);
    builder.MakeVertex(vertex, ImageOf(BRep_Tool::Pnt(source)), BRep_Tool::Tolerance(source));
    return vertex;
  }
  TopoDS_Shape group = shape.EmptyCopied();
  for (TopoDS_Iterator part(shape); part.More(); part.Next()) builder.Add(group, Make(part.Value()));
  group.Closed(shape.Closed());
  return group;
}

static bool IsStraight(const std::function<gp_Pnt(double)>& along, const QORCrvLimits& range) {
  gp_Pnt from = along(range.low), to = along(range.high);
  if (from.Distance(to) < Resolution) return false;
  gp_Lin line(from, gp_Dir(gp_Vec(from, to)));
  constexpr int Samples = 16;
  for (int i = 1; i < Samples; ++i)
    if (line.Distance(along(range.low + (range.high - range.low) * i / Samples)) > BorderGap) return false;
  return true;
}

// Straight edges become lines, whose parameter is the length. All others keep their parameters.
TopoDS_Shape Bending::BuildEdge(const TopoDS_Edge& edge) {
  BRep_Builder builder;
  TopoDS_Edge image;
  double first, last;
  BRep_Tool::Range(edge, first, last);
  QORCrvLimits range(first, last);
  Ranges& along = ranges[edge.TShape().get()];
  along = {range, range};
  Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, first, last);
  if (curve.IsNull()) {
    builder.MakeEdge(image);
    builder.Degenerated(image, BRep_Tool::Degenerated(edge));
  } else {
    auto at = [&](double t) { return ImageOf(curve->Value(t)); };
    if (IsStraight(at, range)) {
      gp_Vec way(at(range.low), at(range.high));
      builder.MakeEdge(image, new Geom_Line(at(range.low), gp_Dir(way)), BRep_Tool::Tolerance(edge));
      along.after = {0, way.Magnitude()};
    } else {
      builder.MakeEdge(image, FollowCurve(at, range), BRep_Tool::Tolerance(edge));
    }
  }
  for (TopoDS_Iterator end(edge); end.More(); end.Next()) builder.Add(image, Make(end.Value()));
  builder.Range(image, along.after.low, along.after.high);
  builder.SameParameter(image, false);
  return image;
}

// Two faces on one surface may come to lie apart, and a given image suits only one of them.
bool Bending::LiesOn(const TopoDS_Face& face, const Handle(Geom_Surface) & image) {
  ShapeAnalysis_Surface place(image);
  for (auto& edge : PartsOf(face, TopAbs_EDGE)) {
    double first, last;
    Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(Make(edge)), first, last);
    if (curve.IsNull()) continue;
    gp_Pnt middle = curve->Value((first + last) / 2);
    place.ValueOfUV(middle, Precision::Confusion());
    if (place.Gap() > GivenGap) return false;
  }
  return true;
}

// Faces on one surface are bent each on its own: between them the map may have no smooth image.
Bending::Target Bending::TargetOf(const TopoDS_Face& face) {
  Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  auto given = surfaces.find(surface);
  if (given != surfaces.end() && !given->second.image.IsNull() && LiesOn(face, given->second.image)) {
    auto& parameters = given->second.parameters;
    return {given->second.image, parameters ? &*parameters : nullptr, true};
  }
  double u1, u2, v1, v2;
  BRepTools::UVBounds(face, u1, u2, v1, v2);
  auto at = [&](double u, double v) { return ImageOf(surface->Value(u, v)); };
  Handle(Geom_Surface) bent = FollowSurface(at, {{u1, v1}, {u2, v2}});
  bentSurfaces.push_back({surface, bent});
  return {bent, nullptr, false};
}

TopoDS_Shape Bending::BuildFace(const TopoDS_Face& face) {
  const Target target = TargetOf(face);
  BRep_Builder builder;
  TopoDS_Face image;
  builder.MakeFace(image, target.surface, BRep_Tool::Tolerance(face));
  // The normal of the image may point to the other side. Then its parameters run the other way round, unless the map
  // itself mirrors.
  bool isTurned = TurnsOver(face, target), runsBack = isTurned != map.IsMirror();
  for (TopoDS_Iterator wire(face); wire.More(); wire.Next()) {
    TopoDS_Shape border = Make(wire.Value());
    builder.Add(image, runsBack ? border.Reversed() : border);
  }
  FindBorders(face, target, runsBack);
  return isTurned ? image.Reversed() : image;
}

// Whether the normal of the image points to the other side of the material than that of the face.
bool Bending::TurnsOver(const TopoDS_Face& face, const Target& target) const {
  for (auto& edge : PartsOf(face, TopAbs_EDGE)) {
    double first, last;
    if (BRep_Tool::Degenerated(TopoDS::Edge(edge))) continue;
    Handle(Geom2d_Curve) border = BRep_Tool::CurveOnSurface(TopoDS::Edge(edge), face, first, last);
    if (border.IsNull()) continue;
    gp_Pnt2d place = border->Value((first + last) / 2);
    Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
    gp_Dir normal, imageNormal;
    GeomLib::NormEstim(surface, place, Precision::Confusion(), normal);
    gp_Pnt point = surface->Value(place.X(), place.Y()), image = ImageOf(point);
    if (target.isGiven) place = ShapeAnalysis_Surface(target.surface).ValueOfUV(image, Precision::Confusion());
    GeomLib::NormEstim(target.surface, place, Precision::Confusion(), imageNormal);
    gp_Vec side(image, ImageOf(point.Translated(gp_Vec(normal) * Resolution)));
    return side.Dot(imageNormal) < 0;
  }
  return false;
}

}  // namespace qor::kernel
