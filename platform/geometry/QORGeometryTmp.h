#pragma once
// Geometry seen under a transformation: light objects outside of any container.
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"

// The geometry as the transformation shows it, also under the identity; the caller owns one reference. It answers the
// geometric interfaces that the given object answers, with moved values, and nothing else of it. Null for bodies, cells
// and empty handles.
QORGeometry* GetInstance(const QORGeometry_var& geometry, const QORMathTransformation& transformation);

class QORGeometryTmp : public qor::Object {
  QOR_CLASS(QORGeometryTmp, QORBaseUnknown)

  // The handle that the instance was made from: it still leads back to the selection that was asked for it.
  QORGeometry_var GetReference() const { return reference; }

  QORMathTransformation GetMatrix() const { return matrix; }

 protected:
  QORGeometryTmp(const QORGeometry_var& reference, const QORMathTransformation& matrix)
      : reference(reference), matrix(matrix) {}

  double Scale() const;  // what the transformation makes of a length

  QORGeometry_var reference;
  QORMathTransformation matrix;
};

namespace qor {
template <class I>
class InstanceOf : public Answers<QORGeometryTmp, I> {
 public:
  InstanceOf(const QORGeometry_var& reference, const QORMathTransformation& matrix)
      : Answers<QORGeometryTmp, I>(reference, matrix), source(reference) {}

  QORMathBox box() override;

 protected:
  Var<I> source;  // the reference as what it is here
};

template <class I>
class CurveInstance : public InstanceOf<I> {
 public:
  using InstanceOf<I>::InstanceOf;

  QORCrvLimits limits() override { return this->source->limits(); }

  void evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) override;

  int isClosed() override { return this->source->isClosed(); }
};

template <class I>
class SurfaceInstance : public InstanceOf<I> {
 public:
  using InstanceOf<I>::InstanceOf;

  QORSurLimits limits() override { return this->source->limits(); }

  QORMathPoint point(const QORSurParam& parameter) override;
  void derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) override;

  int invertsPoints() override { return this->source->invertsPoints(); }

  int invert(const QORMathPoint& point, QORSurParam& parameter) override;

  int isA(int type) override { return this->source->isA(type); }
};
}  // namespace qor

class QORCartesianPointTmp : public qor::InstanceOf<QORPoint> {
  QOR_CLASS(QORCartesianPointTmp, QORGeometryTmp)
  using InstanceOf::InstanceOf;
  QORMathPoint GetPoint() override;

  QORMathPoint GetMathPoint() { return GetPoint(); }
};

class QORLineTmp : public qor::InstanceOf<QORLine> {
  QOR_CLASS(QORLineTmp, QORGeometryTmp)
  using InstanceOf::InstanceOf;
  QORMathPoint GetOrigin() override;
  QORMathDirection GetDirection() override;
  QORCrvLimits limits() override;
};

class QORCircleTmp : public qor::InstanceOf<QORCircle> {
  QOR_CLASS(QORCircleTmp, QORGeometryTmp)
  using InstanceOf::InstanceOf;
  QORMathPlane plane() override;
  double radius() override;

  QORCrvLimits limits() override { return source->limits(); }

  int isClosed() override { return source->isClosed(); }
};

class QORCurveTmp : public qor::CurveInstance<QORCurve> {
  QOR_CLASS(QORCurveTmp, QORGeometryTmp)
  using CurveInstance::CurveInstance;
};

class QORPlaneTmp : public qor::InstanceOf<QORPlane> {
  QOR_CLASS(QORPlaneTmp, QORGeometryTmp)
  using InstanceOf::InstanceOf;
  QORMathPlane GetMathPlane() override;

  QORMathPlane GetAxis() { return GetMathPlane(); }

  QORSurLimits limits() override { return source->limits(); }
};

class QORCylinderTmp : public qor::SurfaceInstance<QORCylinder> {
  QOR_CLASS(QORCylinderTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathAxis GetAxis() override;
  double radius() override;
  double start() override;
  double end() override;
};

class QORConeTmp : public qor::SurfaceInstance<QORCone> {
  QOR_CLASS(QORConeTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathAxis GetAxis() override;
  QORMathPoint apex() override;

  double semiAngle() override { return source->semiAngle(); }

  double complementAngle() override { return source->complementAngle(); }

  double GetStartRadius() override;
  double reference() override;
  double start() override;
  double end() override;
};

class QORSphereTmp : public qor::SurfaceInstance<QORSphere> {
  QOR_CLASS(QORSphereTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathAxis GetAxis() override;
  double radius() override;
};

class QORTorusTmp : public qor::SurfaceInstance<QORTorus> {
  QOR_CLASS(QORTorusTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathAxis GetAxis() override;
  double radius() override;
  double majorRadius() override;
};

class QORRevolutionSurfaceTmp : public qor::SurfaceInstance<QORRevolutionSurface> {
  QOR_CLASS(QORRevolutionSurfaceTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathAxis GetAxis() override;
};

class QORTabulatedCylinderTmp : public qor::SurfaceInstance<QORTabulatedCylinder> {
  QOR_CLASS(QORTabulatedCylinderTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
  QORMathDirection direction() override;
};

class QORSurfaceTmp : public qor::SurfaceInstance<QORSurface> {
  QOR_CLASS(QORSurfaceTmp, QORGeometryTmp)
  using SurfaceInstance::SurfaceInstance;
};
