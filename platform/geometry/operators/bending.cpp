#include "geometry/operators/bending.h"

#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomLib.hxx>
#include <Geom_Line.hxx>
#include <ShapeAnalysis_Surface.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColgp_Array1OfPnt2d.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/following.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
// The most that an edge may lie off the border of its face: both follow the map closely, each on its own.
static constexpr double BorderGap = 10 * FollowingGap;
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

void Bending::Run(const TopoDS_Shape& all, const QORGeoFactory_var& container) {
  factory = container;
  TopoDS_Shape image = Make(all);
  JoinBorders();
  BRepLib::SameParameter(image, BorderGap);
  BRepLib::UpdateTolerances(image);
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
  MakeBentSurface(factory, bent, surface, map);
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
  for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next()) {
    Handle(Geom2d_Curve) border = BorderOn(TopoDS::Edge(edge.Current()), face, target);
    if (border.IsNull()) continue;
    auto* source = edge.Current().TShape().get();
    auto [place, isNew] = places.try_emplace({source, target.surface.get()}, joined.size());
    if (isNew) joined.emplace_back();
    Sides& sides = joined[place->second];
    sides.edge = TopoDS::Edge(images(edge.Current()).Oriented(TopAbs_FORWARD));
    sides.surface = target.surface;
    sides.range = ranges.at(source).after;
    sides.borders[(edge.Current().Orientation() == TopAbs_REVERSED) != runsBack] = border;
  }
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
    gp_Pnt2d imagePlace = ShapeAnalysis_Surface(target.surface).ValueOfUV(image, Precision::Confusion());
    GeomLib::NormEstim(target.surface, imagePlace, Precision::Confusion(), imageNormal);
    gp_Vec side(image, ImageOf(point.Translated(gp_Vec(normal) * Resolution)));
    return side.Dot(imageNormal) < 0;
  }
  return false;
}

// An edge on the seam of a surface has two borders there, one for each way that it is run. They may come from one face
// that closes or from two that meet there.
void Bending::JoinBorders() {
  BRep_Builder builder;
  for (auto& sides : joined) {
    const TopoDS_Edge& edge = sides.edge;
    const auto& [forward, reversed] = sides.borders;
    const auto& range = sides.range;
    double tolerance = BRep_Tool::Tolerance(edge), middle = (range.low + range.high) / 2;
    bool isSeam = !forward.IsNull() && !reversed.IsNull() &&
                  forward->Value(middle).Distance(reversed->Value(middle)) > Resolution;
    if (isSeam)
      builder.UpdateEdge(edge, forward, reversed, sides.surface, {}, tolerance);
    else
      builder.UpdateEdge(edge, forward.IsNull() ? reversed : forward, sides.surface, {}, tolerance);
    builder.Range(edge, range.low, range.high);
  }
}

// Whether the edge runs along its border on the surface.
static bool Follows(const std::function<gp_Pnt2d(double)>& border, const Geom_Surface& surface, const Geom_Curve& edge,
                    const QORCrvLimits& range, double gap) {
  constexpr int Samples = 22;
  for (int i = 0; i <= Samples; ++i) {
    double t = range.low + (range.high - range.low) * i / Samples;
    gp_Pnt2d place = border(t);
    if (surface.Value(place.X(), place.Y()).Distance(edge.Value(t)) > gap) return false;
  }
  return true;
}

// A curve seen through affine maps of its parameter and of the plane. Splines of the kernel may have bends that no
// other spline follows closely, but their poles and knots can be moved.
struct SeenCurve {
  Handle(Geom2d_Curve) curve;
  QORMathTransformation1D toCurve;
  const QORMathTransformation2D* map = nullptr;

  gp_Pnt2d Map(const gp_Pnt2d& point) const {
    if (!map) return point;
    QORMathPoint2D image = *map * QORMathPoint2D(point.X(), point.Y());
    return {image.GetX(), image.GetY()};
  }

  gp_Pnt2d operator()(double t) const { return Map(curve->Value(toCurve.Apply(t))); }

  bool IsUnchanged() const { return !map && toCurve.GetMatrix1D() == 1 && toCurve.GetVector1D() == 0; }

  Handle(Geom2d_Curve) On(const QORCrvLimits& range) const {
    if (IsUnchanged()) return curve;
    if (Geom2dAdaptor_Curve(curve).GetType() == GeomAbs_Line) {
      TColgp_Array1OfPnt2d ends(1, 2);
      TColStd_Array1OfReal knots(1, 2);
      TColStd_Array1OfInteger multiplicities(1, 2);
      knots(1) = range.low;
      knots(2) = range.high;
      multiplicities.Init(2);
      for (int i : {1, 2}) ends(i) = (*this)(knots(i));
      return new Geom2d_BSplineCurve(ends, knots, multiplicities, 1);
    }
    Handle(Geom2d_TrimmedCurve) piece = Handle(Geom2d_TrimmedCurve)::DownCast(curve);
    auto spline = Handle(Geom2d_BSplineCurve)::DownCast((piece.IsNull() ? curve : piece->BasisCurve())->Copy());
    if (spline.IsNull() || toCurve.GetMatrix1D() < 0) return FollowCurve2d(*this, range);
    for (int i = 1; i <= spline->NbPoles(); ++i) spline->SetPole(i, Map(spline->Pole(i)));
    TColStd_Array1OfReal knots(1, spline->NbKnots());
    for (int i = 1; i <= spline->NbKnots(); ++i)
      knots(i) = (spline->Knot(i) - toCurve.GetVector1D()) / toCurve.GetMatrix1D();
    spline->SetKnots(knots);
    return spline;
  }
};

// A surface that closes has two places for a border on its seam: the one nearer to where it was expected.
static void MoveToSide(const Handle(Geom2d_Curve) & border, const gp_Pnt2d& expected, const Geom_Surface& surface,
                       double middle) {
  double u1, u2, v1, v2;
  surface.Bounds(u1, u2, v1, v2);
  gp_Vec2d way(border->Value(middle), expected);
  border->Translate({surface.IsUClosed() ? (u2 - u1) * std::round(way.X() / (u2 - u1)) : 0,
                     surface.IsVClosed() ? (v2 - v1) * std::round(way.Y() / (v2 - v1)) : 0});
}

Handle(Geom2d_Curve) Bending::BorderOn(const TopoDS_Edge& edge, const TopoDS_Face& face, const Target& target) const {
  const auto& [before, after] = ranges.at(edge.TShape().get());
  auto given = target.isGiven ? borders.find({face.TShape().get(), edge.TShape().get()}) : borders.end();
  bool isPlane = GeomAdaptor_Surface(target.surface).GetType() == GeomAbs_Plane;
  if (isPlane && given == borders.end()) return {};  // the kernel finds it when it needs it

  double first, last;
  SeenCurve border{BRep_Tool::CurveOnSurface(edge, face, first, last), {}, target.parameters};
  if (before.low != after.low || before.high != after.high)
    border.toCurve = QORMathTransformation1D(after.low, before.low, after.high, before.high);
  if (given != borders.end()) border = {given->second.image, given->second.along * border.toCurve};
  Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(images(edge)), first, last);
  const double gap = BorderGap + 10 * BRep_Tool::Tolerance(edge);  // what lies off in the source does so in the image
  if (!border.curve.IsNull() && (curve.IsNull() || Follows(border, *target.surface, *curve, after, gap)))
    return border.On(after);
  if (isPlane) return {};
  ShapeConstruct_ProjectCurveOnSurface projection;
  projection.Init(target.surface, BorderGap);
  Handle(Geom2d_Curve) projected;
  if (curve.IsNull() || !projection.Perform(curve, after.low, after.high, projected) || projected.IsNull())
    RaiseOperator("An edge has no image on its face");
  double middle = (after.low + after.high) / 2;
  if (!border.curve.IsNull()) MoveToSide(projected, border(middle), *target.surface, middle);
  return projected;
}
}  // namespace qor::kernel
