// Transformed geometry has the orientation of what it was made from, and a point that tells it from others of its kind.
#include "geometry/QORCrvParam.h"
#include "geometry/QORGeometryTmp.h"
#include "geometry/QORIOrientation.h"
#include "system/errors.h"

class QORMfOrientableGeoTmpExt : public qor::Answers<qor::Object, QORIOrientation> {
  QOR_CLASS(QORMfOrientableGeoTmpExt, QORBaseUnknown)
  QORMfOrientableGeoTmpExt();
  int GetOrientation(const QORBody_var& body) override;

  QORMathPoint GetCenter(const QORBody_var& body) override {
    return reference ? matrix * reference->GetCenter(body) : point;
  }

 private:
  QORIOrientation_var reference;
  QORMathTransformation matrix;
  QORMathPoint point{0, 0, 0};
};
QOR_REGISTER(QORMfOrientableGeoTmpExt, DataExtension, "RidadudovaZavuzaz", "QORPlaneTmp", "QORSphereTmp",
             "QORCylinderTmp", "QORConeTmp", "QORLineTmp", "QORCartesianPointTmp")
QOR_ANSWERS(QORMfOrientableGeoTmpExt, QORIOrientation)

static QORMathPoint Beside(const QORMathAxis& axis, double radius, QORMathDirection direction) {
  return axis.GetOrigin() + radius * direction;
}

static QORMathPoint PointOf(QORBaseUnknown* geometry) {
  if (auto* plane = dynamic_cast<QORPlaneTmp*>(geometry)) return plane->GetAxis().GetOrigin();
  if (auto* sphere = dynamic_cast<QORSphereTmp*>(geometry))
    return Beside(sphere->GetAxis(), sphere->radius(), sphere->GetAxis().GetFirstDirection());
  if (auto* cylinder = dynamic_cast<QORCylinderTmp*>(geometry))
    return Beside(cylinder->GetAxis(), cylinder->radius(), cylinder->GetAxis().GetSecondDirection());
  if (auto* cone = dynamic_cast<QORConeTmp*>(geometry))
    return Beside(cone->GetAxis(), cone->GetStartRadius(), cone->GetAxis().GetSecondDirection());
  if (auto* line = dynamic_cast<QORLineTmp*>(geometry)) {
    QORLine_var source = line->GetReference();
    return line->GetMatrix() * source->point(QORCrvParam(0.5, source->limits()));
  }
  auto* point = dynamic_cast<QORCartesianPointTmp*>(geometry);
  return point ? point->GetMathPoint() : QORMathPoint(0, 0, 0);
}

QORMfOrientableGeoTmpExt::QORMfOrientableGeoTmpExt() {
  auto* geometry = dynamic_cast<QORGeometryTmp*>(GetImpl());
  if (!geometry) return;
  reference = geometry->GetReference();
  matrix = geometry->GetMatrix();
  if (!reference) point = PointOf(geometry);
}

int QORMfOrientableGeoTmpExt::GetOrientation(const QORBody_var& body) {
  int orientation = 0;
  if (reference) Flush(qor::Guard([&] { orientation = reference->GetOrientation(body); }));
  return orientation;
}
