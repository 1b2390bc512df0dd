// The update of bodies and geometrical sets, and what their features are and use.
#include <optional>

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/part/QORMfRootAnalysisExt.h"
#include "features/QORIDescendants.h"
#include "features/QORIExternalView.h"
#include "features/journal/Journal.h"

class QORMfBasicToolExt : public QORMfRootAnalysisExt {
  QOR_CLASS(QORMfBasicToolExt, QORMfRootAnalysisExt)
  int Update(QORIDomain_var domain) override;
  void GetFamily(QORListValQORISpecObject_var& family) override;
  void GetExternalSpecifications(QORListValQORISpecObject_var& family,
                                 QORListValQORISpecObject_var& externals) override;
};
QOR_REGISTER(QORMfBasicToolExt, DataExtension, "RidadudovaZavuzaz", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMfBasicToolExt, QORISpecObject)

int QORMfBasicToolExt::Update(QORIDomain_var domain) {
  std::optional<features::Journal::OfUpdate> transaction;
  if (!QORISpecObject_var(GetImpl())->IsUpToDate(nullptr)) transaction.emplace();  // its errors go with the update
  DependOnChildren();
  UnsetUpdateError();
  QORError* error = qor::Guard([&] { QORMfMechanicalFeature::Update(domain); });
  if (auto* failure = dynamic_cast<QORMfErrUpdate*>(error); failure && !failure->IsCycleDetected()) PassOn(failure);
  if (error) qor::Raise(error);
  return 0;
}

void QORMfBasicToolExt::GetFamily(QORListValQORISpecObject_var& family) {
  QORListValQORISpecObject_var children = qor::ChildrenOf(GetImpl());
  family.Append(children);
  for (const QORISpecObject_var& child : children)
    if (QORIMechanicalFeature_var feature = child) feature->GetFamily(family);
}

void QORMfBasicToolExt::GetExternalSpecifications(QORListValQORISpecObject_var& family,
                                                  QORListValQORISpecObject_var& externals) {
  QORListValQORISpecObject_var own;
  GetFamily(own);
  family.Append(own);
  for (const QORISpecObject_var& member : own) {
    QORListValQORISpecObject_var its;
    if (QORIExternalView_var view = member)
      view->CollectExternalElements(family, its);
    else if (QORIMechanicalFeature_var feature = member)
      feature->GetExternalSpecifications(family, its);
    externals.Append(its);
  }
  externals.RemoveDuplicates();
}
