#include "PartDesk/document/old_constraints.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "features/LifeCycleObject.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"

// That level stored diameters as the values of radii. One that a formula computes stays, and the radius follows it.
static void HalveDiameter(const QORICst_var& constraint) {
  constexpr int notAccessible = 0;
  QORICkeParm_var diameter = constraint->GetValue();
  if (!diameter || !diameter->Relations(QORICkeParm::Writers).Size())
    return constraint->SetRealValue(constraint->GetRealValue() / 2);

  QORIContainer_var container = QORISpecObject_var(constraint)->GetFeatContainer();
  QORICkeParmFactory_var parameters = container;
  QORICkeParm_var radius = parameters->MakeLength("", 0);
  constraint->SetValue(radius);
  QORIParmPublisher_var(constraint)->Append(radius);
  radius->SetUserAccess(notAccessible);
  QORICkeRelation_var half = parameters->MakeFormula("", "", radius, {diameter}, "a1/2", nullptr);
  QORKweServices::AddToCurrentRelationSet(half, QORIPrtContainer_var(container)->GetPart());
  half->SetUserAccess(notAccessible);
}

static bool HasTwoElements(const QORICst_var& constraint) {
  return constraint->GetElement1() && constraint->GetElement2();
}

// Sketches lie on their supports without a constraint now.
static bool HoldsSketch(const QORICst_var& constraint) {
  auto isSupport = [&](int i) { return constraint->GetElement(i)->GetImpl()->IsAKindOf("SketchSupport"); };
  return constraint->GetCstType() == CstType_On && HasTwoElements(constraint) && (isSupport(1) || isSupport(2));
}

// Hidden constraints held features in place, which the features do themselves now.
static bool IsHidden(const QORICst_var& constraint) {
  return QORISpecObject_var(constraint)->GetName().ToUtf8().starts_with("HiddenCst") && HasTwoElements(constraint);
}

static void Remove(const QORICst_var& constraint) { LifeCycleObject_var(constraint)->remove(0); }

void ConvertOldConstraints(const QORListValQORBaseUnknown_var& members, const QORListValQORUnicodeString& levels) {
  constexpr int newest = 3;
  if (levels.Size() > newest) return;
  bool isFirstLevel = levels.Size() == 1 && levels[1] == "Part JWR1 WEEK 52 livraison 19 decembre";
  for (const QORICst_var constraint : members) {
    if (!constraint) continue;
    if (IsHidden(constraint)) {
      QORIBloc_var held = constraint->GetElement2();
      Remove(constraint);
      if (held) held->SetFixed(Fixed);
    } else if (isFirstLevel && HoldsSketch(constraint)) {
      Remove(constraint);
    } else if (isFirstLevel && constraint->GetCstType() == CstType_Radius &&
               constraint->GetCstAttrValue(QORCstAttr_Dimension) == QORCstVal_Dimension_x1) {
      HalveDiameter(constraint);
    }
  }
}
