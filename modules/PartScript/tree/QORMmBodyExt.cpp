// A body in scripts.
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOBody.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOShapes.h"
#include "PartFacets/interfaces/ZALVOSketches.h"
#include "PartScript/tree/TreeObject.h"

class QORMmBodyExt : public scripts::TreeObject<ZALVOBody, ZALVOBodies, QORIGenTrac> {
  QOR_CLASS(QORMmBodyExt, QORBaseObject)

  HRESULT get_Shapes(ZALVOShapes*& shapes) override { return Own("get_Shapes", shapes); }

  HRESULT get_Sketches(ZALVOSketches*& sketches) override { return Own("get_Sketches", sketches); }

  HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) override { return Own("get_HybridBodies", sets); }

  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override {
    static constexpr scripts::Getter getters[] = {{"get_Sketches", scripts::Is<ZALVOSketches>},
                                                  {"get_Shapes", scripts::Is<ZALVOShapes>},
                                                  {"get_HybridBodies", scripts::Is<ZALVOHybridBodies>}};
    return scripts::TraceGetter(As<ZALVOBody>(), ZALVOBody::ClassName(), getters, object);
  }

 private:
  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmBodyExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool")
QOR_ANSWERS(QORMmBodyExt, ZALVOBody)
QOR_ANSWERS(QORMmBodyExt, QORIGenTrac)
