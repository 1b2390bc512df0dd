// The axis systems of a part or geometrical set in scripts.
#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/ZALVOAxisSystem.h"
#include "PartFacets/interfaces/ZALVOAxisSystems.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartScript/FeatureCollection.h"
#include "features/QORIContainer.h"

class QORMmAxisSystemsImpl : public scripts::FeatureCollection<ZALVOAxisSystems, ZALVOAxisSystem> {
  QOR_CLASS(QORMmAxisSystemsImpl, QORBaseCollection)

  HRESULT get_Parent(QORBaseDispatch*& parent) override { return GiveOwner<ZALVOPart>(parent); }

  // One with its origin at 0 and the directions of the part.
  HRESULT Add(ZALVOAxisSystem*& axisSystem) override {
    scripts::Trace("QORMmAxisSystemsImpl::Add");
    QORISpecObject_var owner = GetImpl();
    QORIMf3DAxisSystemFactory_var factory = owner ? owner->GetFeatContainer() : nullptr;
    if (!factory) return E_FAIL;
    QORIMf3DAxisSystem_var made;
    HRESULT status = factory->CreateAxisSystem(QORMathOIJK, made);
    return status ? status : scripts::HandOut<ZALVOAxisSystem>(made, axisSystem);
  }

  HRESULT Item(const VARIANT& index, ZALVOAxisSystem*& axisSystem) override {
    QORISpecObject_var member;
    HRESULT status = Find(index, member);
    return status ? status : scripts::HandOut<ZALVOAxisSystem>(member, axisSystem);
  }

 private:
  HRESULT List(QORListValQORISpecObject_var& members) const override {
    QORIDescendants_var owner = GetImpl();
    if (!owner) return E_FAIL;
    owner->GetDirectChildren(ZALVOAxisSystem::ClassName(), members);
    return S_OK;
  }

  scripts::TracedLife life{ClassName()};
};
QOR_REGISTER(QORMmAxisSystemsImpl, DataExtension, "RidadudovaZavuzaz", "MechanicalPart", "HSXTool")
QOR_ANSWERS(QORMmAxisSystemsImpl, ZALVOAxisSystems)
