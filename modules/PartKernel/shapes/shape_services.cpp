// Small services of shape features and wireframe: rebuild on demand, origin and normal of the sketch.
#include "NumKit/QORMathDirection.h"
#include "PartFacets/interfaces/QORICharacteristicGeomElem.h"
#include "PartFacets/interfaces/QORIWF3DUpgrade.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIShapeUpdate.h"
#include "PartKernel/shapes/SketchPlace.h"
#include "features/QORISpecObject.h"

// Constraints have it built whenever they need it.
class QORMfShapeUpdateExt : public qor::Answers<qor::Object, QORIShapeUpdate> {
  QOR_CLASS(QORMfShapeUpdateExt, QORBaseUnknown)

  bool IsShapeUpToDate() override { return false; }

  int UpdateShape() override {
    QORISpecObject_var shape = GetImpl();
    if (!shape) qor::Raise(new QORMfErrNullPointerAccess("ShapeFeature"));
    return shape->Update(nullptr);
  }
};
QOR_REGISTER(QORMfShapeUpdateExt, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeUpdateExt, QORIShapeUpdate)

class QORMfShapeGeomEltsExt : public qor::Answers<qor::Object, QORICharacteristicGeomElem> {
  QOR_CLASS(QORMfShapeGeomEltsExt, QORBaseUnknown)

  int GetCharacteristicOrigin(QORMathPoint& origin) override {
    origin = SketchPlace(GetImpl()).origin;
    return 0;
  }

  int GetCharacteristicNormal(QORMathDirection& normal) override {
    normal = SketchPlace(GetImpl()).normal;
    return 0;
  }
};
QOR_REGISTER(QORMfShapeGeomEltsExt, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeGeomEltsExt, QORICharacteristicGeomElem)

class QORWF3DUpgradeExt : public qor::Answers<qor::Object, QORIWF3DUpgrade> {
  QOR_CLASS(QORWF3DUpgradeExt, QORBaseUnknown)

  int UpgradeWireFrame() override {
    QORISpecObject_var(GetImpl())->Build();
    return 0;
  }
};
QOR_REGISTER(QORWF3DUpgradeExt, DataExtension, "RidadudovaZavuzaz", "Geometrical3DWireFrame")
QOR_ANSWERS(QORWF3DUpgradeExt, QORIWF3DUpgrade)
