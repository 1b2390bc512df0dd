// Constrain what is selected in a product: "FixComponent" every component, "Coincidence" two elements of two.
#include <memory>

#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/selection/brep_decoding.h"
#include "commands/agents/selection_request.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/all_or_nothing.h"
#include "commands/selection/QORCSO.h"
#include "commands/workshops/factory.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/commands/shapes.h"
#include "products/QORIUIComponent.h"
#include "system/errors.h"

namespace neighbours {
struct PickedInProduct {
  QORIProduct_var component;
  QORIConnector_var connector;
};

// Who picks a round face or edge to put it somewhere means its axis, of a ball the centre.
static QORBaseUnknown_var MeantBy(const QORBaseUnknown_var& picked) {
  QORListValQORBaseUnknown_var characteristics = ListCharacteristics(picked);
  return characteristics.Size() ? characteristics[characteristics.Size()] : picked;
}

static std::vector<PickedInProduct> ReadPicked(const QORIProduct_var& active, bool isWhole) {
  std::vector<PickedInProduct> picked;
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i) {
    auto* path = dynamic_cast<QORPathElement*>((*editor->GetCSO())[i]->GetImpl());
    QORIProduct_var component = path ? qor::Take(path->SearchObject(QORIUIComponent::ClassName())) : nullptr;
    if (!component) continue;
    QORIProduct_var holder = qor::Take(path->SearchObject(QORIProduct::ClassName()));
    QORILinkableObject_var element = isWhole ? QORBaseUnknown_var(component) : MeantBy(path->GetLeafElement());
    picked.push_back({component, ConnectorOf(element, isWhole ? component : holder, active)});
  }
  return picked;
}

static QORIProduct_var ActiveProduct() {
  QORIProduct_var active = QORAsmGetUIActivePrd();
  if (!active) RefuseInput("no product is being edited");
  return active;
}

class QORFixComponentCommand : public QORCommand {
 public:
  QORFixComponentCommand() : QORCommand(nullptr, "FixComponent") {
    RequestDelayedDestruction();
    QORIProduct_var active = ActiveProduct();
    std::vector<PickedInProduct> picked = ReadPicked(active, true);
    if (picked.empty())
      qor::RequestSelection("FixComponent", "Select the component that stays where it is",
                            QORIUIComponent::ClassName());
    for (const PickedInProduct& one : picked) CreateConstraint(AsmFix, GetAsmStartupFactory(active), {one.connector});
  }
};

class QORCoincidenceCommand : public QORCommand {
 public:
  QORCoincidenceCommand() : QORCommand(nullptr, "Coincidence") {
    RequestDelayedDestruction();
    QORIProduct_var active = ActiveProduct();
    if (!QORFrmEditor::GetCurrentEditor()->GetCSO()->GetSize()) {
      qor::RequestSelection("Coincidence", "Select two elements of two components", QORIUIComponent::ClassName(), 2);
      return;
    }
    // Whether the elements fit is told by their connectors, which go with a refusal.
    if (QORError* refusal = qor::AllOrNothing([&] { Tie(active); })) {
      QORFrmEditor::GetCurrentEditor()->GetCSO()->Empty();  // the next try begins with new elements
      qor::Raise(refusal);
    }
    QORISpecObject_var(active->ReferenceOf())->Update(nullptr);
  }

 private:
  static void Tie(const QORIProduct_var& active) {
    std::vector<PickedInProduct> picked = ReadPicked(active, false);
    if (picked.size() != 2 || picked[0].component == picked[1].component)
      RefuseInput("select two elements of two components");
    QORIContainer_var container = GetAsmStartupFactory(active);
    QORListPtrQORMfPossibleCst possible =
        TestConstraintsType(container, picked[0].connector, picked[1].connector, {AsmOCoincid, AsmCoincidence});
    std::unique_ptr<QORMfPossibleCst> only(possible.Size() ? possible[1] : nullptr);
    if (!only || !QORICstFactory_var(container)->CreatePossibleConstraint(only.get(), QORCstVal_Mode_Constrained))
      RefuseInput("these elements cannot lie in each other");
  }
};
}  // namespace neighbours

using neighbours::QORCoincidenceCommand;
using neighbours::QORFixComponentCommand;
QOR_COMMAND(QORFixComponentCommand)
QOR_COMMAND(QORCoincidenceCommand)
