#include "geometry/QORGeometryTmp.h"

#include <cmath>

#include "NumKit/QORMathBox.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORDomain.h"

QOR_REGISTER(QORGeometryTmp, Implementation, "QORGeometricObjects")
QOR_REGISTER(QORCartesianPointTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORCartesianPointTmp, QORPoint)
QOR_REGISTER(QORLineTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORLineTmp, QORLine)
QOR_REGISTER(QORCircleTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORCircleTmp, QORCircle)
QOR_REGISTER(QORCurveTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORCurveTmp, QORCurve)
QOR_REGISTER(QORPlaneTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORPlaneTmp, QORPlane)
QOR_REGISTER(QORCylinderTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORCylinderTmp, QORCylinder)
QOR_REGISTER(QORConeTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORConeTmp, QORCone)
QOR_REGISTER(QORSphereTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORSphereTmp, QORSphere)
QOR_REGISTER(QORTorusTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORTorusTmp, QORTorus)
QOR_REGISTER(QORRevolutionSurfaceTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORRevolutionSurfaceTmp, QORRevolutionSurface)
QOR_REGISTER(QORTabulatedCylinderTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORTabulatedCylinderTmp, QORTabulatedCylinder)
QOR_REGISTER(QORSurfaceTmp, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORSurfaceTmp, QORSurface)

// The instance is of the first kind in the list that the geometry answers, so special kinds come before general ones.
template <class Kind, class Instance>
static QORGeometry* InstanceAs(const QORGeometry_var& geometry, const QORMathTransformation& transformation) {
  return qor::Var<Kind>(geometry) ? new Instance(geometry, transformation) : nullptr;
}

static constexpr decltype(&InstanceAs<QORPlane, QORPlaneTmp>) instances[] = {
    InstanceAs<QORPlane, QORPlaneTmp>,
    InstanceAs<QORCylinder, QORCylinderTmp>,
    InstanceAs<QORCone, QORConeTmp>,
    InstanceAs<QORSphere, QORSphereTmp>,
    InstanceAs<QORTorus, QORTorusTmp>,
    InstanceAs<QORRevolutionSurface, QORRevolutionSurfaceTmp>,
    InstanceAs<QORTabulatedCylinder, QORTabulatedCylinderTmp>,
    InstanceAs<QORSurface, QORSurfaceTmp>,
    InstanceAs<QORLine, QORLineTmp>,
    InstanceAs<QORCircle, QORCircleTmp>,
    InstanceAs<QORCurve, QORCurveTmp>,
    InstanceAs<QORPoint, QORCartesianPointTmp>,
};

QORGeometry* GetInstance(const QORGeometry_var& geometry, const QORMathTransformation& transformation) {
  if (!geometry) return nullptr;
  for (auto make : instances)
    if (auto* instance = make(geometry, transformation)) return instance;
  return nullptr;
}

double QORGeometryTmp::Scale() const { return std::cbrt(std::abs(matrix.GetMatrix().Determinant())); }

namespace qor {
template <class I>
QORMathBox InstanceOf<I>::box() {
  QORMathBox box, whole = source->box();
  if (whole.IsEmpty()) return box;
  QORMathPoint ends[2] = {whole.GetStartPoint(), whole.GetEndPoint()};
  for (int corner = 0; corner < 8; ++corner)
    box.AddInside(this->matrix *
                  QORMathPoint(ends[corner & 1].GetX(), ends[corner >> 1 & 1].GetY(), ends[corner >> 2].GetZ()));
  return box;
}

template <class I>
void CurveInstance<I>::evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) {
  this->source->evaluate(command, parameter, local);
  auto& matrix = this->matrix;
  local = {matrix * local.point, matrix * local.firstDerivative, matrix * local.secondDerivative};
}

template <class I>
QORMathPoint SurfaceInstance<I>::point(const QORSurParam& parameter) {
  return this->matrix * this->source->point(parameter);
}

template <class I>
void SurfaceInstance<I>::derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) {
  this->source->derivatives(parameter, alongU, alongV);
  alongU = this->matrix * alongU;
  alongV = this->matrix * alongV;
}

template <class I>
int SurfaceInstance<I>::invert(const QORMathPoint& point, QORSurParam& parameter) {
  return this->source->invert(this->matrix.Inverse() * point, parameter);
}
}  // namespace qor

QORMathPoint QORCartesianPointTmp::GetPoint() { return matrix * source->GetPoint(); }

QORMathPoint QORLineTmp::GetOrigin() { return matrix * source->GetOrigin(); }

QORMathDirection QORLineTmp::GetDirection() { return matrix * source->GetDirection(); }

QORCrvLimits QORLineTmp::limits() {
  QORCrvLimits limits = source->limits();
  return limits.IsEmpty() ? limits : QORCrvLimits(limits.low * Scale(), limits.high * Scale());
}

QORMathPlane QORCircleTmp::plane() { return matrix * source->plane(); }

double QORCircleTmp::radius() { return Scale() * source->radius(); }

QORMathPlane QORPlaneTmp::GetMathPlane() { return matrix * source->GetMathPlane(); }

QORMathAxis QORCylinderTmp::GetAxis() { return matrix * source->GetAxis(); }

double QORCylinderTmp::radius() { return Scale() * source->radius(); }

double QORCylinderTmp::start() { return Scale() * source->start(); }

double QORCylinderTmp::end() { return Scale() * source->end(); }

QORMathAxis QORConeTmp::GetAxis() { return matrix * source->GetAxis(); }

QORMathPoint QORConeTmp::apex() { return matrix * source->apex(); }

double QORConeTmp::GetStartRadius() { return Scale() * source->GetStartRadius(); }

double QORConeTmp::reference() { return Scale() * source->reference(); }

double QORConeTmp::start() { return Scale() * source->start(); }

double QORConeTmp::end() { return Scale() * source->end(); }

QORMathAxis QORSphereTmp::GetAxis() { return matrix * source->GetAxis(); }

double QORSphereTmp::radius() { return Scale() * source->radius(); }

QORMathAxis QORTorusTmp::GetAxis() { return matrix * source->GetAxis(); }

double QORTorusTmp::radius() { return Scale() * source->radius(); }

double QORTorusTmp::majorRadius() { return Scale() * source->majorRadius(); }

QORMathAxis QORRevolutionSurfaceTmp::GetAxis() { return matrix * source->GetAxis(); }

QORMathDirection QORTabulatedCylinderTmp::direction() { return matrix * source->direction(); }
