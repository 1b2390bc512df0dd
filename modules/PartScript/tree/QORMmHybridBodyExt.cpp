// A geometrical set in scripts.
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOGeometricElements.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOHybridBody.h"
#include "PartFacets/interfaces/ZALVOHybridShapes.h"
#include "PartFacets/interfaces/ZALVOSketches.h"
#include "PartScript/tree/TreeObject.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORISketch.h"

class QORMmHybridBodyExt : public scripts::TreeObject<ZALVOHybridBody, ZALVOHybridBodies, QORIGenTrac> {
  QOR_CLASS(QORMmHybridBodyExt, QORBaseObject)

  HRESULT get_GeometricElements(ZALVOGeometricElements*& elements) override {
    return Own("get_GeometricElements", elements);
  }

  HRESULT get_HybridShapes(ZALVOHybridShapes*& shapes) override { return Own("get_HybridShapes", shapes); }

  HRESULT get_Bodies(ZALVOBodies*& bodies) override { return Own("get_Bodies", bodies); }

  HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) override { return Own("get_HybridBodies", sets); }

  HRESULT get_HybridSketches(ZALVOSketches*& sketches) override { return Own("get_HybridSketches", sketches); }

  HRESULT Append(ZALVOBase* object) override;

  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override {
    static constexpr scripts::Getter getters[] = {{"get_GeometricElements", scripts::Is<ZALVOGeometricElements>},
                                                  {"get_Bodies", scripts::Is<ZALVOBodies>},
                                                  {"get_HybridBodies", scripts::Is<ZALVOHybridBodies>},
                                                  {"get_HybridShapes", scripts::Is<ZALVOHybridShapes>},
                                                  {"get_HybridSketches", scripts::Is<ZALVOSketches>}};
    return scripts::TraceGetter(As<ZALVOHybridBody>(), ZALVOHybridBody::ClassName(), getters, object);
  }

 private:
  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmHybridBodyExt, DataExtension, "RidadudovaZavuzaz", "HSXTool")
QOR_ANSWERS(QORMmHybridBodyExt, ZALVOHybridBody)
QOR_ANSWERS(QORMmHybridBodyExt, QORIGenTrac)

HRESULT QORMmHybridBodyExt::Append(ZALVOBase* object) {
  scripts::Trace(scripts::ClassOf(this), "::Append");
  QORIDescendants_var set = GetImpl();
  QORISpecObject_var own = set, appended = QORBaseUnknown_var(object);
  if (!set || !appended) return E_FAIL;
  if (!(appended->GetFeatContainer() == own->GetFeatContainer()))
    return qor::FailCall("another part would lose the object");
  for (QORISpecObject_var owner = appended->GetFather(); owner; owner = owner->GetFather())
    if (QORISketch_var(owner)) return qor::FailCall("what is drawn is lost outside of its sketch");
  if (qor::IsWithin(own, appended)) return qor::FailCall("nothing lies within itself");
  set->AppendChild(appended);
  return S_OK;
}
