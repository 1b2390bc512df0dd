#include "BondDesk/panels/QORComGenericConstraintPanel.h"

#include "BondDesk/commands/constraint_log.h"
#include "BondDesk/services/dialog_reports.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"

using PanelCommand = QORComGenericConstraintPanel;

QORComGenericConstraintPanel::QORComGenericConstraintPanel(const QORString& name, QORCommandMode mode)
    : QORStateCommand(name, 0, mode) {}

QORComGenericConstraintPanel::~QORComGenericConstraintPanel() {
  if (_Panel) _Panel->RequestDelayedDestruction();
}

void QORComGenericConstraintPanel::Trace(const char* operation, const char* text) const {
  qor::TraceDialog(*this, operation, text);
}

const char* QORComGenericConstraintPanel::GetResourceFilename(int level) {
  return level == 0 ? "BondDesk" : QORDialogAgent::GetResourceFilename(level - 1);
}

int QORComGenericConstraintPanel::IsOtherResourceFile(int level) { return level == 0; }

// The elements were selected before the command started: no state waits for them.
void QORComGenericConstraintPanel::BuildGraph() {
  Trace("BuildGraph");
  Initialize();
  _Elements->SetFather(this);
  auto agent = [&](const char* suffix) { return new QORDialogAgent(GetName() + suffix, 0, QORCommandBeside); };
  _OK = agent("_OK");
  _Cancel = agent("_Cancel");
  _Close = agent("_Close");
  QORDialogState *initial = GetInitialState(""), *decision = AddDialogState(""), *choice = AddDialogState("Choice"),
                 *cancelled = GetCancelState();
  for (QORDialogAgent* button : {_OK, _Cancel, _Close}) choice->AddDialogAgent(button);

  AddTransition(initial, decision, IsOutputSetCondition(_Elements), Action(&PanelCommand::SetCstPanel));
  AddTransition(initial, cancelled, nullptr, Action(&PanelCommand::WhenNoElementInCSO));
  AddTransition(decision, choice, Condition(&PanelCommand::IsAConstraintFound), Action(&PanelCommand::DisplayPanel));
  AddTransition(decision, cancelled, nullptr, Action(&PanelCommand::WhenNoConstraintFound));
  AddTransition(choice, nullptr, IsOutputSetCondition(_OK), Action(&PanelCommand::NoUndoAtEnd));
  AddTransition(choice, cancelled, OrCondition(IsOutputSetCondition(_Cancel), IsOutputSetCondition(_Close)));
  ConfigureBehavior();
}

void QORComGenericConstraintPanel::ShowPanel(QORGenericAutoCstView* made) {
  _Panel = made;
  _Panel->Initialize();
  _OK->AcceptOnNotify(_Panel, _Panel->GetOKNotification());
  _Cancel->AcceptOnNotify(_Panel, _Panel->GetCancelNotification());
  _Close->AcceptOnNotify(_Panel, _Panel->GetWindowCloseNotification());
}

// ---- from the start to the end

void QORComGenericConstraintPanel::SetPanelSensitivity(int sensitivity) {
  if (!_Panel) return;
  _Panel->SetSensitivity(sensitivity);
  _Panel->GetOKButton()->SetSensitivity(sensitivity);
  _Panel->GetCancelButton()->SetSensitivity(sensitivity);
}

int QORComGenericConstraintPanel::Activate(QORCommand*, QORNotification*) {
  Trace("Activate");
  if (_Deactivated) {
    SetPanelSensitivity(QORDialog::Sensitive);
    _Deactivated = 0;
    return 0;
  }
  _Element1 = _Element2 = _Element3 = nullptr;
  _UndoAtEnd = 1;
  ExecuteUndoAtEnd();
  for (auto* types : {&_ProposedTypes, &_ExistingTypes, &_CheckedTypes, &_UncheckedTypes}) types->RemoveAll();
  return 0;
}

int QORComGenericConstraintPanel::Desactivate(QORCommand*, QORNotification*) {
  Trace("Desactivate");
  _Deactivated = 1;
  SetPanelSensitivity(QORDialog::Insensitive);
  return 0;
}

// What was made and stays goes into the log.
int QORComGenericConstraintPanel::Cancel(QORCommand*, QORNotification*) {
  Trace("Cancel", _UndoAtEnd ? "all is undone" : "what was made stays");
  if (_Panel && !_UndoAtEnd)
    for (const QORBaseUnknown_var& constraint : _Panel->ListNewConstraints())
      JournalCstCreation(constraint, LogAttributes | LogValue);
  for (auto* types : {&_ProposedTypes, &_ExistingTypes, &_CheckedTypes, &_UncheckedTypes}) types->RemoveAll();
  return 0;
}

unsigned char QORComGenericConstraintPanel::NoUndoAtEnd(void* data) {
  Trace("NoUndoAtEnd");
  _UndoAtEnd = 0;
  return QORStateCommand::NoUndoAtEnd(data);
}

// ---- the elements and their constraints

unsigned char QORComGenericConstraintPanel::SetCstPanel(void*) {
  Trace("SetCstPanel");
  QORSO* paths = _Elements->GetListOfValues();
  for (int i = 1; paths && i <= paths->GetSize(); ++i)
    if (auto* path = dynamic_cast<QORPathElement*>((*paths)[i]->GetImpl())) _ElementList.Append(path->GetLeafElement());
  int count = _ElementList.Size();
  if (count <= 3) {
    QORBaseUnknown_var* first[] = {&_Element1, &_Element2, &_Element3};
    for (int i = 0; i < count; ++i) *first[i] = _ElementList[i + 1];
  }
  _ImportError = _Elements->AgentError();
  if (_ImportError) return 1;
  for (auto ask : {&PanelCommand::AnalyseCst, &PanelCommand::FindExistingCst}) {
    if (count == 2 || count == 3) (this->*ask)(_Element1, _Element2, _Element3);
    for (const QORBaseUnknown_var& element : _ElementList) (this->*ask)(element, nullptr, nullptr);
  }
  return 1;
}

// A type that could be made once more is not shown as made, nor is one that is deactivated: it holds nothing.
void QORComGenericConstraintPanel::AddExistingType(const QORUnicodeString& name, const QORICst_var& constraint) {
  if (_ProposedTypes.Locate(name)) return;
  if (!qor::IsInactive(constraint)) _ExistingTypes.Append(name);
  _ProposedTypes.Append(name);
}

unsigned char QORComGenericConstraintPanel::IsAConstraintFound(void*) {
  return !_ImportError && (_ProposedTypes.Size() || _ExistingTypes.Size());
}

unsigned char QORComGenericConstraintPanel::DisplayPanel(void*) {
  Trace("DisplayPanel");
  if (!_Panel) return 1;
  _Panel->Build(_ProposedTypes);
  if (_ExistingTypes.Size()) _Panel->ActivateCstTypeList(_ExistingTypes, 0);
  _Panel->SetVisibility(QORDialog::Shown);
  return 1;
}

unsigned char QORComGenericConstraintPanel::GetCstData() {
  if (_Panel) {
    _CheckedTypes = _Panel->GetModifiedCstTypeList(QORDlgStateButton::On);
    _UncheckedTypes = _Panel->GetModifiedCstTypeList(QORDlgStateButton::Off);
  }
  if (_CheckedTypes.Size() || _UncheckedTypes.Size()) return 1;
  Trace("GetCstData", "      No modification to perform");
  return 0;
}

// ---- failures

void QORComGenericConstraintPanel::TellFailure(const char* otherwise) {
  static const char* const causes[] = {"NotImported", "No2DConversion", "No3DConversion"};
  if (!_ImportError) _ImportError = _Elements->AgentError();
  std::string key = _ImportError >= 1 && _ImportError <= 3 ? causes[_ImportError - 1] : otherwise;
  Trace("TellFailure", key.c_str());
  qor::ShowConstraintFailure(*this, key, "2DConstraintPanel");
}

unsigned char QORComGenericConstraintPanel::WhenNoElementInCSO(void*) {
  TellFailure("NoSelectedElement");
  return 1;
}

unsigned char QORComGenericConstraintPanel::WhenNoConstraintFound(void*) {
  TellFailure("NoPossibleConstraint");
  return 1;
}
