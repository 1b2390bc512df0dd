#pragma once
// The geometry container of a document: it makes all geometry and owns it.
#include "geometry/QORCrvParam.h"
#include "geometry/QORIZRKObject.h"
#include "geometry/QORSurParam.h"
class QORMathDirection;
class QORMathNonLinearTransformation2D;
class QORMathPlane;
class QORMathPoint;
class QORMathSetOfPointsNDTwoTangents;
class QORMathVector;
QOR_DECLARE(QORBody)
QOR_DECLARE(QORCartesianPoint)
QOR_DECLARE(QORCircle)
QOR_DECLARE(QORCurve)
QOR_DECLARE(QORDomain)
QOR_DECLARE(QOREdge)
QOR_DECLARE(QORLine)
QOR_DECLARE(QORNonLinearTransfoPCurve)
QOR_DECLARE(QORPCurve)
QOR_DECLARE(QORPLine)
QOR_DECLARE(QORPSpline)
QOR_DECLARE(QORPlane)
QOR_DECLARE(QORPointOnCurve)
QOR_DECLARE(QORPointOnSurface)
QOR_DECLARE(QORSurface)
QOR_DECLARE(QORVertex)
QOR_DECLARE(QORGeoFactory)

class QORGeoFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORGeoFactory, QORBaseUnknown, "97d8628c-ee4d-4684-b66d-d46d6a782231", "QORGeometricObjects")

  virtual double resolution(int = 0) = 0;  // lengths below it count as nothing
  virtual double modelSize() = 0;          // half the edge of the cube in which everything lies

  // Always new objects.
  virtual QORCartesianPoint_var createPoint(const QORMathPoint& point) = 0;
  virtual QORPointOnCurve_var createPointOnCurve(const QORCurve_var& curve, const QORCrvParam& parameter) = 0;
  virtual QORPointOnSurface_var createPointOnSurface(const QORSurface_var& surface, const QORSurParam& parameter) = 0;
  virtual QORPointOnSurface_var createPointOnSurface(const QORPointOnSurface_var& copied) = 0;
  virtual QORLine_var createLine(const QORMathPoint& origin, const QORMathDirection& direction) = 0;
  virtual QORLine_var createLine(const QORMathPoint& from, const QORMathPoint& to) = 0;  // limited to the two points
  virtual QORCircle_var createCircle(const QORMathPlane& plane, double radius, const QORCrvLimits& angles = {}) = 0;
  virtual QORCurve_var createSpline(const QORListVal<QORMathPoint>& points) = 0;  // through the points
  // Its parameters run between the limits; without them they are the lengths of the chords.
  virtual QORCurve_var createSpline(const QORMathSetOfPointsNDTwoTangents& points, const QORCrvLimits& limits = {}) = 0;
  virtual QORPlane_var createPlane(const QORMathPlane& plane) = 0;
  virtual QORPLine_var createPLine(const QORSurface_var& surface, const QORSurParam& from, const QORSurParam& to) = 0;
  virtual QORPSpline_var createPSpline(const QORSurface_var& surface,
                                       const QORMathSetOfPointsNDTwoTangents& points) = 0;
  // The image of a p-curve on the other surface. The map turns parameters of one surface into those of the other.
  virtual QORNonLinearTransfoPCurve_var createNonLinearTransfoPCurve(
      const QORPCurve_var& source, double, double, const QORMathNonLinearTransformation2D& deformation,
      const QORSurface_var& surface) = 0;

  // An edge along the curve between its limits. It ends in the given vertices, in new ones where none is given.
  virtual QOREdge_var createEdge(const QORCurve_var& curve, const QORVertex_var& first = nullptr,
                                 const QORVertex_var& last = nullptr) = 0;
  virtual QOREdge_var createEdge(const QORPCurve_var& curve, const QORVertex_var& first = nullptr,
                                 const QORVertex_var& last = nullptr) = 0;

  // An open body takes domains, an open domain takes cells; completing the body closes both.
  virtual QORBody_var createBody() = 0;
  virtual QORDomain_var createDomain(int dimension, int code = 0) = 0;

  // With what only it uses; geometry that was created by itself above stays.
  virtual void remove(const QORIZRKObject_var& object, int mode = 0) = 0;
  // Geometry that was created by itself, but for others to stand on: it goes with the last of these, at once when there
  // is none.
  virtual void disown(const QORIZRKObject_var& object) = 0;
  virtual QORIZRKObject_var find(int tag) = 0;  // empty when there is none
};
QOR_HANDLE(QORGeoFactory)

namespace qor {
QORGeoFactory_var CreateGeoFactory();  // a container outside of any document; it dies with the last handle on it
long LiveGeoFactories();               // containers that are still there
}  // namespace qor
