// The collections by which scripts walk through a part: its bodies and geometrical sets, and what these consist of.
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOBody.h"
#include "PartFacets/interfaces/ZALVOConstRadEdgeFillet.h"
#include "PartFacets/interfaces/ZALVOGeometricElements.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOHybridBody.h"
#include "PartFacets/interfaces/ZALVOHybridShape.h"
#include "PartFacets/interfaces/ZALVOHybridShapes.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/interfaces/ZALVOShapes.h"
#include "PartFacets/interfaces/ZALVOVarRadEdgeFillet.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartScript/FeatureCollection.h"
#include "scripting/ZALVOGeometricElement.h"

namespace scripts {
// Bodies and geometrical sets: the only ones that scripts can add to.
template <class Collection, class Tool>
class ToolCollection : public FeatureCollection<Collection, Tool> {
 public:
  HRESULT Item(const VARIANT& index, Tool*& tool) override {
    QORISpecObject_var member;
    HRESULT status = this->Find(index, member);
    return status ? status : HandOut<Tool>(member, tool);
  }

  // At the end of the owner. What is made next goes into it.
  HRESULT Add(Tool*& tool) override {
    Trace("--> ", ClassOf(this), "::Add");
    QORISpecObject_var owner = this->GetImpl();
    QORIMechanicalRootFactory_var factory = owner ? owner->GetFeatContainer() : nullptr;
    QORIDescendants_var children = owner;
    if (!factory || !children) return E_FAIL;
    QORISpecObject_var made = Make(factory, owner, children->GetNumberOfChildren());
    QORIMechanicalFeature_var placed = made;
    QORIPrtManagement_var part = placed ? placed->GetPart() : nullptr;
    if (!part) return E_FAIL;
    part->SetCurrentFeature(made);
    HRESULT status = HandOut<Tool>(made, tool);
    Trace("<-- ", ClassOf(this), "::Add");
    return status;
  }

 private:
  virtual QORISpecObject_var Make(const QORIMechanicalRootFactory_var& factory, const QORISpecObject_var& owner,
                                  int position) const = 0;
};
}  // namespace scripts

class QORMmBodiesImpl : public scripts::ToolCollection<ZALVOBodies, ZALVOBody> {
  QOR_CLASS(QORMmBodiesImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOPart, ZALVOHybridBody>(parent); }

 private:
  QORISpecObject_var Make(const QORIMechanicalRootFactory_var& factory, const QORISpecObject_var& owner,
                          int position) const override {
    return factory->InsertTool("", owner, position);
  }
};
QOR_REGISTER(QORMmBodiesImpl, DataExtension, "RidadudovaZavuzaz", "MechanicalPart", "HSXTool")
QOR_ANSWERS(QORMmBodiesImpl, ZALVOBodies)

class QORMmHybridBodiesImpl : public scripts::ToolCollection<ZALVOHybridBodies, ZALVOHybridBody> {
  QOR_CLASS(QORMmHybridBodiesImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override {
    return GiveOwner<ZALVOPart, ZALVOBody, ZALVOHybridBody>(parent);
  }

 private:
  QORISpecObject_var Make(const QORIMechanicalRootFactory_var& factory, const QORISpecObject_var& owner,
                          int position) const override {
    return factory->InsertHSXTool("", owner, position);
  }
};
QOR_REGISTER(QORMmHybridBodiesImpl, DataExtension, "RidadudovaZavuzaz", "MechanicalPart", "HSXTool", "MechanicalTool")
QOR_ANSWERS(QORMmHybridBodiesImpl, ZALVOHybridBodies)

class QORMmShapesImpl : public scripts::FeatureCollection<ZALVOShapes, ZALVOShape> {
  QOR_CLASS(QORMmShapesImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOBody>(parent) < 0 ? E_FAIL : S_OK; }

  HRESULT Item(const VARIANT& index, ZALVOShape*& shape) override {
    QORISpecObject_var member;
    if (HRESULT status = Find(index, member)) return status;
    return scripts::HandOut<ZALVOConstRadEdgeFillet, ZALVOVarRadEdgeFillet, ZALVOShape>(member, shape);
  }

 private:
  HRESULT ListForEnumeration(QORListValQORISpecObject_var& members) const override { return ListChildren(members); }
};
QOR_REGISTER(QORMmShapesImpl, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMmShapesImpl, ZALVOShapes)

// Elements of geometrical sets may leave their scripting object to another feature.
class QORMmHybridShapesExt : public scripts::FeatureCollection<ZALVOHybridShapes, ZALVOHybridShape> {
  QOR_CLASS(QORMmHybridShapesExt, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOHybridBody>(parent); }

  HRESULT Item(const VARIANT& index, ZALVOBase*& shape) override {
    QORISpecObject_var member;
    if (HRESULT status = Find(index, member)) return status;
    if (scripts::HandOut<ZALVOConstRadEdgeFillet, ZALVOVarRadEdgeFillet>(member, shape) == S_OK) return S_OK;
    return GetZALVOBaseAccessFromSpec(member, &shape);
  }

 private:
  HRESULT ListForEnumeration(QORListValQORISpecObject_var& members) const override { return ListChildren(members); }

  HRESULT Give(const QORISpecObject_var& member, QORBaseDispatch*& item) const override {
    return GetZALVOBaseAccessFromSpec(member, &item);
  }
};
QOR_REGISTER(QORMmHybridShapesExt, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMmHybridShapesExt, ZALVOHybridShapes)

class QORMmHybridBodyGeomEltsImpl
    : public scripts::FeatureCollection<ZALVOGeometricElements, ZALVOGeometricElement, QORIGeometricalElement> {
  QOR_CLASS(QORMmHybridBodyGeomEltsImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOHybridBody>(parent); }

  HRESULT get_Count(long& count) override {
    FeatureCollection::get_Count(count);  // a set that holds nothing has none
    return S_OK;
  }

  HRESULT Item(const VARIANT& index, ZALVOGeometricElement*& element) override {
    element = nullptr;
    QORISpecObject_var member;
    HRESULT status = Find(index, member);
    return status ? status : scripts::HandOut<ZALVOGeometricElement>(member, element);
  }

 private:
  HRESULT ListNamed(QORListValQORISpecObject_var& members) const override { return List(members); }
};
QOR_REGISTER(QORMmHybridBodyGeomEltsImpl, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMmHybridBodyGeomEltsImpl, ZALVOGeometricElements)
