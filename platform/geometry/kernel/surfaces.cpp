#include "geometry/kernel/surfaces.h"

#include <BndLib_AddSurface.hxx>
#include <ElSLib.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomLib.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "NumKit/QORMathBox.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKSurface, Implementation, "QORGeometricObjects")
QOR_REGISTER(QORZRKPlane, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPlane, QORPlane)
QOR_REGISTER(QORZRKFreeSurface, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKFreeSurface, QORSurface)
QOR_REGISTER(QORZRKCylinder, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKCylinder, QORCylinder)
QOR_REGISTER(QORZRKCone, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKCone, QORCone)
QOR_REGISTER(QORZRKSphere, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKSphere, QORSphere)
QOR_REGISTER(QORZRKTorus, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKTorus, QORTorus)
QOR_REGISTER(QORZRKRevolutionSurface, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKRevolutionSurface, QORRevolutionSurface)
QOR_REGISTER(QORZRKTabulatedCylinder, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKTabulatedCylinder, QORTabulatedCylinder)
QOR_REGISTER(QORZRKBSplineSurface, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKBSplineSurface, QORBSplineSurface)
QOR_REGISTER(QORZRKNonLinearTransfoSurface, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKNonLinearTransfoSurface, QORNonLinearTransfoSurface)

QORZRKSurface::~QORZRKSurface() {
  if (container) container->ForgetSurface(surface);
}

QORSurLimits QORZRKSurface::limits() {
  double u1, u2, v1, v2;
  surface->Bounds(u1, u2, v1, v2);
  for (double* bound : {&u1, &u2, &v1, &v2}) *bound = std::clamp(*bound, -ModelSize, ModelSize);
  return {{u1, v1}, {u2, v2}};
}

QORCurve_var QORZRKSurface::iso(int direction, double parameter) {
  return Run([&] {
    Handle(Geom_Curve) curve = direction == 1 ? surface->VIso(parameter) : surface->UIso(parameter);
    return MakeCurve(factory(), curve);
  });
}

int QORZRKSurface::isA(int type) {
  if (type != qor::RunsRoundAxis) return 0;
  switch (GeomAdaptor_Surface(surface).GetType()) {
    case GeomAbs_Cylinder:
    case GeomAbs_Cone:
    case GeomAbs_Sphere:
    case GeomAbs_Torus:
    case GeomAbs_SurfaceOfRevolution:
      return 1;
    default:
      return 0;
  }
}

QORMathBox QORZRKSurface::box() {
  return Run([&] {
    QORSurLimits range = limits();
    Bnd_Box bounds;
    BndLib_AddSurface::Add(GeomAdaptor_Surface(surface, range.low.u, range.high.u, range.low.v, range.high.v), 0,
                           bounds);
    return Math(bounds);
  });
}

QORZRKSurface::Cover QORZRKSurface::Covered() const {
  if (container) container->ListBodies();
  for (auto cover = covers.rbegin(); cover != covers.rend(); ++cover)
    if (cover->body && cover->body->alive) return *cover;
  return covers.empty() ? Cover{nullptr, -ModelSize, ModelSize} : covers.back();
}

// A surface that lives on alone ends where it did.
void QORZRKSurface::Uncover(const QORZRKObject& body) {
  if (covers.size() == 1 && covers[0].body == &body)
    covers[0].body = nullptr;
  else
    std::erase_if(covers, [&](auto& cover) { return cover.body == &body; });
}

QORMathPoint QORZRKFreeSurface::point(const QORSurParam& parameter) {
  return Run([&] { return Math(surface->Value(parameter.u, parameter.v)); });
}

void QORZRKFreeSurface::derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) {
  Run([&] {
    gp_Pnt point;
    gp_Vec u, v;
    surface->D1(parameter.u, parameter.v, point, u, v);
    alongU = Math(u);
    alongV = Math(v);
  });
}

QORMathDirection QORZRKFreeSurface::normal(const QORSurParam& parameter) {
  return Run([&] {
    gp_Dir normal;
    GeomLib::NormEstim(surface, {parameter.u, parameter.v}, Precision::Confusion(), normal);  // also at poles
    return Math(normal);
  });
}

int QORZRKFreeSurface::invertsPoints() {
  GeomAbs_SurfaceType type = GeomAdaptor_Surface(surface).GetType();
  return type == GeomAbs_Cylinder || type == GeomAbs_Cone || type == GeomAbs_Sphere || type == GeomAbs_Torus;
}

int QORZRKFreeSurface::invert(const QORMathPoint& point, QORSurParam& parameter) {
  return Run([&] {
    GeomAPI_ProjectPointOnSurf projection(Kernel(point), surface);
    if (!projection.NbPoints()) return 0;
    projection.LowerDistanceParameters(parameter.u, parameter.v);
    return projection.NbPoints();
  });
}

static QORMathAxis AxisOf(const gp_Ax3& frame) {
  return {Math(frame.Location()), Math(frame.XDirection()), Math(frame.YDirection()), Math(frame.Direction())};
}

QORMathPlane QORZRKPlane::GetMathPlane() {
  const gp_Ax3 frame = GeomAdaptor_Surface(surface).Plane().Position();
  return {Math(frame.Location()), Math(frame.XDirection()), Math(frame.YDirection())};
}

QORMathAxis QORZRKCylinder::GetAxis() { return AxisOf(GeomAdaptor_Surface(surface).Cylinder().Position()); }

double QORZRKCylinder::radius() { return GeomAdaptor_Surface(surface).Cylinder().Radius(); }

QORCrvLimits QORZRKCone::Heights() const {
  const gp_Cone cone = GeomAdaptor_Surface(surface).Cone();
  double apex = -cone.RefRadius() / std::sin(cone.SemiAngle()), slope = std::cos(cone.SemiAngle());
  Cover cover = Covered();
  return {(cover.low - apex) * slope, (cover.high - apex) * slope};
}

// The kernel's cone may begin anywhere and point away from its used half.
QORMathAxis QORZRKCone::GetAxis() {
  const gp_Cone cone = GeomAdaptor_Surface(surface).Cone();
  QORCrvLimits heights = Heights();
  gp_Ax3 frame = cone.Position();
  if (heights.low + heights.high < 0) frame = gp_Ax3(frame.Location(), -frame.Direction(), frame.XDirection());
  frame.SetLocation(cone.Apex());
  return AxisOf(frame);
}

double QORZRKCone::semiAngle() { return std::abs(GeomAdaptor_Surface(surface).Cone().SemiAngle()); }

double QORZRKCone::complementAngle() { return QORPIBY2 - semiAngle(); }

double QORZRKCone::GetStartRadius() { return start() * std::tan(semiAngle()); }

double QORZRKCone::start() { return std::min(std::abs(Heights().low), std::abs(Heights().high)); }

double QORZRKCone::end() { return std::max(std::abs(Heights().low), std::abs(Heights().high)); }

QORMathAxis QORZRKSphere::GetAxis() { return AxisOf(GeomAdaptor_Surface(surface).Sphere().Position()); }

double QORZRKSphere::radius() { return GeomAdaptor_Surface(surface).Sphere().Radius(); }

QORMathAxis QORZRKTorus::GetAxis() { return AxisOf(GeomAdaptor_Surface(surface).Torus().Position()); }

double QORZRKTorus::radius() { return GeomAdaptor_Surface(surface).Torus().MinorRadius(); }

double QORZRKTorus::majorRadius() { return GeomAdaptor_Surface(surface).Torus().MajorRadius(); }

QORMathAxis QORZRKRevolutionSurface::GetAxis() {
  const gp_Ax1 axis = GeomAdaptor_Surface(surface).AxeOfRevolution();
  return AxisOf(gp_Ax3(axis.Location(), axis.Direction()));
}

QORMathDirection QORZRKTabulatedCylinder::direction() { return Math(GeomAdaptor_Surface(surface).Direction()); }
