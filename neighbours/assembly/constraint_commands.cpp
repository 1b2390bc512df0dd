// Constrain what is selected in a product: "FixComponent" every component, "Coincidence" two elements of two.
#include <functional>
#include <memory>
#include <vector>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/element_comparison.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "commands/agents/selection_request.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/all_or_nothing.h"
#include "commands/history/turn.h"
#include "commands/selection/QORCSO.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/records/catalogs.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "neighbours/assembly/QORIUsrCstFactory.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/commands/shapes.h"
#include "products/QORIAProduct.h"
#include "products/QORIUIComponent.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace neighbours {
// What was selected on a component of the product that people work in.
struct PickedInProduct {
  QORPathElement_var path;
  QORIProduct_var component;
};

static std::vector<PickedInProduct> ListPicked() {
  std::vector<PickedInProduct> picked;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl());
    QORIProduct_var component = path ? qor::Take(path->SearchObject(QORIUIComponent::ClassName())) : nullptr;
    if (component) picked.push_back({path, component});
  }
  return picked;
}

// Who picks a round face or edge to put it somewhere means its axis, of a ball the centre.
static QORBaseUnknown_var ElementMeant(QORPathElement& path) {
  const QORBaseUnknown_var picked = path.GetLeafElement();
  const QORListValQORBaseUnknown_var characteristics = ListCharacteristics(picked);
  return characteristics.Size() ? characteristics[characteristics.Size()] : picked;
}

// Assemblies, constraints, parts and bodies have no place of their own that could lie in another.
static bool IsElementOfComponent(QORPathElement& path) {
  const QORBaseUnknown_var component = qor::Take(path.SearchObject(QORIUIComponent::ClassName())),
                           picked = path.GetLeafElement();
  return component && (QORIBRepAccess_var(picked) || QORI2DWFGeometry_var(picked) ||
                       KnownKind(ElementMeant(path)) != QORFeatureType_None);
}

static bool IsOutside(QORPathElement& path) {
  return !path.FindElement(QORFrmEditor::GetCurrentEditor()->GetUIActiveObject().GetLeafElement());
}

static void TellOutside(int selected) {
  const char* which = selected == 1 ? "This does not" : selected == 2 ? "These do not both" : "These do not all";
  qor::TellUser(std::string(which) + " belong to the assembly that you work in.");
}

// Whether nothing can be constrained there. Then people were told: they would not know why they are asked for what they
// have selected, or why nothing takes their clicks. A double click on a component opens that, not the part it shows.
static bool TellNoUse(const QORIProduct_var& active) {
  QORCSO& selection = *QORFrmEditor::GetCurrentEditor()->GetCSO();
  for (int i = 1; i <= selection.GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>(selection[i]->GetImpl());
    if (!path || !IsOutside(*path)) continue;
    TellOutside(selection.GetSize());
    return true;
  }
  const QORIProduct_var father = active->FatherOf();
  if (!father || QORIAProduct_var(active)->ListProducts().Size()) return false;
  const QORUnicodeString names[] = {qor::AliasOf(active), qor::AliasOf(father)};
  qor::TellUser(QORMsgCatalog::BuildMessage("ShapeCommands", "IsOpen", names, 2));
  return true;
}

static QORIProduct_var ActiveProduct() {
  QORIProduct_var active = QORAsmGetUIActivePrd();
  if (!active) RefuseInput("No assembly is being edited.");
  return active;
}

// Whatever comes of it, what was selected has been used: the next constraint begins with new elements.
static void ConstrainSelected(const std::function<void()>& constrain) {
  QORError* refusal = qor::AllOrNothing(constrain);
  QORFrmEditor::GetCurrentEditor()->GetCSO()->Empty();
  if (refusal) qor::Raise(refusal);
}

class QORFixComponentCommand : public QORCommand {
 public:
  QORFixComponentCommand() : QORCommand(nullptr, "FixComponent") {
    RequestDelayedDestruction();
    QORIProduct_var active = ActiveProduct();
    if (TellNoUse(active)) return;
    if (ListPicked().empty())
      qor::RequestSelection("FixComponent", "Select the component that stays where it is", QORIProduct::ClassName());
    else
      ConstrainSelected([&] { Fix(active); });
  }

 private:
  static void Fix(const QORIProduct_var& active) {
    bool isNew = false;
    for (const auto& [path, component] : ListPicked()) {
      if (IsFixedComponent(QORAsmGetBlocOfProd(component))) continue;
      CreateConstraint(AsmFix, GetAsmStartupFactory(active), {ConnectorOf(component, component, active)});
      isNew = true;
    }
    if (!isNew) RefuseInput("What is selected is fixed already.");
  }
};

class QORCoincidenceCommand : public QORCommand {
 public:
  QORCoincidenceCommand() : QORCommand(nullptr, "Coincidence") {
    RequestDelayedDestruction();
    QORIProduct_var active = ActiveProduct();
    if (TellNoUse(active)) return;
    std::vector<PickedInProduct> picked = ListPicked();
    std::erase_if(picked, [](const PickedInProduct& one) { return !IsElementOfComponent(*one.path.operator->()); });
    if (picked.size() < 2) {
      qor::RequestSelection("Coincidence", "Select two elements of two components", QORIProduct::ClassName(), 2,
                            TakeClick);
      return;
    }
    QORICst_var made;
    ConstrainSelected([&] { made = MakeConstraint(picked, active); });
    // The constraint is there and the command over, also when it cannot hold.
    qor::Guarded([&] { UpdateWithNew(active->ReferenceOf(), {made}); });
  }

 private:
  static bool TakeClick(QORPathElement& path, bool isClicked) {
    if (isClicked && IsOutside(path)) TellOutside(1);
    return IsElementOfComponent(path);
  }

  // Whether the elements fit is told by their connectors, which go with a refusal.
  static QORICst_var MakeConstraint(const std::vector<PickedInProduct>& picked, const QORIProduct_var& active) {
    if (picked.size() != 2 || picked[0].component == picked[1].component)
      RefuseInput("Select two elements of two components.");
    QORIConnector_var first = Lead(picked[0], active), second = Lead(picked[1], active);
    if (AreTied(first, second)) RefuseInput("These elements lie in each other already.");
    QORIContainer_var container = GetAsmStartupFactory(active);
    QORListPtrQORMfPossibleCst possible = TestConstraintsType(container, first, second, {AsmOCoincid, AsmCoincidence});
    std::unique_ptr<QORMfPossibleCst> only(possible.Size() ? possible[1] : nullptr);
    const QORICst_var made =
        only ? QORICstFactory_var(container)->CreatePossibleConstraint(only.get(), QORCstVal_Mode_Constrained)
             : nullptr;
    if (!made) RefuseInput("These elements cannot lie in each other.");
    return made;
  }

  static QORIConnector_var Lead(const PickedInProduct& picked, const QORIProduct_var& active) {
    return ConnectorOf(ElementMeant(*picked.path.operator->()),
                       qor::Take(picked.path->SearchObject(QORIProduct::ClassName())), active);
  }

  static bool AreTied(const QORIConnector_var& first, const QORIConnector_var& second) {
    auto leadToOne = [](const QORIConnector_var& one, const QORIConnector_var& other) {
      return one && one->GiveAssociatedConnectable() == other->GiveAssociatedConnectable() &&
             AreElementsEqual(one->GiveReferenceObject(), other->GiveReferenceObject());
    };
    if (!first || !second) return false;
    for (const QORICst_var constraint : ListConstraintsOn(*features::FeatureOf(first)->father)) {
      QORBaseUnknown_var one = constraint->GetElement1(), other = constraint->GetElement2();
      if (!qor::IsInactive(constraint) &&
          ((leadToOne(one, first) && leadToOne(other, second)) || (leadToOne(one, second) && leadToOne(other, first))))
        return true;
    }
    return false;
  }
};
}  // namespace neighbours

using neighbours::QORCoincidenceCommand;
using neighbours::QORFixComponentCommand;
QOR_COMMAND(QORFixComponentCommand)
QOR_COMMAND(QORCoincidenceCommand)
