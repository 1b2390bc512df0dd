#include "PartDesk/constraint_edit/QORComEdit2D3DConstraint.h"

#include "PartDesk/constraint_edit/QORCstFrame.h"
#include "PartDesk/constraint_edit/QORCstIdentityFrame.h"
#include "PartDesk/constraint_edit/QORPanelEdit2D3DConstraint.h"
#include "PartDesk/constraint_edit/constraint_status.h"
#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartFacets/constraint_vocabulary.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/notifications.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/frame_headers.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "panels/main_window.h"

QOR_COMMAND(QORComEdit2D3DConstraint)
QOR_COMMAND(QORComEdit2DConstraint)
QOR_COMMAND(QORComEdit3DConstraint)
QOR_COMMAND(QORComEditASMConstraint)

using qor::TraceConstraintEdition;

QORComEdit2D3DConstraint::QORComEdit2D3DConstraint(const QORString& name, const QORICst_var& constraint,
                                                   QORPathElement* path, int launchContext)
    : QORComEditGenericConstraint(name, QORCommandShared, constraint, QORICst::ClassId()),
      constraint(constraint),
      path(path),
      launchContext(launchContext) {}

QORComEdit2D3DConstraint::~QORComEdit2D3DConstraint() {
  if (elementAgent) elementAgent->SetFilter(nullptr);  // it lives longer than the filter
}

int QORComEdit2D3DConstraint::Initialize() {
  TraceConstraintEdition("QORComEdit2D3DConstraint::Initialize");
  return 1;
}

int QORComEdit2D3DConstraint::Clean() {
  TraceConstraintEdition("QORComEdit2D3DConstraint::Clean");
  return 1;
}

int QORComEdit2D3DConstraint::ConfigureBehavior() {
  SetBehavior(0x40);
  return 1;
}

// --- States ---

void QORComEdit2D3DConstraint::BuildGraph() {
  Initialize();
  okAgent = NewAgent("_OKAgent");
  cancelAgent = NewAgent("_CancelAgent");
  closeAgent = NewAgent("_CloseAgent");
  reconnectAgent = NewAgent("_ReconnectAgent");
  exitReconnectAgent = NewAgent("_ExitReconnectAgent");
  applyAgent = NewAgent("_ApplyCstAgent");
  if (QORICstReconnect_var service = constraint) elementAgent = service->CreateSelectionAgent();

  GetInitialState();
  QORDialogState *edition = AddDialogState("ConstraintEdition"), *selection = AddDialogState("SelElement");
  for (QORDialogAgent* agent : {okAgent, cancelAgent, closeAgent, applyAgent, reconnectAgent})
    edition->AddDialogAgent(agent);
  if (elementAgent) selection->AddDialogAgent(elementAgent);
  for (QORDialogAgent* agent : {okAgent, cancelAgent, closeAgent, exitReconnectAgent}) selection->AddDialogAgent(agent);
  BuildTransitions(edition, selection);
  ConfigureBehavior();
}

void QORComEdit2D3DConstraint::BuildTransitions(QORDialogState* edition, QORDialogState* selection) {
  using Self = QORComEdit2D3DConstraint;
  QORDialogState* initial = GetInitialState();
  QORDialogCondition refused = OrCondition(IsOutputSetCondition(cancelAgent), IsOutputSetCondition(closeAgent));
  AddTransition(initial, edition, Condition(&Self::IsEditable), Action(&Self::SetPanel));
  AddTransition(initial, nullptr, nullptr, Action(&Self::WhenNotEditable));
  AddTransition(edition, nullptr, IsOutputSetCondition(okAgent), Action(&Self::ExitOnOk));
  AddTransition(edition, GetCancelState(), refused, Action(&Self::ExitOnCancel));
  AddTransition(edition, edition, IsOutputSetCondition(applyAgent), Action(&Self::ApplyCstModif));
  AddTransition(edition, selection, IsOutputSetCondition(reconnectAgent), Action(&Self::OnReconnect));
  AddTransition(selection, edition, IsOutputSetCondition(exitReconnectAgent), Action(&Self::ExitReconnect));
  if (elementAgent) AddTransition(selection, edition, IsOutputSetCondition(elementAgent), Action(&Self::OnNewElement));
  AddTransition(selection, nullptr, IsOutputSetCondition(okAgent), Action(&Self::ExitOnOk));
  AddTransition(selection, GetCancelState(), refused, Action(&Self::ExitOnCancel));
}

// --- Panel ---

int QORComEdit2D3DConstraint::SetPanel(void*) {
  auto* built =
      new QORPanelEdit2D3DConstraint(qor::MainWindow(), this, launchContext, "ConstraintEditor", constraint, path);
  panel = built;
  panel->SetVisibility(QORDialog::Shown);
  panel->SetPowerInputLink(1);
  okAgent->AcceptOnNotify(panel, panel->GetOKNotification());
  cancelAgent->AcceptOnNotify(panel, panel->GetCancelNotification());
  closeAgent->AcceptOnNotify(panel, panel->GetWindowCloseNotification());
  built->Build();
  identity = built->GetIdentityEditor();
  if (identity) ListenToIdentity();
  for (QORDlgFrame* frame : built->GetListOfFrames())
    applyAgent->AcceptOnNotify(frame, QORCstFrmNotification::ClassName());
  return 1;
}

void QORComEdit2D3DConstraint::ListenToIdentity() {
  reconnectAgent->AcceptOnNotify(identity, identity->GetCstReconnectNotification());
  exitReconnectAgent->AcceptOnNotify(identity, identity->GetCstExitReconnectNotification());
  QORICstReconnect_var service = constraint;
  if (!service || !elementAgent) return;
  reconnectFilter.reset(service->CreateReconnectFilter(service->GetProductContext(path)));
  elementAgent->SetFilter(reconnectFilter.get());
}

int QORComEdit2D3DConstraint::ApplyCstModif(void*) {
  if (auto* change = dynamic_cast<QORCstFrmNotification*>(GetLastNotification())) {
    if (auto* frame = dynamic_cast<QORCstFrame*>(change->GetCstFrame())) frame->AcceptConstraintModification();
    UpdateGeometry();
  }
  applyAgent->InitializeAcquisition();
  return 1;
}

// --- Another element ---

int QORComEdit2D3DConstraint::OnReconnect(void*) {
  QORICstReconnect_var service = constraint;
  if (reconnectFilter && identity) service->SetReconnectNumber(reconnectFilter.get(), identity->GetReconnectNumber());
  reconnectAgent->InitializeAcquisition();
  return 1;
}

int QORComEdit2D3DConstraint::ExitReconnect(void*) {
  exitReconnectAgent->InitializeAcquisition();
  return 1;
}

int QORComEdit2D3DConstraint::OnNewElement(void*) {
  QORBaseUnknown_var element = elementAgent->GetElementValue();
  elementAgent->InitializeAcquisition();
  if (identity) identity->StoreThisSel(element);
  UpdateGeometry();
  return 1;
}

// Another constraint, what people work in, such as the part around an open sketch, or anything else in the tree that
// the constraint cannot hold: that is picked in the panel.
bool QORComEdit2D3DConstraint::LeadsOn(QORPathElement& picked) const {
  QORBaseUnknown_var object = picked.GetLeafElement();
  if (!object || object == constraint) return false;
  if (QORICst_var(object) || QORMMUIServices::UIActivePath().FindElement(object)) return true;
  return QORISpecObject_var(object) && !(elementAgent && elementAgent->IsOfItsKind(&picked));
}

// A double click there gives up what was typed, as only OK makes that last, and goes on with that object.
int QORComEdit2D3DConstraint::AnalyseNotification(QORCommand* from, QORNotification* notification) {
  auto* edition = dynamic_cast<QOREdition*>(notification);
  QORPathElement_var picked = edition ? edition->GetPath() : nullptr;
  if (!panel || !picked || !LeadsOn(*picked.operator->()))
    return QORComEditGenericConstraint::AnalyseNotification(from, notification);
  qor::Turn::Get().WhenGone(this, [picked] { qor::EditObject(*picked.operator->()); });
  panel->GetCancelButton()->UserPress();
  return 0;
}

// --- Selection: the constraint alone, or beside what was selected while a shape is worked in ---

int QORComEdit2D3DConstraint::Activate(QORCommand* from, QORNotification* notification) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (editor && constraint) {
    if (!path) path = SearchInCSO(constraint, editor->GetCSO());
    if (launchContext == FromPart) QORMMUIServices::EmptySO();
    if (path) editor->GetCSO()->AddElement(path);
  }
  return QORComEditGenericConstraint::Activate(from, notification);
}

int QORComEdit2D3DConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (launchContext != FromPart) {
    RemoveCstFromCSO();
  } else if (editor) {
    QORMMUIServices::EmptySO();
    if (path) editor->GetCSO()->AddElement(path);
  }
  return QORComEditGenericConstraint::Cancel(from, notification);
}

// --- In a sketch ---

// A sketch that this command has opened stays its own when it comes back to it.
int QORComEdit2DConstraint::Activate(QORCommand* from, QORNotification* notification) {
  int status = QORComEdit2D3DConstraint::Activate(from, notification);
  if (sketch || !QORI2DConstraint_var(constraint)) return status;
  QORI2DWFGeometry_var element = constraint->GetElement1();
  if (element) sketch = element->GetSketch();
  if (!sketch) return status;
  wasOpen = sketch->IsOpen();
  if (!wasOpen)
    sketch->Open();
  else if (!workedBefore.FindElement(sketch->GetImpl()))
    LeaveSketchAtEnd();
  return status;
}

// The way to the constraint has led into its sketch, where the user did not work. When he goes on there with another
// command, the sketch is entered anew: what was undone at the end has hidden it.
void QORComEdit2DConstraint::LeaveSketchAtEnd() {
  QORFrmEditor* editor = QORMMUIServices::Editor();
  qor::Turn::Get().WhenGone(this, [editor, before = workedBefore] {
    if (editor != QORMMUIServices::Editor()) return;
    QORPathElement entered = editor->GetUIActiveObject();
    editor->SetActivePath(before);
    if (editor->GetCommands().IsStateCommandAtWork()) editor->SetActivePath(entered);
  });
}

// A sketch whose changes are taken back next would only complain about them. One that was opened for this alone is left
// again, so that the part follows.
int QORComEdit2DConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  int status = QORComEdit2D3DConstraint::Cancel(from, notification);
  if (!sketch) return status;
  if (!wasOpen) sketch->Close(0);
  if (!IsValidated()) return status;
  if (wasOpen)
    sketch->Refresh();
  else
    qor::Turn::Get().WhenGone(this, [left = sketch] { LeaveSketch(left); });
  return status;
}

QORListValQORUnicodeString QORComEdit2DConstraint::GetAttrList(const QORICst_var&) {
  return {QORCstAttr_Type, QORCstAttr_Mode, QORCstAttr_Dimension, QORCstAttr_Side, QORCstAttr_Orientation};
}

// --- In a part ---

int QORComEdit3DConstraint::Activate(QORCommand* from, QORNotification* notification) {
  TraceConstraintEdition("QORComEdit3DConstraint::Activate");
  return QORComEdit2D3DConstraint::Activate(from, notification);
}

int QORComEdit3DConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  TraceConstraintEdition("QORComEdit3DConstraint::Cancel");
  return QORComEdit2D3DConstraint::Cancel(from, notification);
}

// With automatic updates that of the part comes first; it leaves out what only measures the part.
int QORComEdit3DConstraint::UpdateGeometry() {
  for (int withPart : {1, 0})
    if (constraint) new QORPrtUpdateCom(constraint, withPart, 1, 0, QORPrtUpdateCom::RunsAtOnce);  // deletes itself
  return 1;
}

// --- In an assembly ---

int QORComEditASMConstraint::Activate(QORCommand* from, QORNotification* notification) {
  TraceConstraintEdition("QORComEditASMConstraint::Activate");
  return QORComEdit2D3DConstraint::Activate(from, notification);
}

int QORComEditASMConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  TraceConstraintEdition("QORComEditASMConstraint::Cancel");
  return QORComEdit2D3DConstraint::Cancel(from, notification);
}
