#include "LinkageSim/commands/QORSiJointBuilder.h"

#include "LinkageSim/checks/SimuTrace.h"
#include "LinkageSim/panels/QORSiNewJointPanel.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/QORHistory.h"
#include "commands/history/turn.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/kinematics/QORISiMechEdition.h"
#include "neighbours/kinematics/mechanisms.h"
#include "system/errors.h"

QOR_REGISTER(QORSiJointBuilder, Implementation, "Mechanisms")

QORSiJointBuilder::QORSiJointBuilder(const JointKind& kind)
    : QORSiCreationBuilder(kind.header, "QORSiNewJointPanel", "PromptJntCreated"), kind(kind) {}

// ---- the graph

QORDlgDialog* QORSiJointBuilder::MakePanel() {
  auto* panel = new QORSiNewJointPanel(kind.type);
  panel->GetOKButton()->SetSensitivity(QORDialog::Insensitive);
  return panel;
}

QORSiCurrentMechFrame* QORSiJointBuilder::GetMechanismFrame() {
  return GetPanel<QORSiNewJointPanel>()->GetMechanismFrame();
}

QORDialogState* QORSiJointBuilder::BuildSteps(QORDialogState* created) {
  filter = std::make_unique<QORSiKinFilter>();
  std::vector<QORDialogState*> states;
  for (const JointPick& pick : kind.picks) {
    auto* agent = new QORSelectPathAgent(pick.agent);
    agent->SetElementType(pick.element);
    agent->SetPrompt(pick.prompt);
    agent->SetBehavior(QORDialogAgent::PickAndShow);
    agent->SetFilter(filter.get());
    agents.push_back(agent);
    states.push_back(AddWaitingState(pick.message, agent));
  }
  auto* panel = GetPanel<QORSiNewJointPanel>();
  auto* accepted = new QORDialogAgent("AgentOK", 0, QORCommandBeside);
  accepted->AcceptOnNotify(panel, panel->GetOKNotification());
  states.push_back(AddWaitingState("PromptPressOk", accepted));
  for (size_t i = 0; i < agents.size(); ++i)
    AddTransition(states[i], states[i + 1], IsOutputSetCondition(agents[i]),
                  Action(&QORSiJointBuilder::NextSelection, &QORSiJointBuilder::PreviousSelection,
                         &QORSiJointBuilder::NextSelection));
  AddTransition(states.back(), created, IsOutputSetCondition(accepted), Action(&QORSiJointBuilder::Create));
  return states[0];
}

// ---- choices

void QORSiJointBuilder::MechSelectNotif(QORCommand* from, QORNotification* notification, void* data) {
  QORSiCreationBuilder::MechSelectNotif(from, notification, data);
  QORDlgEditor* name = GetPanel<QORSiNewJointPanel>()->GetNameEditor();
  name->SetSensitivity(QORDialog::Sensitive);
  name->SetText(GenerateJointName(GetMechanismFrame()->GetMechanism()));
}

unsigned char QORSiJointBuilder::UpdateMechanismList(void* data) {
  QORSiCreationBuilder::UpdateMechanismList(data);
  if (count) return 1;
  QORDlgEditor* name = GetPanel<QORSiNewJointPanel>()->GetNameEditor();
  name->SetText("");
  name->SetSensitivity(QORDialog::Insensitive);
  return 1;
}

unsigned char QORSiJointBuilder::NextSelection(void*) {
  SimuTrace trace(IsA(), "NextSelection");
  if (count == int(agents.size())) return 1;
  auto* panel = GetPanel<QORSiNewJointPanel>();
  panel->GetGeometryFrame()->UpdateSelection(count, agents[count]);
  ++count;
  if (count == int(agents.size())) panel->GetOKButton()->SetSensitivity(QORDialog::Sensitive);
  return 1;
}

unsigned char QORSiJointBuilder::PreviousSelection(void*) {
  SimuTrace trace(IsA(), "PreviousSelection");
  if (!count) return 1;
  auto* panel = GetPanel<QORSiNewJointPanel>();
  panel->GetGeometryFrame()->UpdateSelection(--count, nullptr);
  panel->GetOKButton()->SetSensitivity(QORDialog::Insensitive);
  return 1;
}

// ---- the joint

QORIProduct_var QORSiJointBuilder::ProductOf(int pick) const {
  QORPathElement* path = agents[pick]->GetValue();
  return path ? qor::Take(path->SearchObject(QORIProduct::ClassName())) : nullptr;
}

// The planes were picked in the other order than the lines.
bool QORSiJointBuilder::Inverse() const {
  SimuTrace trace(IsA(), "Inverse");
  for (QORSelectPathAgent* agent : agents)
    if (!agent->GetValue()) return false;
  return agents.size() == 4 && ProductOf(0) == ProductOf(3) && ProductOf(1) == ProductOf(2);
}

QORListValQORBaseUnknown_var QORSiJointBuilder::MakeConnectors() const {
  std::vector<int> order;
  for (int i = 0; i < int(agents.size()); ++i) order.push_back(i);
  if (Inverse()) std::swap(order[2], order[3]);
  QORListValQORBaseUnknown_var connectors;
  for (int pick : order)
    connectors.Append(ConnectorOf(QORBaseUnknown_var(agents[pick]->GetElementValue()), ProductOf(pick),
                                  QORSiKiServices::GetActivePart()));
  return connectors;
}

void QORSiJointBuilder::Join(const QORISiMechanism_var& mechanism) {
  if (kind.countsJoint) analyzer->GetInfoBeforeCreation(mechanism);
  QORListValQORBaseUnknown_var constraints;
  if (kind.type != QORSiKiRigid) {
    QORListValQORBaseUnknown_var connectors = MakeConnectors();
    if (!analyzer->PossibleToCreateJoint(kind.type, connectors)) return;
    if (CreateCstForJoint(kind.type, connectors, constraints, 1)) return analyzer->SetImpossible();
  }
  auto* panel = GetPanel<QORSiNewJointPanel>();
  QORISiMechEdition_var edition = mechanism;
  QORIProduct_var first = ProductOf(0), second = ProductOf(1);
  joint = edition->AddJoint(panel->GetNameEditor()->GetText().Strip(), kind.type, constraints, first, second, 1);
  if (!kind.countsJoint) analyzer->GetInfoBeforeCreation(mechanism);
  if (panel->AngleCommand()) angle = edition->AddCommand("", joint, QORSiKiAngle);
  if (panel->LengthCommand()) length = edition->AddCommand("", joint, QORSiKiLength);
  QORSiKiServices::RemoveOfDressup(mechanism, {FindChildOfRoot(first), FindChildOfRoot(second)});
  SelectAlone(mechanism);
}

// When the joint cannot be made, all that was done for it is taken back, also what moved.
unsigned char QORSiJointBuilder::Create(void*) {
  SimuTrace trace(IsA(), "Create");
  SetRootProductAsUIActiveObject();
  QORISiMechanism_var mechanism = GetMechanismFrame()->GetMechanism();
  analyzer->SetMechanism(mechanism);

  QORHistory& history = QORFrmEditor::GetCurrentEditor()->GetHistory();
  QORHistory::Transactions earlier = history.Take();
  QORError* error = qor::Guard([&] { Join(mechanism); });
  if (error) {
    qor::TellUser(error->GetNLSMessage());  // the notice says only that there is no joint; the cause may lie elsewhere
    analyzer->SetImpossible();
  }
  Flush(error);
  if (!analyzer->IsPossible()) {
    joint = nullptr;
    angle = length = nullptr;
    history.TakeBack(history.Take());
  }
  history.GiveBack(earlier);
  return 1;
}

unsigned char QORSiJointBuilder::PanelToDisplay(void*) { return analyzer->GetStatus(joint, angle, length, 0); }
