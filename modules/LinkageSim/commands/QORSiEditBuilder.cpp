#include "LinkageSim/commands/QORSiEditBuilder.h"

#include "LinkageSim/checks/QORSiMechanismAnalyzer.h"
#include "LinkageSim/checks/SimuTrace.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "neighbours/kinematics/QORISiMechEdition.h"
#include "neighbours/kinematics/mechanisms.h"

QOR_REGISTER(QORSiEditBuilder, Implementation, "Mechanisms")

QORSiEditBuilder::QORSiEditBuilder(const QORBaseUnknown_var& object, int mode)
    : QORStateCommand(QORCommandMode(mode)), object(object) {}

const char* QORSiEditBuilder::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORSiEditBuilder";
}

// A command that its name alone has made has nothing to edit.
void QORSiEditBuilder::BuildGraph() {
  SimuTrace trace(IsA(), "BuildGraph");
  if (!object) return RequestDelayedDestruction();
  panel = MakePanel();
  panel->SetFather(this);
  QORDialogState *first = GetInitialState(GetFirstState()), *next = BuildEnd();
  auto listen = [&](const char* name, QORNotification* notification) {
    auto* agent = new QORDialogAgent(name, 0, QORCommandBeside);
    agent->AcceptOnNotify(panel, notification);
    first->AddDialogAgent(agent);
    return IsOutputSetCondition(agent);
  };
  AddTransition(first, nullptr, listen("AgentCancel", panel->GetCancelNotification()),
                Action(&QORSiEditBuilder::evt_CancelOrClose));
  AddTransition(first, nullptr, listen("AgentClose", panel->GetWindowCloseNotification()),
                Action(&QORSiEditBuilder::evt_CancelOrClose));
  AddTransition(first, next, listen("AgentOk", panel->GetOKNotification()), Action(&QORSiEditBuilder::evt_Ok));
}

int QORSiEditBuilder::Activate(QORCommand*, QORNotification*) {
  SimuTrace trace(IsA(), "Activate");
  if (panel) panel->SetVisibility(QORDialog::Shown);
  return 0;
}

int QORSiEditBuilder::Desactivate(QORCommand*, QORNotification*) {
  SimuTrace trace(IsA(), "Desactivate");
  if (panel) panel->SetVisibility(QORDialog::Hidden);
  return 0;
}

void QORSiEditBuilder::Clean() {
  SimuTrace trace(IsA(), "Clean");
  if (!panel) return;
  panel->SetFather(nullptr);
  panel->RequestDelayedDestruction();
  panel = nullptr;
}

int QORSiEditBuilder::Cancel(QORCommand*, QORNotification*) {
  SimuTrace trace(IsA(), "Cancel");
  Clean();
  QORSiMuExitCommand();
  return 0;
}

unsigned char QORSiEditBuilder::evt_Ok(void*) {
  SimuTrace trace(IsA(), "evt_Ok");
  QORIAlias_var named = object;
  QORUnicodeString name = panel->GetEnteredName();
  if (named && !name.IsEmpty()) named->SetAlias(name);
  QORSiMuModifSpecEvent(object);
  return 1;
}

// ---- mechanisms and commands

class QORSiEditMechBuilder : public QORSiEditBuilder {
  QOR_CLASS(QORSiEditMechBuilder, QORSiEditBuilder)

  QORSiEditMechBuilder() : QORSiEditBuilder(nullptr, QORCommandExclusive) {}

  explicit QORSiEditMechBuilder(QORISiMechanism_var& mechanism) : QORSiEditBuilder(mechanism, QORSiMuInitCommand()) {}

 protected:
  QORSiEditPanel* MakePanel() override { return new QORSiEditMechPanel(object); }
};
QOR_REGISTER(QORSiEditMechBuilder, Implementation, "Mechanisms")
QOR_COMMAND(QORSiEditMechBuilder)

class QORSiEditCmdBuilder : public QORSiEditBuilder {
  QOR_CLASS(QORSiEditCmdBuilder, QORSiEditBuilder)

  QORSiEditCmdBuilder() : QORSiEditBuilder(nullptr, QORCommandExclusive) {}

  explicit QORSiEditCmdBuilder(QORISiCmd_var& command) : QORSiEditBuilder(command, InitKinCommand()) {}

 protected:
  QORSiEditPanel* MakePanel() override { return new QORSiEditCmdPanel(object); }
};
QOR_REGISTER(QORSiEditCmdBuilder, Implementation, "Mechanisms")
QOR_COMMAND(QORSiEditCmdBuilder)

// ---- joints

class QORSiEditJointBuilder : public QORSiEditBuilder {
  QOR_CLASS(QORSiEditJointBuilder, QORSiEditBuilder)

  QORSiEditJointBuilder() : QORSiEditBuilder(nullptr, QORCommandExclusive) {}

  explicit QORSiEditJointBuilder(QORISiJoint_var& joint) : QORSiEditBuilder(joint, InitKinCommand()) {}

  void BuildGraph() override;
  int Cancel(QORCommand* from, QORNotification*) override;

 protected:
  QORSiEditPanel* MakePanel() override { return new QORSiEditJointPanel(object); }

  const char* GetFirstState() const override { return "InitialState"; }

  QORDialogState* BuildEnd() override;
  unsigned char evt_Ok(void*) override;

 private:
  QORISiCmd_var FollowChoice(const QORISiMechanism_var& mechanism, QORSiKiCmdType type, int isWanted);
  unsigned char PanelToDisplay(void*);
  unsigned char DisplayPanel(void*);

  void evt_OkOrCancelWngPanel(const char*, void*, QORNotification*, void*, long) { RequestDelayedDestruction(); }

  void ShowParts();

  QORISiCmd_var angle, length;  // created by this edition
  QORSiMechanismAnalyzer* analyzer = nullptr;
  long subscription = 0;
};
QOR_REGISTER(QORSiEditJointBuilder, Implementation, "Mechanisms")
QOR_COMMAND(QORSiEditJointBuilder)

void QORSiEditJointBuilder::BuildGraph() {
  QORSiEditBuilder::BuildGraph();
  if (object) ShowParts();
}

QORDialogState* QORSiEditJointBuilder::BuildEnd() {
  analyzer = new QORSiMechanismAnalyzer;
  analyzer->SetFather(this);
  subscription = AddCallback<QORSiEditJointBuilder>(QORBaseUnknown_var(qor::Unknown(analyzer)),
                                                    QORSiMechanismAnalyzer::OK_WARNING_PANEL(),
                                                    &QORSiEditJointBuilder::evt_OkOrCancelWngPanel);
  QORDialogState *changed = AddDialogState("PromptOkButton"), *told = AddDialogState("PromptPanel");
  AddTransition(changed, told, Condition(&QORSiEditJointBuilder::PanelToDisplay),
                Action(&QORSiEditJointBuilder::DisplayPanel));
  AddTransition(changed, nullptr, NotCondition(Condition(&QORSiEditJointBuilder::PanelToDisplay)));
  return changed;
}

void QORSiEditJointBuilder::ShowParts() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORISiJoint_var joint = object;
  if (!editor) return;
  for (QORXSO* set : {static_cast<QORXSO*>(editor->GetCSO()), static_cast<QORXSO*>(editor->GetHSO())}) {
    set->Empty(0);
    for (const QORISiLink_var& part : {joint->GetPart1(), joint->GetPart2()}) {
      if (!part) continue;
      QORPathElement_var path = qor::Take(new QORPathElement);
      for (QORIProduct_var step = part; step; step = step->FatherOf()) path->AddFatherElement(step);
      set->AddElement(path, 0);
    }
    set->DispatchChange();
  }
}

int QORSiEditJointBuilder::Cancel(QORCommand* from, QORNotification* notification) {
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor())
    for (QORXSO* set : {static_cast<QORXSO*>(editor->GetCSO()), static_cast<QORXSO*>(editor->GetHSO()),
                        static_cast<QORXSO*>(editor->GetPSO())})
      set->Empty();
  if (analyzer) {
    RemoveCallback(QORBaseUnknown_var(qor::Unknown(analyzer)), subscription);
    analyzer->RequestDelayedDestruction();
    analyzer = nullptr;
  }
  return QORSiEditBuilder::Cancel(from, notification);
}

// Makes the command that is wanted and missing, or removes the one that isn't wanted any more. Answers a new one.
QORISiCmd_var QORSiEditJointBuilder::FollowChoice(const QORISiMechanism_var& mechanism, QORSiKiCmdType type,
                                                  int isWanted) {
  QORISiCmd_var known = GetCmd(object, type);
  if (isWanted && !known) return QORISiMechEdition_var(mechanism)->AddCommand("", object, type);
  if (!isWanted) RemoveCommand(mechanism, known);
  return nullptr;
}

unsigned char QORSiEditJointBuilder::evt_Ok(void* data) {
  QORSiKiJointType type = QORISiJoint_var(object)->GetType();
  auto* choices = static_cast<QORSiEditJointPanel*>(panel.Get());
  if (QORISiMechanism_var mechanism = GetFatherMechanism(object)) {
    analyzer->GetInfoBeforeCreation(mechanism);
    if (type == QORSiKiRevolute || type == QORSiKiActuator)
      angle = FollowChoice(mechanism, QORSiKiAngle, choices->AngleCommand());
    if (type == QORSiKiPrismatic || type == QORSiKiActuator)
      length = FollowChoice(mechanism, QORSiKiLength, choices->LengthCommand());
  }
  return QORSiEditBuilder::evt_Ok(data);
}

unsigned char QORSiEditJointBuilder::PanelToDisplay(void*) { return analyzer->GetStatus(nullptr, angle, length, 0); }

unsigned char QORSiEditJointBuilder::DisplayPanel(void*) {
  SimuTrace trace(IsA(), "DisplayPanel");
  Clean();
  analyzer->DisplayPanel();
  return 1;
}

// ---- what a double click starts

template <class Builder, class I>
class QORSiEditExtension : public QORExtIEdit {
 public:
  QORCommand* Activate(QORPathElement*) override {
    qor::Var<I> object = GetImpl();
    auto* command = new (std::nothrow) Builder(object);
    if (command) DeactivateOnEnd(command);
    return command;
  }
};

class QORSiMech_Edit : public QORSiEditExtension<QORSiEditMechBuilder, QORISiMechanism> {
  QOR_CLASS(QORSiMech_Edit, QORExtIEdit)
};
QOR_REGISTER(QORSiMech_Edit, DataExtension, "Mechanisms", "MechanismFeat")
QOR_ANSWERS(QORSiMech_Edit, QORIEdit)

class QORSiJoint_Edit : public QORSiEditExtension<QORSiEditJointBuilder, QORISiJoint> {
  QOR_CLASS(QORSiJoint_Edit, QORExtIEdit)
};
QOR_REGISTER(QORSiJoint_Edit, DataExtension, "Mechanisms", "Joint")
QOR_ANSWERS(QORSiJoint_Edit, QORIEdit)

class QORSiCmd_Edit : public QORSiEditExtension<QORSiEditCmdBuilder, QORISiCmd> {
  QOR_CLASS(QORSiCmd_Edit, QORExtIEdit)
};
QOR_REGISTER(QORSiCmd_Edit, DataExtension, "Mechanisms", "Command")
QOR_ANSWERS(QORSiCmd_Edit, QORIEdit)
