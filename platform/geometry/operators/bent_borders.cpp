// The second half of bending: where edges run on the images of their faces.
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <ShapeConstruct_ProjectCurveOnSurface.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColgp_Array1OfPnt2d.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>

#include "geometry/kernel/following.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/bending.h"

namespace qor::kernel {
void Bending::FindBorders(const TopoDS_Face& face, const Target& target, bool runsBack) {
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
