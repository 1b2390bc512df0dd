// Finds the constraint between elements that were picked on a part, or makes one that measures.
#include <memory>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORICstRetriever.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/documents/QORExtensionAdapter.h"
#include "products/QORIConnector.h"

// The B-Rep feature of a picked element, which lasts as long as the question about it, unless a constraint keeps it.
// Empty when there is none.
class PickedBRep {
 public:
  PickedBRep(const QORIConnector_var& picked, const QORIContainer_var& features, const QORIContainer_var& container) {
    if (!picked) return;
    std::unique_ptr<QORMathTransformation> place(picked->GiveContext());
    QORListValQORBaseUnknown_var found = picked->Evaluate(QORIFeaturize::ClassName(), place.get());
    if (QORIFeaturize_var selection = found.First()) feature = selection->FeaturizeF(features, container);
  }

  PickedBRep(const PickedBRep&) = delete;

  ~PickedBRep() {
    if (LifeCycleObject_var life = feature) life->remove(0);
  }

  const QORISpecObject_var& Get() const { return feature; }

  QORISpecObject_var GetCarrier() const {
    QORIMfBRep_var selection = feature;
    return selection ? selection->GetSupport() : nullptr;
  }

  // Constraints hold selections of their own, which can choose the same cell.
  bool IsChosenBy(const QORBaseUnknown_var& element) const { return QORFLocateFsur({element}, 1, feature); }

  void Keep() { feature = nullptr; }

 private:
  QORISpecObject_var feature;
};

class QORMfCstRetriever : public qor::Answers<QORExtensionAdapter, QORICstRetriever> {
  QOR_CLASS(QORMfCstRetriever, QORExtensionAdapter)

  QORIDimCst_var FindConstraint(QORISpecObject_var element1, QORISpecObject_var element2, int type) override {
    TracedCall call("FindConstraint", element1, element2);
    return call.Answer(GetConstraint(element1, element2, type, nullptr, false));
  }

  QORIDimCst_var FindConstraint(QORISpecObject_var element, int type) override {
    TracedCall call("FindConstraint", element);
    return call.Answer(GetConstraint(element, type, nullptr, false));
  }

  QORIDimCst_var FindOrCreateConstraint(QORISpecObject_var element1, QORISpecObject_var element2, int type,
                                        QORIContainer_var container) override {
    TracedCall call("FindOrCreateConstraint", element1, element2);
    return call.Answer(GetConstraint(element1, element2, type, container, true));
  }

  QORIDimCst_var FindOrCreateConstraint(QORISpecObject_var element, int type, QORIContainer_var container) override {
    TracedCall call("FindOrCreateConstraint", element);
    return call.Answer(GetConstraint(element, type, container, true));
  }

 private:
  QORIContainer_var Features() const { return QORISpecObject_var(GetImpl())->GetFeatContainer(); }

  QORIDimCst_var GetConstraint(const QORISpecObject_var& element, int type, const QORIContainer_var& container,
                               bool create) const;
  QORIDimCst_var GetConstraint(const QORISpecObject_var& element1, const QORISpecObject_var& element2, int type,
                               const QORIContainer_var& container, bool create) const;
};
QOR_REGISTER(QORMfCstRetriever, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfCstRetriever, QORICstRetriever)

static QORICstRetriever_var NeedRetriever(const QORISpecObject_var& carrier) {
  QORICstRetriever_var retriever = carrier;
  if (!retriever) qor::Raise(new QORMfErrInternalError("Feature does not provide retriever services"));
  return retriever;
}

QORIDimCst_var QORMfCstRetriever::GetConstraint(const QORISpecObject_var& element, int type,
                                                const QORIContainer_var& container, bool create) const {
  PickedBRep picked(element, Features(), container);
  if (!picked.Get()) return nullptr;
  QORICstRetriever_var carrier = NeedRetriever(picked.GetCarrier());
  return create ? carrier->FindOrCreateConstraint(element, type, container) : carrier->FindConstraint(element, type);
}

// The last one that ties the two, in either order. The bloc of the part has all constraints below it.
static QORICst_var SearchCstInBloc(const QORIBloc_var& ofPart, const PickedBRep& first, const PickedBRep& second,
                                   int type) {
  QORICst_var found;
  if (!ofPart || !first.Get() || !second.Get()) return found;
  for (const QORICst_var constraint : ofPart->ListInternalCsts()) {
    if (!constraint || constraint->GetCstType() != type) continue;
    QORBaseUnknown_var element1, element2, element3;
    constraint->GetElements(element1, element2, element3);
    bool ties = (first.IsChosenBy(element1) && second.IsChosenBy(element2)) ||
                (first.IsChosenBy(element2) && second.IsChosenBy(element1));
    if (ties) found = constraint;
  }
  return found;
}

QORIDimCst_var QORMfCstRetriever::GetConstraint(const QORISpecObject_var& element1, const QORISpecObject_var& element2,
                                                int type, const QORIContainer_var& container, bool create) const {
  if (!element1 || !element2) qor::Raise(new QORMfErrInternalError("Element is NULL"));
  PickedBRep picked1(element1, Features(), container), picked2(element2, Features(), container);
  QORISpecObject_var carrier = picked1.GetCarrier();
  bool faces = QORIMfFsur_var(picked1.Get()) && QORIMfFsur_var(picked2.Get());
  QORIDimCst_var found;
  if (faces && carrier == picked2.GetCarrier()) {
    QORICstRetriever_var own = NeedRetriever(carrier);
    found = create ? own->FindOrCreateConstraint(element1, element2, type, container)
                   : own->FindConstraint(element1, element2, type);
  } else {
    found = SearchCstInBloc(GetImpl(), picked1, picked2, type);
  }
  if (found || !create) return found;

  // An update of the part measures between its own features, not between connectors.
  QORISpecObject_var tied1 = picked1.Get() ? picked1.Get() : element1, tied2 = picked2.Get() ? picked2.Get() : element2;
  QORICstFactory_var factory = container ? container : Features();
  QORICst_var made = factory ? factory->CreateStdConstraint(type, tied1, tied2, 0.0, QORCstVal_Mode_Measured) : nullptr;
  if (!made) return nullptr;
  picked1.Keep();
  picked2.Keep();
  made->SetCstMode(CstMode_Undefined);
  return made;
}
