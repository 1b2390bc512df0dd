#include "PartKernel/clipboard/copied_formulas.h"

#include <algorithm>

#include "PartKernel/clipboard/left_out.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"

void AddFormulasOf(QORListValQORBaseUnknown_var& copied) {
  QORListValQORBaseUnknown_var formulas;
  for (const QORBaseUnknown_var& feature : copied)
    for (const QORICkeParm_var parameter : qor::DescendantsOf(feature, QORICkeParm::ClassName()))
      if (QORICkeRelationExp_var formula = parameter->Driver()) formulas.AppendOnce(formula);
  copied.Append(formulas);
}

static bool CanCompute(const QORISpecObject_var& formula) {
  QORISpecAttribute_var inputs = formula->GetAttribute("Inputs");
  for (int i = 1; i <= inputs->Size(); ++i) {
    QORISpecObject_var input = inputs->GetSpecObject(i);
    if (!input || !(QORBaseUnknown_var(input->GetFeatContainer()) == QORBaseUnknown_var(formula->GetFeatContainer())))
      return false;
  }
  return true;
}

// Of two that compute the same, one would only wait for the other to go. What moves still has its original.
static bool HasRival(const QORICkeRelation_var& relation) {
  for (const QORICkeParm_var parameter : relation->Outputs())
    for (const QORICkeRelation_var other : parameter->Relations(QORICkeParm::Writers))
      if (!(other == relation) && other->IsActive() && !qor::CopyTrail::IsLeaving(other)) return relation->IsActive();
  return false;
}

static bool HasSet(const QORISpecObject_var& part) {
  return std::ranges::any_of(qor::ChildrenOf(part), [](auto& child) { return child->IsSubTypeOf("RelationSet"); });
}

// Also those in a pasted set. A part has one for all, where people find them.
static QORListValQORBaseUnknown_var TakeRelations(QORListValQORBaseUnknown_var& pasted,
                                                  const QORISpecObject_var& part) {
  QORListValQORBaseUnknown_var relations;
  for (const QORISpecObject_var feature : QORListValQORBaseUnknown_var(pasted)) {
    bool isSet = feature && feature->IsSubTypeOf("RelationSet");
    if (isSet && part && !HasSet(part)) QORIDescendants_var(part)->AppendChild(feature);
    if (isSet)
      for (const QORISpecObject_var& relation : qor::ChildrenOf(feature)) relations.Append(relation);
    else if (QORICkeRelation_var(feature))
      relations.Append(feature);
    else
      continue;
    pasted.RemoveValue(feature);
  }
  return relations;
}

void PlaceFormulas(QORListValQORBaseUnknown_var& pasted, const QORISpecObject_var& part) {
  QORListValQORUnicodeString left, computed;
  for (const QORICkeRelation_var relation : TakeRelations(pasted, part)) {
    QORISpecObject_var set = QORISpecObject_var(relation)->GetFather();
    bool canCompute = CanCompute(relation), isPlaced = canCompute && !HasRival(relation);
    if (isPlaced) {
      QORKweServices::AddToCurrentRelationSet(relation, part);
    } else {
      for (const QORISpecObject_var parameter : relation->Outputs())
        (canCompute ? computed : left).AppendOnce(qor::AliasOf(parameter->GetFather()));
      LifeCycleObject_var(relation)->remove(0);
    }
    if (set && !qor::ChildrenOf(set).Size()) LifeCycleObject_var(set)->remove(0);
  }
  for (const QORUnicodeString& owner : left) GetLeftOut()("FormulasLeft", owner);
  for (const QORUnicodeString& owner : computed) GetLeftOut()("FormulasKnown", owner);
}

void DropCopiedFormula(const QORISpecObject_var& parameter) {
  QORICkeParm_var copy = parameter;
  if (LifeCycleObject_var formula = copy ? copy->Driver() : nullptr) formula->remove(0);
}
