#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/structure/QORMfProcViewImpl.h"
#include "features/QORIDescendants.h"
#include "features/QORIExternalView.h"

class QORMfOpenFeatureProcView : public QORMfProcViewImpl {
  QOR_CLASS(QORMfOpenFeatureProcView, QORBaseUnknown)

  // The faces, edges and vertices that its elements are made on.
  HRESULT GetImpactedSpecifications(QORListValQORISpecObject_var& features) override {
    for (const QORIDescendants_var child : qor::ChildrenOf(GetImpl(), QORIExternalView::ClassName()))
      if (child) child->GetAllChildren(QORIMfBRep::ClassName(), features);
    return S_OK;
  }
};
QOR_REGISTER(QORMfOpenFeatureProcView, CodeExtension, "RidadudovaZavuzaz", "OpenFeature")
QOR_ANSWERS(QORMfOpenFeatureProcView, QORIPrtProceduralView)
