#include "PartDesk/constraint_edit/QORComEditDimConstraint.h"

#include "PartDesk/constraint_edit/QORPanelEditDimConstraint.h"
#include "PartDesk/constraint_edit/constraint_status.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/workshops/factory.h"
#include "panels/main_window.h"

QOR_COMMAND(QORComEditDimConstraint)

void QORComEditDimConstraint::BuildGraph() {
  using Self = QORComEditDimConstraint;
  Initialize();
  okAgent = NewAgent("_OKAgent");
  cancelAgent = NewAgent("_CancelAgent");
  QORDialogState *initial = GetInitialState(), *edition = AddDialogState("ConstraintEdition");
  edition->AddDialogAgent(okAgent);
  edition->AddDialogAgent(cancelAgent);
  edition->SetEnterAction(Action(&Self::WhenEnterEditState));
  edition->SetLeaveAction(Action(&Self::WhenLeaveEditState));
  AddTransition(initial, edition, Condition(&Self::IsEditable), Action(&Self::SetPanel));
  AddTransition(initial, nullptr, nullptr, Action(&Self::WhenNotEditable));
  AddTransition(edition, nullptr, IsOutputSetCondition(okAgent), Action(&Self::ExitOnOk));
  AddTransition(edition, GetCancelState(), IsOutputSetCondition(cancelAgent), Action(&Self::ExitOnCancel));
  ConfigureBehavior();
}

int QORComEditDimConstraint::SetPanel(void*) {
  auto* built = new QORPanelEditDimConstraint(qor::MainWindow(), this, "ConstraintEditor", 0, dimension);
  panel = built;
  panel->SetVisibility(QORDialog::Shown);
  panel->SetPowerInputLink(1);
  okAgent->AcceptOnNotify(panel, panel->GetOKNotification());
  cancelAgent->AcceptOnNotify(panel, panel->GetCancelNotification());
  cancelAgent->AcceptOnNotify(panel, panel->GetWindowCloseNotification());
  built->Build();
  return 1;
}

int QORComEditDimConstraint::Activate(QORCommand* from, QORNotification* notification) {
  if (dimension && QORMMUIServices::Editor()) QORMMUIServices::PutIntoCSO(dimension->GetImpl());
  return QORComEditGenericConstraint::Activate(from, notification);
}

int QORComEditDimConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  RemoveCstFromCSO();
  return QORComEditGenericConstraint::Cancel(from, notification);
}

int QORComEditDimConstraint::Initialize() {
  qor::TraceConstraintEdition("QORComEditDimConstraint::Initialize");
  return 1;
}

int QORComEditDimConstraint::Clean() {
  qor::TraceConstraintEdition("QORComEditDimConstraint::Clean");
  return 1;
}

int QORComEditDimConstraint::ConfigureBehavior() {
  SetBehavior(0x40);
  return 1;
}
