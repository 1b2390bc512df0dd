#include "geometry/kernel/curves.h"

#include <BRep_CurveRepresentation.hxx>
#include <BRep_ListOfCurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <gp_Circ.hxx>
#include <gp_Lin.hxx>

#include "NumKit/QORMathBox.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKCurve, Implementation, "QORGeometricObjects")
QOR_REGISTER(QORZRKEdgeCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKEdgeCurve, QOREdgeCurve)
QOR_REGISTER(QORZRKLine, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKLine, QORLine)
QOR_REGISTER(QORZRKCircle, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKCircle, QORCircle)
QOR_REGISTER(QORZRKFreeCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKFreeCurve, QORCurve)
QOR_REGISTER(QORZRKEdgeLine, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKEdgeLine, QORLine)
QOR_REGISTER(QORZRKEdgeCircle, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKEdgeCircle, QORCircle)
QOR_REGISTER(QORZRKFreeEdgeCurve, Implementation, "QORGeometricObjects")

void QORZRKCurve::EvaluateKernel(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) const {
  Run([&] {
    double t = parameter.value();
    if (parameter.isRatio()) {  // a share of the length
      GeomAdaptor_Curve adaptor(curve);
      double first = parameter.GetFirst(), last = parameter.GetLast();
      double length = GCPnts_AbscissaPoint::Length(adaptor, first, last, Precision::Confusion());
      double share = parameter.GetRatio() * length * (last < first ? -1 : 1);
      t = GCPnts_AbscissaPoint(Precision::Confusion(), adaptor, share, first).Parameter();
    }
    gp_Pnt point;
    gp_Vec first, second;
    if (command & EvalSecondDerivative)
      curve->D2(t, point, first, second);
    else
      curve->D1(t, point, first);
    local = {Math(point), Math(first), Math(second)};
  });
}

int QORZRKCurve::isClosed() {
  return range.high > range.low && curve->Value(range.low).IsEqual(curve->Value(range.high), Precision::Confusion());
}

QORMathBox QORZRKCurve::box() {
  return Run([&] {
    Bnd_Box bounds;
    BndLib_Add3dCurve::AddOptimal(GeomAdaptor_Curve(curve, range.low, range.high), 0, bounds);
    return Math(bounds);
  });
}

// Sketched edges have no p-curve on their plane yet: the kernel computes it, when the edge does lie in the plane.
static bool LiesIn(const gp_Pln& plane, const Geom_Curve& curve, const QORCrvLimits& range) {
  for (double share : {0., 0.25, 0.5, 0.75, 1.})
    if (plane.Distance(curve.Value(range.low + share * (range.high - range.low))) > Resolution) return false;
  return true;
}

std::vector<Handle(Geom2d_Curve)> QORZRKEdgeCurve::KernelImagesOn(const Handle(Geom_Surface) & surface) const {
  std::vector<Handle(Geom2d_Curve)> found;
  for (auto& representation : static_cast<BRep_TEdge&>(*edge.TShape()).Curves()) {
    if (!representation->IsCurveOnSurface() || representation->Surface() != surface) continue;
    found.push_back(representation->PCurve());
    if (representation->IsCurveOnClosedSurface()) found.push_back(representation->PCurve2());
  }
  GeomAdaptor_Surface adaptor(surface);
  if (found.empty() && adaptor.GetType() == GeomAbs_Plane && LiesIn(adaptor.Plane(), *curve, range)) {
    double first, last;
    found.push_back(BRep_Tool::CurveOnPlane(edge, surface, TopLoc_Location(), first, last));
  }
  return found;
}

const QORZRKEdgeCurve::Images& QORZRKEdgeCurve::ImagesOn(const QORSurface_var& surface) {
  Handle(Geom_Surface) carrier = qor::kernel::SurfaceOf(surface);
  for (auto& [known, found] : images)
    if (known == carrier) return found;
  Images made;
  for (auto& image : KernelImagesOn(carrier)) {
    made.push_back(Owned(NewPCurve(surface.Get(), image, range)));
    if (container) container->Number(*made.back());
  }
  return images.emplace_back(carrier, made).second;
}

QORPCurve_var QORZRKEdgeCurve::ImageOn(const QORSurface_var& surface, const Handle(Geom2d_Curve) & image) {
  auto& found = ImagesOn(surface);
  for (auto& one : found)
    if (one->curve == image) return HandleOf<QORPCurve>(+one);
  return found.empty() ? QORPCurve_var() : HandleOf<QORPCurve>(+found[0]);
}

QORPCurve_var QORZRKEdgeCurve::nextPCurve(const QORSurface_var& surface, const QORPCurve_var& previous) {
  auto& found = ImagesOn(surface);
  std::size_t next = 0;
  if (previous)
    while (next < found.size() && found[next++] != Behind<QORZRKPCurve>(previous)) {
    }
  return next < found.size() ? HandleOf<QORPCurve>(+found[next]) : QORPCurve_var();
}

QORListValQORGeometry_var QORZRKEdgeCurve::curves() {
  QORListValQORGeometry_var all{HandleOf<QORGeometry>(this)};
  for (auto& representation : static_cast<BRep_TEdge&>(*edge.TShape()).Curves()) {
    if (!container || !representation->IsCurveOnSurface()) continue;
    if (QORZRKSurface* surface = container->FindSurface(representation->Surface()))
      for (auto& image : ImagesOn(HandleOf<QORSurface>(surface))) all.Append(HandleOf<QORGeometry>(+image));
  }
  return all;
}

namespace qor::kernel {
template <class Base>
QORMathPoint LineOn<Base>::GetOrigin() {
  return Math(GeomAdaptor_Curve(this->curve).Line().Location());
}

template <class Base>
QORMathDirection LineOn<Base>::GetDirection() {
  return Math(GeomAdaptor_Curve(this->curve).Line().Direction());
}

template <class Base>
QORMathPlane CircleOn<Base>::plane() {
  const gp_Ax2 frame = GeomAdaptor_Curve(this->curve).Circle().Position();
  return {Math(frame.Location()), Math(frame.XDirection()), Math(frame.YDirection())};
}

template <class Base>
double CircleOn<Base>::radius() {
  return GeomAdaptor_Curve(this->curve).Circle().Radius();
}

template <class Line, class Circle, class Free, class Result, class... Argument>
static Result* NewByKind(const Handle(Geom_Curve) & curve, const Argument&... argument) {
  switch (GeomAdaptor_Curve(curve).GetType()) {
    case GeomAbs_Line:
      return new Line(curve, argument...);
    case GeomAbs_Circle:
      return new Circle(curve, argument...);
    default:
      return new Free(curve, argument...);
  }
}

QORZRKCurve* NewCurve(const Handle(Geom_Curve) & curve, const QORCrvLimits& range) {
  return NewByKind<QORZRKLine, QORZRKCircle, QORZRKFreeCurve, QORZRKCurve>(curve, range);
}

QORZRKEdgeCurve* NewEdgeCurve(const TopoDS_Edge& edge) {
  double first, last;
  Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, first, last);
  if (curve.IsNull()) RaiseOperator("An edge without a curve in space");
  return NewByKind<QORZRKEdgeLine, QORZRKEdgeCircle, QORZRKFreeEdgeCurve, QORZRKEdgeCurve>(
      curve, QORCrvLimits(first, last), edge);
}
}  // namespace qor::kernel
