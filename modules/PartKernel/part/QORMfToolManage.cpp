// A body as the chain of its shape features, and the result that stands for it.

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"

class QORMfToolManage
    : public qor::Answers<qor::Object, QORIMechanicalTool, QORIPrtSolidManagement, QORIShapeFeatureProperties> {
  QOR_CLASS(QORMfToolManage, QORBaseUnknown)

  void ReservedOperation(int) override {}

  int ReservedCheck() override { return 1; }

  QORISpecObject_var GetLastShapeFeature() override;
  QORISpecObject_var GetFirstShapeFeature() override;
  QORISpecObject_var GetLastValidShapeFeature() override;
  QORISpecAttribute_var GetCurrentResultAttribute() override;
  QORISpecObject_var GetBooleanOperation() override;

  QORISpecAttribute_var GetResultAttribute() override { return GetCurrentResultAttribute(); }

  int IsAContextualFeature() const override { return 0; }

  int IsAFreeFormFeature() const override { return 0; }

  QORUnicodeString GetPolarity() const override;

  QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const override { return {}; }

  QORListValQORISpecObject_var GiveMeYourBRepSpecifications() const override { return {}; }

  int HasAnAxis(QORBaseUnknown_var) const override { return 0; }

  int HasAnAxis() const override { return 0; }

  QORMathPlane GetBoundingPlane(QORUnicodeString&) const override;

  int CanBePatterned() const override { return 1; }
};
QOR_REGISTER(QORMfToolManage, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMfToolManage, QORIMechanicalTool)
QOR_ANSWERS(QORMfToolManage, QORIPrtSolidManagement)
QOR_ANSWERS(QORMfToolManage, QORIShapeFeatureProperties)

// The first child from that end which is a shape feature and suits.
template <class Suits>
static QORISpecObject_var FindShape(const QORISpecAttrAccess_var& body, bool fromEnd, Suits&& suits) {
  QORISpecAttrKey* children = QORKeySetMechMod::GetKeyMechanicalFeature_FtrList(body);
  for (int i = 1, size = body->Size(children); i <= size; ++i) {
    QORISpecObject_var child = body->GetSpecObject(children, fromEnd ? size + 1 - i : i);
    if (QORIShapeFeatureBody_var(child) && suits(child)) return child;
  }
  return nullptr;
}

QORISpecObject_var QORMfToolManage::GetLastShapeFeature() {
  return FindShape(GetImpl(), true, [](auto&) { return true; });
}

QORISpecObject_var QORMfToolManage::GetFirstShapeFeature() {
  return FindShape(GetImpl(), false, [](const QORISpecObject_var& feature) {
    QORIProperty_var properties = feature;
    return !properties || !properties->is_property_defined("ReorderInProgress");  // on its way to another place
  });
}

QORISpecObject_var QORMfToolManage::GetLastValidShapeFeature() {
  QORISpecObject_var feature = GetLastShapeFeature();
  while (feature && (feature->GetAttribute(MaUpdateError) || !!qor::IsInactive(feature))) {
    QORISpecObject_var previous = QORIShapeFeatureBody_var(feature)->GetPreviousShape();
    if (!previous) break;  // an invalid one rather than none
    feature = previous;
  }
  return feature;
}

// Behind the part's current feature nothing counts, when that is one of this body's shape features.
QORISpecAttribute_var QORMfToolManage::GetCurrentResultAttribute() {
  QORISpecObject_var self = GetImpl();
  QORIPrtPart_var part = QORIMechanicalFeature_var(self)->GetPart();
  QORISpecObject_var current = part ? part->GetCurrentFeature() : nullptr;
  bool here = current && current->GetFather() == self && QORIShapeFeatureBody_var(current);
  QORISpecObject_var feature = here ? current : GetLastShapeFeature();
  if (!feature) return nullptr;
  QORISpecAttribute_var result = feature->GetAttribute(MaResultOUT);
  return result ? result : self->GetAttribute(MaResultOUT);
}

QORISpecObject_var QORMfToolManage::GetBooleanOperation() {
  QORISpecAttribute_var result = QORISpecObject_var(GetImpl())->GetAttribute(MaResultOUT);
  if (!result) return nullptr;
  for (const QORISpecAttribute_var& user : qor::LinksTo(result, QORISpecObject::ClassName(), "SecondOperand"))
    if (user->GetOwner()->IsAKindOf("BooleanOperation")) return user->GetOwner();
  return nullptr;
}

QORUnicodeString QORMfToolManage::GetPolarity() const {
  for (const QORISpecObject_var& child : qor::ChildrenOf(GetImpl(), QORIShapeFeatureProperties::ClassName()))
    if (!qor::IsInactive(child)) return QORIShapeFeatureProperties_var(child)->GetPolarity();
  return {};
}

QORMathPlane QORMfToolManage::GetBoundingPlane(QORUnicodeString&) const {
  return QORMathPlane(QORMathPoint(0, 0, 0), QORMathDirection(0, 0, 1));
}
