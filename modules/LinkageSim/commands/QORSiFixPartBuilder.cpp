// Fixes a component, which stays where it is when the mechanism moves.
#include "LinkageSim/checks/SimuTrace.h"
#include "LinkageSim/commands/QORSiCreationBuilder.h"
#include "LinkageSim/panels/QORSiNewFixPanel.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/QORILinkableObject.h"
#include "neighbours/assembly/QORIUsrCstFactory.h"
#include "neighbours/kinematics/QORISiMechEdition.h"
#include "neighbours/kinematics/mechanisms.h"
#include "products/QORIUIComponent.h"

class QORSiFixPartBuilder : public QORSiCreationBuilder {
  QOR_CLASS(QORSiFixPartBuilder, QORSiCreationBuilder)

  QORSiFixPartBuilder() : QORSiCreationBuilder("CreateFixPart", "QORSiNewFixPanel", "PromptFixCreated") {}

  unsigned char Create(void*) override;

 protected:
  QORDlgDialog* MakePanel() override { return new QORSiNewFixPanel; }

  QORSiCurrentMechFrame* GetMechanismFrame() override { return GetPanel<QORSiNewFixPanel>()->GetMechanismFrame(); }

  // Components can be picked in the whole assembly.
  QORDialogState* BuildSteps(QORDialogState* created) override {
    SetRootProductAsUIActiveObject();
    part = new QORPathElementAgent("PartAgent", QORIUIComponent::ClassName(), QORDialogAgent::PickAndShow);
    QORDialogState* pick = AddWaitingState("PromptSelectPart", part);
    AddTransition(pick, created, IsOutputSetCondition(part), Action(&QORSiFixPartBuilder::Create));
    return pick;
  }

  unsigned char PanelToDisplay(void*) override { return analyzer->GetStatus(nullptr, nullptr, nullptr, 1); }

 private:
  QORPathElementAgent* part = nullptr;
};
QOR_REGISTER(QORSiFixPartBuilder, Implementation, "Mechanisms")
QOR_COMMAND(QORSiFixPartBuilder)

unsigned char QORSiFixPartBuilder::Create(void*) {
  SimuTrace trace("QORSiFixPartBuilder", "Create");
  QORIProduct_var active = QORAsmGetUIActivePrd(), component = QORBaseUnknown_var(part->GetElementValue());
  QORIUsrCstFactory_var factory = GetAsmStartupFactory(active);
  QORILinkableObject_var bloc = QORAsmGetBlocOfProd(component);
  QORICst_var fix = CreateConstraint(AsmFix, factory, {ConnectorOf(bloc, component, QORSiKiServices::GetActivePart())});

  QORISiMechanism_var mechanism = GetMechanismFrame()->GetMechanism();
  analyzer->GetInfoBeforeCreation(mechanism);
  QORISiMechEdition_var(mechanism)->AddFix(fix);
  QORSiMuModifSpecEvent(mechanism);
  SelectAlone(mechanism);
  return 1;
}
