// A shape in scripts: a pad, a fillet, an imported solid.
#include "PartFacets/interfaces/ZALVOShapes.h"
#include "PartFacets/interfaces/ZALVOSolidShape.h"
#include "PartFacets/script_references.h"
#include "PartScript/tree/TreeObject.h"
#include "features/QORISpecAttrAccess.h"

class QORMmShapeFeatExt : public scripts::TreeObject<ZALVOSolidShape, ZALVOShapes> {
  QOR_CLASS(QORMmShapeFeatExt, QORBaseObject)

  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override;  // what the shape is made from, such as its sketch
};
QOR_REGISTER(QORMmShapeFeatExt, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature", "Solid")

// Every shape holds its result as a solid of its own, which is no shape to anybody.
static int IsNoResult(QORBaseUnknown* object, const GUID*) {
  QORISpecObject_var feature = object;
  QORISpecObject_var father = feature ? feature->GetFather() : nullptr;
  return !father || !father->IsSubTypeOf("MechanicalShapeFeature") || feature->IsSubTypeOf("MechanicalShapeFeature");
}
QOR_ANSWERS_IF(QORMmShapeFeatExt, ZALVOShape, IsNoResult)
QOR_ANSWERS_IF(QORMmShapeFeatExt, ZALVOSolidShape, IsNoResult)

HRESULT QORMmShapeFeatExt::GetItem(BSTR name, QORBaseDispatch*& item) {
  scripts::Trace(scripts::ClassOf(this), "::GetItem");
  QORISpecAttrAccess_var attributes = GetImpl();
  if (!attributes) return E_FAIL;
  for (const QORISpecAttrKey_var& key : attributes->ListKeys()) {
    QORISpecObject_var held = key->GetType() == tk_specobject ? attributes->GetSpecObject(key) : nullptr;
    if (held && held->GetName() == TextOf(name)) return GetZALVOBaseAccessFromSpec(held, &item);
  }
  return qor::FailByName(name);
}
