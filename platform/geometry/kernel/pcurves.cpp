#include "geometry/kernel/pcurves.h"

#include <Adaptor3d_CurveOnSurface.hxx>
#include <BndLib_Add2dCurve.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <Bnd_Box2d.hxx>
#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2dConvert.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <gp_Circ2d.hxx>
#include <gp_Lin2d.hxx>
#include <gp_Mat2d.hxx>
#include <gp_Trsf2d.hxx>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathTransformation1D.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKPCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPCurve, QORPCurve)
QOR_REGISTER(QORZRKPLine, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPLine, QORPLine)
QOR_REGISTER(QORZRKPCircle, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPCircle, QORPCircle)
QOR_REGISTER(QORZRKPSpline, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPSpline, QORPSpline)
QOR_REGISTER(QORZRKNonLinearTransfoPCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKNonLinearTransfoPCurve, QORNonLinearTransfoPCurve)

QORSurParam QORZRKPCurve::pointUV(const QORCrvParam& parameter) {
  return Run([&] {
    gp_Pnt2d point = curve->Value(parameter.value());
    return QORSurParam(point.X(), point.Y());
  });
}

QORMathPoint QORZRKPCurve::point(const QORCrvParam& parameter) { return carrier->point(pointUV(parameter)); }

QORMathBox QORZRKPCurve::box() {
  return Run([&] {
    Adaptor3d_CurveOnSurface along(new Geom2dAdaptor_Curve(curve, range.low, range.high),
                                   new GeomAdaptor_Surface(qor::kernel::SurfaceOf(carrier)));
    Bnd_Box bounds;
    BndLib_Add3dCurve::AddOptimal(along, range.low, range.high, 0, bounds);
    return Math(bounds);
  });
}

std::vector<QORZRKObject*> QORZRKPCurve::Uses() const { return Used(carrier); }

QORSurLimits QORZRKPCurve::box2D(const QORCrvLimits& part) {
  return Run([&] {
    Bnd_Box2d bounds;
    BndLib_Add2dCurve::AddOptimal(curve, part.low, part.high, 0, bounds);
    double u1, v1, u2, v2;
    bounds.Get(u1, v1, u2, v2);
    return QORSurLimits({u1, v1}, {u2, v2});
  });
}

namespace {
struct Moved {
  Handle(Geom2d_Curve) curve;
  QORMathTransformation1D map;
};
}  // namespace

static Moved MoveLine(const gp_Lin2d& line, const gp_Mat2d& matrix, const gp_XY& shift) {
  gp_XY direction = matrix * line.Direction().XY();
  if (direction.Modulus() < Precision::PConfusion()) RaiseInput("The map shrinks the line to a point");
  gp_Pnt2d origin(matrix * line.Location().XY() + shift);
  return {new Geom2d_Line(origin, gp_Dir2d(direction)), {direction.Modulus(), 0}};
}

// Curves stay of their kind under maps that keep angles; otherwise a spline takes their place.
static Moved MoveFree(const Handle(Geom2d_Curve) & curve, const QORCrvLimits& range, const gp_Mat2d& matrix,
                      const gp_XY& shift) {
  gp_XY first = matrix.Column(1), second = matrix.Column(2);
  double length = first.Modulus();
  if (std::abs(first * second) <= Precision::Angular() * length * length &&
      std::abs(length - second.Modulus()) <= Precision::Angular() * length) {
    gp_Trsf2d similitude;
    similitude.SetValues(first.X(), second.X(), shift.X(), first.Y(), second.Y(), shift.Y());
    return {Handle(Geom2d_Curve)::DownCast(curve->Transformed(similitude)),
            {curve->ParametricTransformation(similitude), 0}};
  }
  Handle(Geom2d_BSplineCurve) spline =
      Geom2dConvert::CurveToBSplineCurve(new Geom2d_TrimmedCurve(curve, range.low, range.high));
  for (int i = 1; i <= spline->NbPoles(); ++i) spline->SetPole(i, gp_Pnt2d(matrix * spline->Pole(i).XY() + shift));
  return {spline, {range.low, spline->FirstParameter(), range.high, spline->LastParameter()}};
}

QORPCurve_var QORZRKPCurve::transfer(const QORSurface_var& surface, const double (&by)[6],
                                     QORMathTransformation1D& map) {
  return Run([&] {
    gp_Mat2d matrix(gp_XY(by[0], by[1]), gp_XY(by[2], by[3]));
    gp_XY shift(by[4], by[5]);
    Geom2dAdaptor_Curve kind(curve);
    Moved moved =
        kind.GetType() == GeomAbs_Line ? MoveLine(kind.Line(), matrix, shift) : MoveFree(curve, range, matrix, shift);
    map = moved.map;
    return MakePCurve(surface, moved.curve, {map.Apply(range.low), map.Apply(range.high)});
  });
}

QORSurParam QORZRKPCircle::centre() {
  gp_Pnt2d centre = Geom2dAdaptor_Curve(curve).Circle().Location();
  return {centre.X(), centre.Y()};
}

std::vector<QORZRKObject*> QORZRKNonLinearTransfoPCurve::Uses() const {
  auto used = QORZRKPCurve::Uses();
  used.push_back(base);
  return used;
}

double QORZRKPCircle::radius() { return Geom2dAdaptor_Curve(curve).Circle().Radius(); }

namespace qor::kernel {
QORZRKPCurve* NewPCurve(const QORSurface_var& surface, const Handle(Geom2d_Curve) & curve, const QORCrvLimits& range) {
  switch (Geom2dAdaptor_Curve(curve).GetType()) {
    case GeomAbs_Line:
      return new QORZRKPLine(surface, curve, range);
    case GeomAbs_Circle:
      return new QORZRKPCircle(surface, curve, range);
    case GeomAbs_BezierCurve:
    case GeomAbs_BSplineCurve:
      return new QORZRKPSpline(surface, curve, range);
    default:
      return new QORZRKPCurve(surface, curve, range);
  }
}
}  // namespace qor::kernel
