// What comes with the geometry of a selected cell: the axis, centre or plane of a surface, the point, line or plane
// that a cell lies on.
#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORProjection.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"
#include "geometry/QORVertex.h"

namespace {
// A free form, which has neither an axis nor a centre of its own: its middle stands in for both.
QORSurface_var AsGenericSurface(const QORGeometry_var& geometry) {
  bool hasFormOfItsOwn =
      QORElementarySurface_var(geometry) || QORPlane_var(geometry) || QORRevolutionSurface_var(geometry);
  return hasFormOfItsOwn ? nullptr : geometry;
}

QORMathPlane TangentPlane(const QORSurface_var& surface, const QORSurParam& parameter) {
  return {surface->point(parameter), surface->normal(parameter)};
}

QORMathPlane MiddlePlane(const QORSurface_var& surface) {
  return TangentPlane(surface, QORSurParam(0.5, 0.5, surface->limits()));
}

struct Extent {
  double start, end;  // along the axis, from its origin
};

bool FindExtent(const QORGeometry_var& geometry, Extent& extent) {
  if (QORCylinder_var cylinder = geometry) {
    extent = {cylinder->start(), cylinder->end()};
    return true;
  }
  if (QORCone_var cone = geometry) {
    extent = {cone->start(), cone->end()};
    return true;
  }
  if (QORTorus_var torus = geometry) {
    extent = {-torus->radius(), torus->radius()};
    return true;
  }
  return false;
}
}  // namespace

int QORMfTopoServices::GetMathAxis(const QORGeometry_var& geometry, int& limited, QORMathPoint& origin,
                                   QORMathDirection& direction, QORMathPoint& start, QORMathPoint& end) {
  MfAssert(geometry, "!!supportGeometry");
  Extent extent;
  limited = FindExtent(geometry, extent);
  if (limited) {
    QORMathAxis axis = QORElementarySurface_var(geometry)->GetAxis();
    origin = axis.GetOrigin();
    direction = axis.GetThirdDirection();
    start = origin + extent.start * direction;
    end = origin + extent.end * direction;
  } else if (QORRevolutionSurface_var turned = geometry) {
    origin = turned->GetAxis().GetOrigin();
    direction = turned->GetAxis().GetThirdDirection();
  } else if (QORTabulatedCylinder_var drawn = geometry) {
    origin = drawn->point({0, 0});
    direction = drawn->direction();
  } else if (QORSurface_var surface = AsGenericSurface(geometry)) {
    origin = MiddlePlane(surface).GetOrigin();
    direction = MiddlePlane(surface).GetFirstDirection();
  } else {
    return 0;
  }
  return 1;
}

int QORMfTopoServices::GetMathExtremity(const QORGeometry_var& geometry, QORMathPoint& point, QORMathDirection&) {
  MfAssert(geometry, "!!supportGeometry");
  if (QORCone_var cone = geometry)
    point = cone->apex();
  else if (QORSphere_var(geometry) || QORTorus_var(geometry))
    point = QORElementarySurface_var(geometry)->GetAxis().GetOrigin();
  else if (QORRevolutionSurface_var turned = geometry)
    point = turned->GetAxis().GetOrigin();
  else if (QORSurface_var surface = AsGenericSurface(geometry))
    point = MiddlePlane(surface).GetOrigin();
  else
    return 0;
  return 1;
}

int QORMfTopoServices::GetMathPlanarSubElem(const QORGeometry_var& geometry, QORMathPlane& plane) {
  MfAssert(geometry, "!!supportGeometry");
  if (QORTabulatedCylinder_var drawn = geometry)
    plane = TangentPlane(drawn, {0, 0});
  else if (QORSurface_var surface = AsGenericSurface(geometry))
    plane = MiddlePlane(surface);
  else
    return 0;
  return 1;
}

QORGeometry_var QORMfTopoServices::CreateAxis(const QORGeoFactory_var& factory, const QORGeometry_var& geometry) {
  MfAssert(factory, "!!geoFactory");
  int limited;
  QORMathPoint origin, start, end;
  QORMathDirection direction(1, 0, 0);
  if (!GetMathAxis(geometry, limited, origin, direction, start, end)) return nullptr;
  return factory->createLine(origin, direction);
}

QORGeometry_var QORMfTopoServices::CreateExtremity(const QORGeoFactory_var& factory, const QORGeometry_var& geometry) {
  MfAssert(factory, "!!geoFactory");
  QORMathPoint point;
  QORMathDirection direction(1, 0, 0);
  if (!GetMathExtremity(geometry, point, direction)) return nullptr;
  return factory->createPoint(point);
}

QORGeometry_var QORMfTopoServices::CreatePlanarSubElem(const QORGeoFactory_var& factory,
                                                       const QORGeometry_var& geometry) {
  MfAssert(factory, "!!geoFactory");
  QORMathPlane plane;
  if (!GetMathPlanarSubElem(geometry, plane)) return nullptr;
  return factory->createPlane(plane);
}

// --- Values of cells ---

QORMathPoint QORMfTopoServices::GetVertexPoint(const QORVertex_var& vertex) {
  MfAssert(vertex, "Vertex != NULL_var");
  QORGeometry_var geometry = GetCellGeometry(vertex);
  MfAssert(geometry, "!!geometry");
  QORPoint_var point = geometry;
  MfAssert(point, "!!Point");
  return point->GetPoint();
}

QORMathLine QORMfTopoServices::GetEdgeLine(const QOREdge_var& edge) {
  QORGeometry_var geometry = GetCellGeometry(edge);
  MfAssert(geometry, "geometry != NULL_var");
  QORLine_var line = geometry;
  MfAssert(line, "line != NULL_var");
  return {line->GetOrigin(), line->GetDirection()};
}

QORMathPlane QORMfTopoServices::GetPlane(const QORFace_var& face) {
  QORGeometry_var geometry = GetCellGeometry(face);
  MfAssert(geometry, "geometry != NULL_var");
  QORPlane_var plane = geometry;
  MfAssert(plane, "plane != NULL_var");
  return plane->GetMathPlane();
}

int QORMfTopoServices::GetFaceProjection(const QORFace_var& face, const QORPoint_var& point, const QORBody_var& body,
                                         const QORGeoFactory_var& factory, QORMathDirection& normal,
                                         QORMathVector& firstDerivativeU, QORMathVector& firstDerivativeV) {
  constexpr double TooFar = 999999;  // squared
  MfAssert(face, "!!face");
  MfAssert(point, "!!point");
  MfAssert(body, "!!body");
  MfAssert(factory, "!!geoFactory");
  int orientation = 0;
  Flush(qor::Guard([&] {
    QORSurface_var surface = GetCellGeometry(face);
    if (!surface) return;
    std::unique_ptr<QORProjection> projection(QORDynCreateProjection(factory, point, surface));
    if (!projection->solutions().Size()) return;
    const QORProjection::Solution& nearest = projection->solutions()[1];
    if (nearest.distance * nearest.distance >= TooFar) return;
    normal = surface->normal(nearest.parameter);
    surface->derivatives(nearest.parameter, firstDerivativeU, firstDerivativeV);
    orientation = GetFaceOrientation(face, body);
  }));
  return orientation;
}
