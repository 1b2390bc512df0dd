// The geometry of a part in scripts: points, lines, planes and surfaces, at any depth.
#include "PartFacets/interfaces/ZALVOGeometricElements.h"
#include "PartFacets/interfaces/ZALVOHybridShape.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartScript/FeatureCollection.h"
#include "scripting/ZALVOGeometricElement.h"

class QORMmPartGeomElementsImpl
    : public scripts::FeatureCollection<ZALVOGeometricElements, ZALVOGeometricElement, ZALVOHybridShape> {
  QOR_CLASS(QORMmPartGeomElementsImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOPart>(parent); }

  // Names are looked up by Item alone, which finds them at any depth.
  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override { return QORBaseCollection::GetItem(name, item); }

  HRESULT Item(const VARIANT& index, ZALVOGeometricElement*& element) override {
    element = nullptr;
    QORISpecObject_var member;
    HRESULT status = Find(index, member);
    return status ? status : scripts::HandOut<ZALVOGeometricElement>(member, element);
  }

 private:
  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmPartGeomElementsImpl, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMmPartGeomElementsImpl, ZALVOGeometricElements)
