#include "PartKernel/clipboard/copied_formulas.h"

#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/documents/links.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"
#include "system/catalogs.h"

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

void PlaceFormulas(QORListValQORBaseUnknown_var& pasted, const QORISpecObject_var& part) {
  QORListValQORUnicodeString left;
  for (const QORICkeRelationExp_var formula : QORListValQORBaseUnknown_var(pasted)) {
    if (!formula) continue;
    pasted.RemoveValue(formula);
    if (CanCompute(formula)) {
      QORKweServices::AddToCurrentRelationSet(formula, part);
      continue;
    }
    for (const QORISpecObject_var parameter : formula->Outputs()) left.AppendOnce(qor::AliasOf(parameter->GetFather()));
    LifeCycleObject_var(formula)->remove(0);
  }
  QORUnicodeString names;
  for (const QORUnicodeString& name : left) names += (names.IsEmpty() ? "" : ", ") + name;
  if (left.Size() && features::tellUser)
    features::tellUser(QORMsgCatalog::BuildMessage("MechModNLS", "FormulasLeft", &names, 1));
}

void DropCopiedFormula(const QORISpecObject_var& parameter) {
  QORICkeParm_var copy = parameter;
  if (LifeCycleObject_var formula = copy ? copy->Driver() : nullptr) formula->remove(0);
}
