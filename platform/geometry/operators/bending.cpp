#include "geometry/operators/bending.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomLib.hxx>
#include <Geom_Line.hxx>
#include <ShapeAnalysis_Surface.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/following.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
// The most that an edge may lie off the border of its face: both follow the map closely, each on its own.
static constexpr double BorderGap = 10 * FollowingGap;

gp_Pnt Bending::ImageOf(const gp_Pnt& point) const { return Kernel(map.Eval(Math(point))); }

void Bending::SetImage(const Handle(Geom_Surface) & surface, const Handle(Geom_Surface) & image) {
  carriers[surface].image = image;
}

void Bending::SetParameters(const Handle(Geom_Surface) & surface, const QORMathTransformation2D& parameters) {
  carriers[surface].parameters = parameters;
}

void Bending::SetImage(const TopoDS_Face& face, const TopoDS_Edge& edge, const Border& border) {
  borders[{face.TShape().get(), edge.TShape().get()}] = border;
}

TopoDS_Shape Bending::ImageOf(const TopoDS_Shape& shape) const {
  const TopoDS_Shape* image = images.Seek(shape);
  return image ? image->Composed(shape.Orientation()) : TopoDS_Shape();
}

void Bending::Run(const TopoDS_Shape& all, const QORGeoFactory_var& container) {
  factory = container;
  for (auto& face : PartsOf(all, TopAbs_FACE)) Cover(TopoDS::Face(face));
  TopoDS_Shape image = Make(all);
  BRepLib::SameParameter(image, BorderGap);
  BRepLib::UpdateTolerances(image);
}

void Bending::Cover(const TopoDS_Face& face) {
  double u1, u2, v1, v2;
  BRepTools::UVBounds(face, u1, u2, v1, v2);
  auto& covered = carriers[BRep_Tool::Surface(face)].covered;
  if (!covered.IsEmpty()) {
    u1 = std::min(u1, covered.low.u);
    v1 = std::min(v1, covered.low.v);
    u2 = std::max(u2, covered.high.u);
    v2 = std::max(v2, covered.high.v);
  }
  covered = {{u1, v1}, {u2, v2}};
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

TopoDS_Shape Bending::BuildFace(const TopoDS_Face& face) {
  Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  Carrier& carrier = carriers[surface];
  if (carrier.image.IsNull()) {
    auto at = [&](double u, double v) { return ImageOf(surface->Value(u, v)); };
    carrier.image = FollowSurface(at, carrier.covered);
    MakeBentSurface(factory, carrier.image, surface, map);
  }
  BRep_Builder builder;
  TopoDS_Face image;
  builder.MakeFace(image, carrier.image, BRep_Tool::Tolerance(face));
  bool turned = TurnsOver(face, carrier);
  for (TopoDS_Iterator wire(face); wire.More(); wire.Next()) {
    TopoDS_Shape border = Make(wire.Value());
    builder.Add(image, turned ? border.Reversed() : border);
  }
  for (auto& edge : PartsOf(face, TopAbs_EDGE)) BuildBorder(TopoDS::Edge(edge), face, image, carrier);
  return turned ? image.Reversed() : image;
}

// Whether the normal of the image points to the other side of the material than that of the face.
bool Bending::TurnsOver(const TopoDS_Face& face, const Carrier& carrier) const {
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
    gp_Pnt2d imagePlace = ShapeAnalysis_Surface(carrier.image).ValueOfUV(image, Precision::Confusion());
    GeomLib::NormEstim(carrier.image, imagePlace, Precision::Confusion(), imageNormal);
    gp_Vec side(image, ImageOf(point.Translated(gp_Vec(normal) * Resolution)));
    return side.Dot(imageNormal) < 0;
  }
  return false;
}

void Bending::BuildBorder(const TopoDS_Edge& edge, const TopoDS_Face& face, const TopoDS_Face& image,
                          const Carrier& carrier) {
  BRep_Builder builder;
  if (GeomAdaptor_Surface(carrier.image).GetType() == GeomAbs_Plane) return;  // the kernel finds it when it needs it
  TopoDS_Edge forward = TopoDS::Edge(edge.Oriented(TopAbs_FORWARD));
  TopoDS_Edge imageEdge = TopoDS::Edge(images(edge).Oriented(TopAbs_FORWARD));
  Handle(Geom2d_Curve) border = BorderOn(forward, face, carrier);
  if (BRep_Tool::IsClosed(edge, face))
    builder.UpdateEdge(imageEdge, border, BorderOn(TopoDS::Edge(edge.Oriented(TopAbs_REVERSED)), face, carrier), image,
                       BRep_Tool::Tolerance(edge));
  else
    builder.UpdateEdge(imageEdge, border, image, BRep_Tool::Tolerance(edge));
  const QORCrvLimits& range = ranges.at(edge.TShape().get()).after;
  builder.Range(imageEdge, image, range.low, range.high);
}

Handle(Geom2d_Curve) Bending::BorderOn(const TopoDS_Edge& edge, const TopoDS_Face& face, const Carrier& carrier) const {
  const auto& [before, after] = ranges.at(edge.TShape().get());
  auto given = borders.find({face.TShape().get(), edge.TShape().get()});
  double first, last;
  Handle(Geom2d_Curve) source = BRep_Tool::CurveOnSurface(edge, face, first, last);
  const QORMathTransformation1D back(after.low, before.low, after.high, before.high);
  auto at = [&](double t) {
    t = back.Apply(t);
    if (given != borders.end()) return given->second.image->Value(given->second.along.Apply(t));
    gp_Pnt2d place = source->Value(t);
    if (!carrier.parameters) return place;
    QORMathPoint2D mapped = *carrier.parameters * QORMathPoint2D(place.X(), place.Y());
    return gp_Pnt2d(mapped.GetX(), mapped.GetY());
  };

  Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(images(edge)), first, last);
  auto isNear = [&](int i) {
    constexpr int Samples = 22;
    double t = after.low + (after.high - after.low) * i / Samples;
    gp_Pnt2d place = at(t);
    return i > Samples || carrier.image->Value(place.X(), place.Y()).Distance(curve->Value(t)) < BorderGap;
  };
  bool fits = !source.IsNull() || given != borders.end();
  if (!curve.IsNull())
    for (int i = 0; fits && i <= 22; ++i) fits = isNear(i);
  if (fits) {
    bool isSame = given == borders.end() && !carrier.parameters && before.low == after.low && before.high == after.high;
    return isSame ? source : Handle(Geom2d_Curve)(FollowCurve2d(at, after));
  }
  ShapeConstruct_ProjectCurveOnSurface projection;
  projection.Init(carrier.image, BorderGap);
  Handle(Geom2d_Curve) projected;
  if (curve.IsNull() || !projection.Perform(curve, after.low, after.high, projected) || projected.IsNull())
    RaiseOperator("An edge has no image on its face");
  return projected;
}
}  // namespace qor::kernel
