#include "PartVerbs/replace/QORMcoCCPCmd.h"

#include "PartVerbs/interfaces/QORIOnReplace.h"
#include "PartVerbs/interfaces/QORIReplaceAction.h"
#include "PartVerbs/interfaces/QORIReplaceSelect.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/replace/QORMcoForReplaceElemCmd.h"
#include "PartVerbs/replace/QORMcoReplaceFrame.h"
#include "PartVerbs/replace/notifications.h"
#include "PartVerbs/replace/texts.h"
#include "PartVerbs/services/QORMcoCCPPrivateServices.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "PartVerbs/services/QORMcoNotify.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "PartVerbs/services/traces.h"
#include "commands/frame/QORApplicationFrame.h"
#include "features/QORIReplace.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"

QORMcoCCPCmd::QORMcoCCPCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORStateCommand(name, behavior, mode) {}

QORMcoCCPCmd::~QORMcoCCPCmd() { QORMcoTraceLine(mcoCommandTrace, "QORMcoCCPCmd::~QORMcoCCPCmd"); }

const char* QORMcoCCPCmd::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORMcoCCPCmd";
}

int QORMcoCCPCmd::Cancel(QORCommand*, QORNotification*) {
  if (undoAtEnd) ExecuteUndoAtEnd();
  return 0;
}

QORMcoReplaceFrame* QORMcoCCPCmd::GetReplaceFrame() {
  QORMcoCCPDlg* dialog = GetDialog();
  return dialog ? dialog->GetReplaceFrame() : nullptr;
}

QORPathElement* QORMcoCCPCmd::PathAt(const QORListValQORBaseUnknown_var& paths, int row) {
  if (row < 0 || row >= paths.Size() || !paths[row + 1]) return nullptr;
  return dynamic_cast<QORPathElement*>(paths[row + 1]->GetImpl());
}

void QORMcoCCPCmd::BuildGraph() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoCCPCmd::BuildGraph");
  QORMcoReplaceFrame* frame = GetReplaceFrame();
  replaceAgent = new QORPathElementAgent("ReplaceAgent");
  replaceAgent->SetBehavior(QORDialogAgent::PickAndShow);
  replaceAgent->SetFilter(this, &QORMcoCCPCmd::ReplaceFilter);
  replaceState = AddDialogState("ReplaceState");
  replaceState->AddDialogAgent(replaceAgent);
  AddTransition(replaceState, replaceState, IsOutputSetCondition(replaceAgent),
                Action(&QORMcoCCPCmd::ReplaceListAction));
  if (!frame) return;

  replaceAgentDlg = new QORDialogAgent("ReplaceAgentDlg", 0, QORCommandBeside);
  replaceNotif = new QORDialogAgent("ReplaceNotif", 0, QORCommandBeside);
  replaceAgentDlg->AcceptOnNotify(frame, QORMcoSelectNotification::ClassName());
  replaceNotif->AcceptOnNotify(frame, QORMcoReplaceNotification::ClassName());
  replaceState->AddDialogAgent(replaceAgentDlg);
  replaceState->AddDialogAgent(replaceNotif);
  AddTransition(replaceState, replaceState, IsOutputSetCondition(replaceAgentDlg),
                Action(&QORMcoCCPCmd::ReplaceDlgAction));
  AddTransition(replaceState, replaceState, IsOutputSetCondition(replaceNotif),
                Action(&QORMcoCCPCmd::ReplaceNotifAction));
}

// ---- the table

static QORListValQORBaseUnknown_var EmptyEntries(int count) {
  QORListValQORBaseUnknown_var entries;
  for (int i = 0; i < count; ++i) entries.Append(nullptr);
  return entries;
}

bool QORMcoCCPCmd::ComputeReplaceLists() {
  int count = elements.Size();
  for (auto* list : {&replacingElements, &replacingObjects, &subResults}) *list = EmptyEntries(count);
  if (elementPaths.Size() != count) QORMcoPathTools::BuildPaths(elements, nullptr, elementPaths);
  if (replacingPaths.Size() != count) replacingPaths = EmptyEntries(count);
  if (QORMcoReplaceFrame* frame = GetReplaceFrame()) frame->FillWith(elementPaths, replacingPaths);
  return true;
}

bool QORMcoCCPCmd::ClearReplace() {
  SetCurrentRow(-1);
  for (auto* list :
       {&replacingPaths, &elementPaths, &elements, &replacingElements, &replacingObjects, &subResults, &candidates})
    list->RemoveAll();
  elementHighlight.Clear();
  replacingHighlight.Clear();
  onReplaceObjects.RemoveDuplicates();
  for (QORIOnReplace_var object : onReplaceObjects)
    if (object) object->EndReplace();
  onReplaceObjects.RemoveAll();
  return true;
}

// ---- the current row

void QORMcoCCPCmd::EndSubCommand() {
  if (QORCommand* running = std::exchange(subCommand, nullptr)) running->RequestDelayedDestruction();
}

// What takes the row's place may start a command of its own to complete itself.
void QORMcoCCPCmd::TellReplacing(int row) {
  QORIOnReplace_var object = replacingObjects[row + 1];
  if (!object) return;
  QORCommand* started = nullptr;
  object->OnReplace(elements[row + 1], this, &started, 0);
  subCommand = started;
}

// The parents of the element that everybody who points at it would accept in its place.
void QORMcoCCPCmd::FindCandidates() {
  candidates.RemoveAll();
  if (currentRow < 0) return;
  const QORBaseUnknown_var& element = elements[currentRow + 1];
  QORListValQORBaseUnknown_var parents;
  QORMcoRelationsAnalyse(element).ListDeletableParents(parents);
  QORMcoCCPServices services(element, interfaceId);
  for (const auto& parent : parents) {
    int accepted = 0;
    services.CanBeReplacedBy(parent->GetImpl(), accepted);
    if (accepted) candidates.Append(parent);
  }
  candidates.RemoveDuplicates();
}

bool QORMcoCCPCmd::SetCurrentRow(int row) {
  QORIReplaceAction_var before, now;
  if (HasRow(currentRow)) {
    before = elements[currentRow + 1];
    if (auto* completing = dynamic_cast<QORMcoForReplaceElemCmd*>(subCommand.Get()))
      subResults[currentRow + 1] = completing->GetResult();
    EndSubCommand();
  }
  currentRow = HasRow(row) ? row : -1;
  if (currentRow >= 0) now = elements[currentRow + 1];
  FindCandidates();
  if (before) before->Deactivate();
  if (now) now->Activate();

  QORPathElement *element = PathAt(elementPaths, currentRow), *replacing = PathAt(replacingPaths, currentRow);
  if (QORMcoReplaceFrame* frame = GetReplaceFrame()) {
    frame->SetReplace(element, currentRow, replacing);
    frame->SetCandidates(candidates);
  }
  elementHighlight.Set(element);
  replacingHighlight.Set(replacing);
  if (currentRow < 0 || !QORIOnReplace_var(replacingObjects[currentRow + 1])) return true;
  EndSubCommand();
  TellReplacing(currentRow);
  if (auto* completing = dynamic_cast<QORMcoForReplaceElemCmd*>(subCommand.Get()))
    completing->SetReplacingElement(replacingObjects[currentRow + 1]);
  return true;
}

bool QORMcoCCPCmd::ReplaceDlgAction(void*) {
  replaceAgentDlg->InitializeAcquisition();
  if (auto* selected = dynamic_cast<QORMcoSelectNotification*>(GetLastNotification()))
    SetCurrentRow(selected->GetRows().empty() ? -1 : selected->GetRows()[0]);
  return true;
}

// ---- what takes its place

bool QORMcoCCPCmd::ReplaceFilter(QORDialogAgent*, void*) {
  if (!HasRow(currentRow)) return false;
  QORBaseUnknown_var found;
  QORUnicodeString message;
  QORMcoCCPServices(elements[currentRow + 1], interfaceId).CanBeReplacedBy(replaceAgent->GetValue(), found, message);
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage(message, 0);
  return !!found;
}

bool QORMcoCCPCmd::ReplaceListAction(void*) {
  replacingHighlight.Clear();
  QORPathElement_var picked = replaceAgent->GetValue();
  replaceAgent->RemoveFromHSO();
  replaceAgent->InitializeAcquisition();
  if (!picked || !HasRow(currentRow)) return true;
  replacingHighlight.Set(picked);
  QORBaseUnknown_var found;
  QORMcoCCPServices(elements[currentRow + 1], interfaceId).CanBeReplacedBy(picked, found);
  QORPathElement* upToFound = nullptr;
  QORMcoPathTools::TruncateAt(*picked.operator->(), found, upToFound);
  ReplaceWith(currentRow, upToFound);
  if (upToFound) upToFound->Release();
  return true;
}

bool QORMcoCCPCmd::ReplaceNotifAction(void*) {
  replaceNotif->InitializeAcquisition();
  replacingHighlight.Clear();
  auto* chosen = dynamic_cast<QORMcoReplaceNotification*>(GetLastNotification());
  if (!chosen || !HasRow(currentRow)) return true;
  QORPathElement* path = nullptr;
  int position = chosen->GetValue();
  // In a product the candidate stands in the same component as the element.
  if (position > 0 && position <= candidates.Size())
    QORMcoPathTools::BuildPath(candidates[position], PathAt(elementPaths, currentRow), path);
  ReplaceWith(currentRow, path);
  if (path) path->Release();
  return true;
}

static QORMcoPointing WhoPointsAt(const QORBaseUnknown_var& element, const GUID* interfaceId) {
  QORMcoPointing pointing;
  QORMcoCCPPrivateServices(element, interfaceId).GetPointingElemForReplace(pointing.names, pointing.elements);
  return pointing;
}

bool QORMcoCCPCmd::ReplaceWith(int row, QORPathElement* path) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ReplaceWith");
  if (!HasRow(row)) return true;
  int at = row + 1;
  for (auto* list : {&replacingPaths, &replacingElements, &replacingObjects, &subResults}) (*list)[at] = nullptr;
  bool accepted = true;
  QORBaseUnknown_var chosen = path ? QORMcoPathTools::GetLeaf(*path) : QORBaseUnknown_var();
  if (chosen) {
    QORMcoPointing pointing = WhoPointsAt(elements[at], interfaceId);
    QORIReplaceSelect_var first = pointing.elements.First();
    if (first) {
      QORBaseUnknown* made = nullptr;
      first->GetReplacingElement(pointing.names[1], elements[at], chosen, path, PathAt(elementPaths, row), made);
      replacingObjects[at] = qor::Take(made);
      accepted = made != nullptr;
    }
    if (accepted) {
      replacingPaths[at] = path;
      replacingElements[at] = chosen;
    }
  }
  if (QORMcoReplaceFrame* frame = GetReplaceFrame())
    frame->SetReplace(PathAt(elementPaths, row), row, PathAt(replacingPaths, row));
  EndSubCommand();
  if (QORIOnReplace_var(replacingObjects[at])) {
    TellReplacing(row);
    onReplaceObjects.Append(replacingObjects[at]);
  }
  if (!accepted) new QORMcoNotify(TextOfPartVerbs("PartVerbs.InvalidSelection"));
  return true;
}

// ---- the replacement

// The result of a sub-command comes first; without it, or when it is refused, the element itself.
static bool Lead(const QORIReplace_var& user, const QORUnicodeString& attribute, const QORBaseUnknown_var& old,
                 const QORBaseUnknown_var& completed, const QORBaseUnknown_var& element) {
  for (const QORBaseUnknown_var& one : {completed, element})
    if (one && user->Replace(attribute, one, old) >= 0) return true;
  return false;
}

// An element that is still used somewhere must not count as replaced: it may be deleted next.
void QORMcoCCPCmd::ReplaceRow(int row) {
  int at = row + 1;
  QORMcoPointing pointing = WhoPointsAt(elements[at], interfaceId);
  for (int i = 1; i <= pointing.names.Size(); ++i)
    if (QORIReplace_var user = pointing.elements[i])
      if (!Lead(user, pointing.names[i], elements[at], subResults[at], replacingObjects[at]))
        qor::Raise(new QORInputError("PartVerbs.InvalidSelection", "PartVerbs"));
  replaced = 1;
}

bool QORMcoCCPCmd::ApplyReplace() {
  SetCurrentRow(-1);
  QORError* error = qor::Guard([&] {
    for (int row = 0; row < elements.Size(); ++row)
      if (IsReplaced(row)) ReplaceRow(row);
  });
  if (!error) return true;
  new QORMcoNotify(error);
  Flush(error);
  undoAtEnd = 1;
  replaced = 0;
  return false;
}
