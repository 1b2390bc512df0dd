#include "PartKernel/shapes/QORMfShapeFeature.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/shapes/SketchPlace.h"
#include "PartKernel/shapes/result_solid.h"
#include "PartKernel/solving/blocs/QORMfMFMove.h"

QOR_REGISTER(QORMfShapeFeature, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeFeature, QORIMechanicalFeature)
QOR_ANSWERS(QORMfShapeFeature, QORIGeometricalElement)
QOR_ANSWERS(QORMfShapeFeature, QORIShapeFeatureProperties)
QOR_ANSWERS(QORMfShapeFeature, QORIMechanicalCCP)
QOR_ANSWERS(QORMfShapeFeature, QORISpecObject)
QOR_ANSWERS(QORMfShapeFeature, QORIAncestry)

// Slaves follow their master, and the main body always has what it starts with.
extern "C" int QORMfShapeMfPropertiesPreCond(QORBaseUnknown* shape, const GUID* interfaceId) {
  if (*interfaceId != QORIMechanicalProperties::ClassId() || QORISlaveGeometry_var(shape)) return 0;
  QORIMechanicalFeature_var feature = shape;
  QORIPrtPart_var part = feature ? feature->GetPart() : nullptr;
  if (!part) return 0;
  QORISpecObject_var main = part->GetMainTool();
  if (!main || !feature->ListMechanicalFathers().Locate(main)) return 1;
  QORIShapeFeatureBody_var member = shape;
  return member && member->GetPreviousShape();
}
QOR_ANSWERS_IF(QORMfShapeFeature, QORIMechanicalProperties, QORMfShapeMfPropertiesPreCond)

// A copy has brought its solid and its parameter along; it still has to follow the parameter.
QORISpecObject* QORMfShapeFeature::Instanciate(const QORUnicodeString& name, const QORIContainer_var& container,
                                               int flag) {
  QORISpecObject* made = QORMfSolidGeom::Instanciate(name, container, flag);
  QORISpecObject_var shape = made;
  if (!shape) return made;
  QORISpecAttribute_var output = shape->GetAttribute(MaResultOUT);
  if (output && !output->TestValue())
    if (QORISpecObject_var solid = MakeResultSolid(shape)) solid->Update(nullptr);
  NeedActivity(shape);
  QORIMfActivityRestore_var(shape)->RestoreActivitySubscription();
  return made;
}

static QORListValQORISpecObject_var SelectionsOf(QORBaseUnknown* shape) {
  return QORIShapeFeatureProperties_var(shape)->GiveMeYourBRepSpecifications();
}

void QORMfShapeFeature::GetFamily(QORListValQORISpecObject_var& family) {
  QORMfSolidGeom::GetFamily(family);
  family.Remove(SelectionsOf(GetImpl()));
}

void QORMfShapeFeature::GetExternalSpecifications(QORListValQORISpecObject_var&,
                                                  QORListValQORISpecObject_var& externals) {
  externals = SelectionsOf(GetImpl());
}

QORListValQORBaseUnknown_var QORMfShapeFeature::GetAncestry() const { return {}; }

void QORMfShapeFeature::Move(const QORMathTransformation& motion) {
  if (!MoveCarriers(GetImpl(), motion)) QORMfSolidGeom::Move(motion);
}

QORListValQORISpecObject_var QORMfShapeFeature::GiveMeYourFavoriteSpecifications() const { return {}; }

QORMathPoint QORMfShapeFeature::GetAnchorPoint() const { return SketchPlace(GetImpl()).origin; }

QORMathDirection QORMfShapeFeature::GetReferenceNormal() const { return SketchPlace(GetImpl()).normal; }
