#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/structure/QORMfProcViewImpl.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIExternalView.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORICkeParm.h"

class QORMfShapeProcView : public QORMfProcViewImpl {
  QOR_CLASS(QORMfShapeProcView, QORBaseUnknown)

  // What the feature uses from outside, and what its sketches use.
  HRESULT GetImpactedSpecifications(QORListValQORISpecObject_var& features) override {
    QORISpecObject_var self = Self();
    QORListValQORISpecObject_var family, externals;
    if (QORIExternalView_var view = self)
      view->CollectExternalElements(family, externals);
    else
      QORIMechanicalFeature_var(self)->GetExternalSpecifications(family, externals);
    for (const QORIExternalView_var sketch : FavoriteSketches(self)) {
      if (!sketch) continue;
      QORListValQORISpecObject_var known = family, found;
      known.Append(externals);
      known.Append(self);
      sketch->CollectExternalElements(known, found);
      externals.Append(found);
    }
    features.Append(externals);
    return S_OK;
  }

  // What the main body starts with cannot be switched off.
  void InsertInProceduralView(const QORISpecObject_var& destination) override {
    QORMfProcViewImpl::InsertInProceduralView(destination);
    QORISpecAttrAccess_var self = GetImpl();
    QORIPrtPart_var part = GetPart();
    QORIMechanicalTool_var main = part ? part->GetMainTool() : nullptr;
    QORICkeParm_var activity = self->GetSpecObject(QORKeySetMechMod::GetKeyMfSolidGeomActivity(self));
    if (main && activity) activity->SetUserAccess(main->GetFirstShapeFeature() == self ? 0 : 3);
  }
};
QOR_REGISTER(QORMfShapeProcView, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeProcView, QORIPrtProceduralView)
QOR_ANSWERS(QORMfShapeProcView, QORIMfProcView)
