#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/structure/QORMfProcViewImpl.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIExternalView.h"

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
};
QOR_REGISTER(QORMfShapeProcView, CodeExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeProcView, QORIPrtProceduralView)
QOR_ANSWERS(QORMfShapeProcView, QORIMfProcView)
