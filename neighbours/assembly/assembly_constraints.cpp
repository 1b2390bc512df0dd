#include "neighbours/assembly/assembly_constraints.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/constraints/making/QORMfCstFactory.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfPlane.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/all_or_nothing.h"
#include "features/LifeCycleObject.h"
#include "features/QORICatalogManager.h"
#include "features/QORILinkableObject.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/notices/notices.h"
#include "features/startups.h"
#include "neighbours/assembly/QORIUsrCstFactory.h"
#include "neighbours/assembly/carriers.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "products/successors.h"
#include "system/errors.h"

using neighbours::AsmConstraint;

// --- Making ---

class QORAsmCstFactory : public qor::Answers<QORMfCstFactory, QORIUsrCstFactory> {
  QOR_CLASS(QORAsmCstFactory, QORMfCstFactory)
  QORICst_var CreateUsrCst(AsmCstType type, const QORListValQORBaseUnknown_var& connectors) override;

 protected:
  QORICst_var InstanciateCstSpec(const Plan&) const override {
    QORISpecObject_var startUp =
        FindStartUp(QORISpecObject::ClassName(), MfConstraintASM, MfConstraintASM, GetCstContainer());
    QORISpecObject_var constraint = qor::Take(startUp->Instanciate("", GetCstContainer(), 0));
    constraint->AddAttribute("elts", tk_list, tk_specobject, sp_NEUTRAL);
    return constraint;
  }

  // Below the reference whose components it joins.
  void LinkCst(const QORICst_var& constraint, const Plan& plan) override {
    QORIBloc_var reference = ReferenceAround(plan.elements[0]);
    if (!reference) return;
    for (const QORBaseUnknown_var& element : plan.elements)
      for (const QORBaseUnknown_var& component : qor::MovablesOf(element))
        if (products::Feature* record = products::RecordOf(component)) products::NoteHeld(products::Behind(*record));
    if (plan.IsMeasured()) reference->AddCst(constraint);
    QORISpecObject_var(reference)
        ->AddAttribute("Constraints", tk_list, tk_component, sp_NEUTRAL)
        ->SetSpecObject(constraint);
    QORCreate notice(constraint, reference);
    QORIModelEvents_var(reference)->Dispatch(notice);
    if (QORIRedrawEvent_var trees = reference) trees->Redraw();  // wherever the reference is shown
  }

 private:
  QORIBloc_var ReferenceAround(const QORBaseUnknown_var& element) {
    QORIBloc_var component = BuildBloc(element);
    return component ? component->GetFatherBloc() : nullptr;
  }

  QORICst_var Fix(const QORBaseUnknown_var& component);
};
QOR_REGISTER(QORAsmCstFactory, DataExtension, "QORAssembly", "QORProdCont")
QOR_ANSWERS(QORAsmCstFactory, QORICstFactory)
QOR_ANSWERS(QORAsmCstFactory, QORIUsrCstFactory)

// Nothing moves by that: what was up to date stays so.
QORICst_var QORAsmCstFactory::Fix(const QORBaseUnknown_var& component) {
  QORISpecObject_var reference = ReferenceAround(component);
  bool held = reference && reference->IsUpToDate(nullptr);
  QORICst_var made = CreateStdConstraint(CstType_Reference, component, 0, QORCstVal_Mode_Constrained);
  if (held) reference->Update(nullptr);
  return made;
}

QORICst_var QORAsmCstFactory::CreateUsrCst(AsmCstType type, const QORListValQORBaseUnknown_var& connectors) {
  if (type == AsmFix) return connectors.Size() == 1 ? Fix(connectors[1]) : nullptr;
  if (connectors.Size() != 2) return nullptr;
  QORICst_var made;
  for (QORMfPossibleCst* found : TestConstraintsType(GetCstContainer(), connectors[1], connectors[2], {type})) {
    std::unique_ptr<QORMfPossibleCst> possible(found);
    made = CreatePossibleConstraint(found, QORCstVal_Mode_Constrained);
  }
  return made;
}

QORICst_var CreateConstraint(AsmCstType type, const QORIUsrCstFactory_var& factory,
                             const QORListValQORBaseUnknown_var& connectors) {
  return factory->CreateUsrCst(type, connectors);
}

QORIContainer_var GetAsmStartupFactory(const QORIProduct_var& product) {
  QORISpecObject_var reference = product ? product->ReferenceOf() : nullptr;
  QORIContainer_var container = reference ? reference->GetFeatContainer() : nullptr;
  if (QORICatalogManager_var catalogs = container) catalogs->OpenCatalog("MechMod.feat", QORIContainer::ClassName());
  return container;
}

// --- Possible constraints ---

static QORMathVector NormalOf(const QORBaseUnknown_var& plane) {
  double numbers[6];
  QORFGetBlocMath(plane, QORFeatureType_Plane, numbers);
  return QORMathVector(numbers + 3);
}

// As if its component had never been turned.
static QORMathVector NormalInComponent(const QORIConnector_var& plane) {
  const QORIMovable_var component = qor::MovablesOf(plane).First();
  return component->WorldPlace().Inverse() * NormalOf(plane);
}

// Two faces that look the same way are to go on so. Those that people see standing square to each other come to touch
// from outside instead, and keep to that when one of their components is turned round. A plane of a part has no
// outside: with one of these, the components come to stand alike.
static QORMfPossibleCst* WithSense(const QORMfPossibleCst& found) {
  constexpr double square = 0.2;  // about ten degrees: components are also turned by hand
  const QORIConnector_var first = found.GetElement(1), second = found.GetElement(2);
  auto isOfPart = [](const QORIConnector_var& plane) { return bool(QORIMfPlane_var(plane->GiveReferenceObject())); };
  double cosine = NormalOf(first) * NormalOf(second);
  if (std::abs(cosine) <= square && (isOfPart(first) || isOfPart(second)))
    cosine = NormalInComponent(first) * NormalInComponent(second);
  QORListValQORUnicodeString names, values;
  found.GetAttributes(names, values);
  if (int sense = names.Locate(QORCstAttr_Orientation))
    values.Replace(sense, cosine > square ? QORCstVal_Orient_Same : QORCstVal_Orient_Opposite);
  return new QORMfPossibleCst(first, second, nullptr, found.GetCstData(), found.GetStatus(), names, values,
                              found.GetDistanceOrAngle(), {});
}

QORListPtrQORMfPossibleCst TestConstraintsType(const QORIContainer_var& container, const QORIConnector_var& first,
                                               const QORIConnector_var& second, const QORRawCollint& types) {
  QORListPtrQORMfPossibleCst possible;
  QORFeatureType kinds[] = {KindOfElement(first), KindOfElement(second)};
  bool planes = std::ranges::count(kinds, QORFeatureType_Plane) == 2;
  bool flat = std::ranges::all_of(kinds, [](QORFeatureType kind) {
    return kind == QORFeatureType_Point || kind == QORFeatureType_Line || kind == QORFeatureType_Plane;
  });
  if (!flat || !types.Locate(planes ? AsmOCoincid : AsmCoincidence)) return possible;

  QORICstData_var on = FindStartUp(QORISpecObject::ClassName(), QORCstVal_Type_On, QORCstVal_Type_On, container);
  for (QORMfPossibleCst* found : QORICstAnalyse_var(container)->GivePossibleCst(first, second, nullptr, {on})) {
    std::unique_ptr<QORMfPossibleCst> analysed(found);
    possible.Append(planes ? WithSense(*found)
                           : new QORMfPossibleCst(first, second, nullptr, on, found->GetStatus(), {}, {}, 0, {}));
  }
  return possible;
}

// --- New constraints ---

// On a constraint whose sense was taken from how its planes stood. Whoever sets the sense takes it away.
static constexpr char HasGuessedSense[] = "HasGuessedSense";

void ForgetGuess(const QORICst_var& constraint) { QORIProperty_var(constraint)->delete_property(HasGuessedSense); }

static void Guess(const QORICst_var& constraint, const QORUnicodeString& sense) {
  constraint->SetCstAttrValue(QORCstAttr_Orientation, sense, 1);
  QORIProperty_var(constraint)->define_property(HasGuessedSense, CORBAAny(short(1)));
}

static void NoteGuess(const QORICst_var& constraint) {
  const QORUnicodeString sense = constraint->GetCstAttrValue(QORCstAttr_Orientation);
  if (sense == QORCstVal_Orient_Same || sense == QORCstVal_Orient_Opposite) Guess(constraint, sense);
}

// Guessed senses of the component that is being put somewhere: of the two that the constraint joins, the one that
// others held later.
static std::vector<QORICst_var> ListGuessesAround(const QORICst_var& made, products::Feature& reference) {
  const std::vector<products::Feature*> elements = AsmConstraint(made).elements;
  const std::vector<AsmConstraint> constraints = neighbours::ListInForce(reference);
  const products::Feature *one = elements.front()->father, *other = elements.back()->father;
  auto first = std::ranges::find_if(
      constraints, [&](const AsmConstraint& constraint) { return constraint.Holds(one) != constraint.Holds(other); });
  const products::Feature* newcomer = first != constraints.end() && first->Holds(one) ? other : one;
  std::vector<QORICst_var> guesses;
  for (const AsmConstraint& constraint : constraints)
    if (constraint.Holds(newcomer) && QORIProperty_var(constraint.feature)->is_property_defined(HasGuessedSense))
      guesses.push_back(constraint.feature);
  return guesses;
}

static std::vector<QORMathTransformation> ListTurns(products::Feature& reference) {
  std::vector<QORMathTransformation> turns;
  for (products::Feature* component : products::ComponentsOf(reference))
    turns.emplace_back(products::OwnPlace(*component).GetMatrix(), QORMathVector());
  return turns;
}

// Solves with these senses open, and keeps what comes of it. One component turns over, but no others with it.
static void UpdateWithout(const std::vector<QORICst_var>& guesses, const QORISpecObject_var& assembly) {
  products::Feature& reference = *products::RecordOf(assembly);
  const std::vector<QORMathTransformation> before = ListTurns(reference);
  for (const QORICst_var& guess : guesses) Guess(guess, QORCstVal_Orient_Undefined);
  assembly->Update(nullptr);
  const std::vector<QORMathTransformation> after = ListTurns(reference);
  int turned = 0;
  for (std::size_t i = 0; i < after.size(); ++i) turned += !products::IsSamePlace(before[i], after[i]);
  if (turned > 1) qor::Raise(new QORInputError);
  for (const QORICst_var& guess : guesses) {
    bool same = NormalOf(guess->GetElement1()) * NormalOf(guess->GetElement2()) > 0;
    Guess(guess, same ? QORCstVal_Orient_Same : QORCstVal_Orient_Opposite);
  }
  assembly->Update(nullptr);
}

void UpdateWithNew(const QORISpecObject_var& assembly, const QORListValQORBaseUnknown_var& made) {
  const auto succeeds = [](const std::function<void()>& way) {
    QORError* refusal = qor::AllOrNothing(way);
    Flush(refusal);
    return !refusal;
  };
  for (const QORICst_var constraint : made) NoteGuess(constraint);
  if (succeeds([&] { assembly->Update(nullptr); })) return;
  std::vector<QORICst_var> guesses;
  if (made.Size()) guesses = ListGuessesAround(made[1], *products::RecordOf(assembly));
  if (!guesses.empty() && succeeds([&] { UpdateWithout(guesses, assembly); })) return;
  assembly->Update(nullptr);  // fails once more, and leaves on each constraint what is wrong
}

// --- Ways through the tree ---

QORIConnector_var ConnectorOf(const QORILinkableObject_var& element, const QORIProduct_var& product,
                              const QORIProduct_var& active) {
  products::Feature *shown = products::RecordOf(product), *top = products::RecordOf(active);
  if (!shown || !top) return nullptr;
  QORIProduct_var reached = QORBaseUnknown_var(products::FindBeside(products::ReferenceOf(*top), *shown, *top));
  return reached ? reached->MakeConnector(element, nullptr) : nullptr;
}

QORIBloc_var QORAsmGetBlocOfProd(const QORIProduct_var& product) {
  QORIProduct_var father = product ? product->FatherOf() : nullptr;
  return father ? product->ComponentIn(father->ReferenceOf()) : product;
}

static bool HoldsComponent(const QORICst_var& constraint, const QORIBloc_var& component) {
  QORIMove_var element = constraint->GetCstType() == CstType_Reference ? constraint->GetElement1() : nullptr;
  return element && element->GetMovable().Locate(component) && !qor::IsInactive(constraint);
}

void RemoveFromAssembly(const QORISpecObject_var& member) {
  LifeCycleObject_var life = member;
  if (!life) return;
  QORISpecObject_var father = member->GetFather();
  QORDelete notice(member);
  if (QORIModelEvents_var events = father) events->Dispatch(notice);
  life->remove(0);
}

static int CountFixes(const QORIBloc_var& component) {
  int fixes = 0;
  for (const QORICst_var constraint : neighbours::ListConstraintsOn(*products::RecordOf(component)))
    fixes += HoldsComponent(constraint, component);
  return fixes;
}

bool IsFixedComponent(const QORIBloc_var& component) { return component && CountFixes(component); }

int QORAsmGetActiveFatherFixT(const QORIProduct_var& product, QORIBloc_var& bloc) {
  int fixes = 0;
  QORBaseUnknown_var active = QORAsmGetUIActivePrd();
  bloc = nullptr;
  for (QORIProduct_var step = product; step && (step == product || !(step == active)); step = step->FatherOf()) {
    QORIBloc_var component = QORAsmGetBlocOfProd(step);
    int own = CountFixes(component);
    if (own && !bloc) bloc = component;
    fixes += own;
  }
  return fixes;
}
