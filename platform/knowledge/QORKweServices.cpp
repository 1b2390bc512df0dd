#include "knowledge/QORKweServices.h"

#include "features/QORISpecObject.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORICkeRelationFactory.h"
#include "knowledge/QORICkeUnit.h"
#include "knowledge/QORIParmPublisher.h"

HRESULT QORKweServices::AddToCurrentRelationSet(const QORICkeRelation_var& relation,
                                                const QORIParmPublisher_var& publisher) {
  if (!relation || !publisher) return E_INVALIDARG;
  QORIParmPublisher_var set;
  QORListValQORISpecObject_var children;
  publisher->GetDirectChildren(QORIParmPublisher::ClassName(), children);
  for (const QORISpecObject_var& child : children)
    if (!set && child->IsSubTypeOf("RelationSet")) set = child;
  if (!set) {
    QORICkeRelationFactory_var factory = QORISpecObject_var(relation)->GetFeatContainer();
    QORISpecObject_var made = factory->MakeRelationSet("");
    publisher->Append(made);
    set = made;
  }
  set->Append(relation);
  return S_OK;
}

double QORKweServices::MKSToModel(double value, const QORICkeMagnitude_var& magnitude) {
  return !magnitude ? value : magnitude->Unit()->FromMKS(value);
}

double QORKweServices::ModelToMKS(double value, const QORICkeMagnitude_var& magnitude) {
  return !magnitude ? value : magnitude->Unit()->ToMKS(value);
}
