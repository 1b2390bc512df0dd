#include "PartVerbs/delete/QORMcoDeleteCmd.h"

#include <numeric>
#include <unordered_map>

#include "PartVerbs/delete/QORMcoDeleteConfirmDlg.h"
#include "PartVerbs/delete/QORMcoDeleteDlg.h"
#include "PartVerbs/delete/QORMcoDeleteFrame.h"
#include "PartVerbs/delete/QORMcoImpactFrame.h"
#include "PartVerbs/delete/QORMcoSelectionFrame.h"
#include "PartVerbs/interfaces/QORICCPable.h"
#include "PartVerbs/interfaces/object_sets.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/relations/going.h"
#include "PartVerbs/replace/QORMcoReplaceFrame.h"
#include "PartVerbs/replace/automatic_update.h"
#include "PartVerbs/replace/notifications.h"
#include "PartVerbs/replace/texts.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "PartVerbs/services/QORMcoNotify.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "PartVerbs/services/QORMcoPerfTimer.h"
#include "PartVerbs/services/traces.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"
#include "system/settings.h"

QOR_COMMAND(QORMcoDeleteCmd, const unsigned*)

using Relations = QORMcoRelationsAnalyse;

QORMcoDeleteCmd::QORMcoDeleteCmd(const unsigned* flags) : QORMcoCCPCmd("QORMcoDeleteCmdCom", 0, QORCommandExclusive) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::QORMcoDeleteCmd");
  if (flags) headerFlags = *flags;
  SetRepeatMode(0);
}

QORMcoDeleteCmd::~QORMcoDeleteCmd() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::~QORMcoDeleteCmd");
  ClearReplace();
}

int QORMcoDeleteCmd::Activate(QORCommand*, QORNotification*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::Activate");
  return 0;
}

int QORMcoDeleteCmd::Cancel(QORCommand* from, QORNotification* how) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::Cancel");
  return QORMcoCCPCmd::Cancel(from, how);
}

const char* QORMcoDeleteCmd::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level) : "PartVerbs";
}

const char* QORMcoDeleteCmd::GetResourceClass(int level) {
  return level ? QORStateCommand::GetResourceClass(level) : "QORMcoDeleteCmd";
}

int QORMcoDeleteCmd::IsOtherResourceFile(int level) { return level ? QORStateCommand::IsOtherResourceFile(level) : 1; }

QORMcoCCPDlg* QORMcoDeleteCmd::GetDialog() { return deleteDlg; }

// ---- what is selected, and who depends on it

int QORMcoDeleteCmd::GetDeleteMode() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::GetDeleteMode");
  int mode = 0;
  QORSettingRepository::GetRepository("SelectSettings")->ReadSetting("DeleteMode", &mode);
  return mode;
}

static bool MayBeDeleted(const QORBaseUnknown_var& feature, const QORListValQORBaseUnknown_var& together,
                         QORUnicodeString& reason) {
  int ok = 1;
  if (QORICCPable_var rights = feature) rights->CanBeDeleted(together, ok, reason);
  return ok;
}

static QORBaseUnknown_var FeatureIn(const QORBaseUnknown_var& selected) {
  auto* path = dynamic_cast<QORPathElement*>(selected->GetImpl());
  QORBaseUnknown_var feature = path ? QORMcoPathTools::SearchInterface(*path, QORISpecObject::ClassId()) : selected;
  return QORISpecObject_var(feature) ? QORBaseUnknown_var(feature->GetImpl()) : nullptr;
}

// What may not be deleted leaves the selection; objects without a feature stay in it. The user is told why only when
// there is nothing else to delete.
void QORMcoDeleteCmd::ReadCSO() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ReadCSO");
  QORMcoPerfTimer timer("Lecture du CSO");
  QORCCP_Actor actor(QORCCP_Actor::StandardClipboard, nullptr);
  if (!actor.Initialization() || !actor.ReadCSO(0)) return;
  QORCSO& selected = *QORFrmEditor::GetCurrentEditor()->GetCSO();
  QORUnicodeString reasons;
  for (const auto& object : actor.GetObjects()) {
    QORBaseUnknown_var feature = FeatureIn(object);
    if (!feature) continue;
    QORUnicodeString reason;
    if (MayBeDeleted(feature, {}, reason)) {
      selectionPaths.Append(object);
      selection.Append(feature);
    } else {
      if (reason.IsEmpty()) reason = TextOfPartVerbs("Delete.NotDelete");
      if (reasons.SearchSubString(reason) < 0) reasons += (reasons.IsEmpty() ? "" : " ") + reason;
      selected.RemoveElement(object, 0);
    }
  }
  selected.DispatchChange();
  if (!selection.Size() && !reasons.IsEmpty()) new QORMcoNotify(reasons);
}

// False when the analysis fails, which the user is told.
template <class Compute>
static bool Analyse(Compute compute) {
  QORError* error = qor::Guard(compute);
  if (!error) return true;
  new QORMcoNotify(error);
  Flush(error);
  return false;
}

// In a product several components may show the same part. Relatives are meant where the selected objects are.
QORListValQORBaseUnknown_var QORMcoDeleteCmd::PathsOf(const Objects& objects) const {
  auto partOf = [](const QORISpecObject_var& feature) -> const QORBaseUnknown* {
    return feature ? feature->GetFeatContainer()->GetImpl() : nullptr;
  };
  std::unordered_map<const QORBaseUnknown*, QORPathElement*> selectedIn;
  for (int i = 0; i < selection.Size(); ++i)
    selectedIn.try_emplace(partOf(selection[i + 1]), PathAt(selectionPaths, i));
  Objects paths;
  for (const QORBaseUnknown_var& object : objects) {
    QORPathElement* path = nullptr;
    QORMcoPathTools::BuildPath(object, selectedIn[partOf(object)], path);
    paths.Append(qor::Take(qor::Unknown(path)));
  }
  return paths;
}

void QORMcoDeleteCmd::Take(const Objects& found, Branch& branch) const {
  branch.objects = found;
  branch.paths = PathsOf(found);
}

void QORMcoDeleteCmd::FindRelatives() {
  Objects unshared, below;
  bool known = Analyse([&] {
    Relations::ComputeUnsharedParents(selection, unshared, 1);
    below = QORMcoListBereft(selection, QORMcoWithContent(selection));
  });
  if (!known) {
    unshared.RemoveAll();
    below.RemoveAll();
  }
  Take(QORMcoWithout(below, QORMcoObjectSet(selection)), allChildren);
  allChildren.state = Branch::Kept;
  QORUnicodeString reason;
  if (std::ranges::any_of(unshared, [&](const auto& parent) { return MayBeDeleted(parent, selection, reason); }))
    dialogFlags |= QORMcoDeleteFrame::HasParents;
  if (allChildren.objects.Size()) dialogFlags |= QORMcoDeleteFrame::HasChildren;
  if (dialogFlags) dialogFlags |= headerFlags & (unsigned(Advanced) | QORMcoDeleteFrame::WithMoreLess);
}

// ---- the graph

void QORMcoDeleteCmd::BuildGraph() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::BuildGraph");
  QORMcoPerfTimer timer("Initialiation du delete");
  if (!((headerFlags | GetDeleteMode()) & NoDialog)) {
    ReadCSO();
    if (selection.Size()) FindRelatives();
  }
  if (!dialogFlags) {
    AddTransition(GetInitialState("InitialState"), nullptr, nullptr, Action(&QORMcoDeleteCmd::DirectDeleteAction));
    return;
  }
  QORMcoPerfTimer shown("Gestion des SO");
  QORFrmEditor::GetCurrentEditor()->GetCSO()->Empty();
  selectionHighlight.Set(selectionPaths);
  BuildDialogs();
  QORMcoCCPCmd::BuildGraph();
  BuildStates();
  deleteDlg->GetDeleteFrame()->SetFlags(dialogFlags);
}

void QORMcoDeleteCmd::BuildDialogs() {
  dialogShown = 1;
  deleteDlg = new QORMcoDeleteDlg(this);
  deleteDlg->Build(headerFlags);
  FillSelectionList();
  confirmDlg = new QORMcoDeleteConfirmDlg(this);
}

QORDialogAgent* QORMcoDeleteCmd::NewAgent(const char* name, QORCommand* sender, const qor::Kind& kind) {
  auto* agent = new QORDialogAgent(name, 0, QORCommandBeside);
  agent->AcceptOnNotify(sender, kind);
  return agent;
}

void QORMcoDeleteCmd::BuildStates() {
  QORMcoDeleteFrame* deleteFrame = deleteDlg->GetDeleteFrame();
  QORMcoImpactFrame* impactFrame = deleteDlg->GetImpactFrame();
  const char *select = QORMcoSelectNotification::ClassName(), *remove = QORMcoDeleteNotification::ClassName();
  okAgent = NewAgent("OkAgent", deleteDlg, deleteDlg->GetOKNotification());
  cancelAgent = NewAgent("CancelAgent", deleteDlg, deleteDlg->GetCancelNotification());
  cancelAgent->AcceptOnNotify(deleteDlg, deleteDlg->GetWindowCloseNotification());
  moreLessAgent = NewAgent("MoreLessAgent", deleteDlg, QORDlgActivateNotification::Example());
  selecListAgent = NewAgent("SelecListAgent", deleteFrame, select);
  deleteBranchAgent = NewAgent("DeleteBranchAgent", deleteFrame, remove);
  impacListAgent = NewAgent("ImpacListAgent", impactFrame, select);
  deleteAgent = NewAgent("DeleteAgent", impactFrame, remove);
  yesAgent = NewAgent("YesAgent", confirmDlg, confirmDlg->GetOKNotification());
  noAgent = NewAgent("NoAgent", confirmDlg, confirmDlg->GetCancelNotification());
  noAgent->AcceptOnNotify(confirmDlg, confirmDlg->GetWindowCloseNotification());
  confirmListAgent = NewAgent("ConfirmListAgent", confirmDlg->GetSelectionFrame(), select);

  // A dialog in a state is shown as long as the state lasts.
  QORDialogState *initial = GetInitialState("InitialState"), *confirm = AddDialogState("ConfirmState");
  for (QORCommand* one :
       std::initializer_list<QORCommand*>{okAgent, cancelAgent, selecListAgent, deleteBranchAgent, impacListAgent,
                                          deleteAgent, replaceAgentDlg, moreLessAgent, deleteDlg})
    initial->AddDialogAgent(one);
  for (QORCommand* one :
       std::initializer_list<QORCommand*>{okAgent, cancelAgent, selecListAgent, impacListAgent, deleteDlg})
    replaceState->AddDialogAgent(one);
  for (QORCommand* one : std::initializer_list<QORCommand*>{yesAgent, noAgent, confirmListAgent, confirmDlg})
    confirm->AddDialogAgent(one);

  using Step = bool (QORMcoDeleteCmd::*)(void*);
  auto react = [&](QORDialogState* from, QORDialogState* to, QORDialogAgent* agent, Step step) {
    AddTransition(from, to, IsOutputSetCondition(agent), Action(step));
  };
  react(initial, initial, selecListAgent, &QORMcoDeleteCmd::SelectListAtion);
  react(initial, initial, impacListAgent, &QORMcoDeleteCmd::ImpactListAction);
  react(initial, initial, deleteAgent, &QORMcoDeleteCmd::DeleteAction);
  react(initial, initial, deleteBranchAgent, &QORMcoDeleteCmd::DeleteBranchAction);
  react(initial, initial, moreLessAgent, &QORMcoDeleteCmd::MoreLessAction);
  react(initial, replaceState, replaceAgentDlg, &QORMcoDeleteCmd::ReplaceDlgAction);
  react(replaceState, initial, selecListAgent, &QORMcoDeleteCmd::SelectListAtion);
  react(replaceState, initial, impacListAgent, &QORMcoDeleteCmd::ImpactListAction);
  QORDialogCondition ok = IsOutputSetCondition(okAgent), asks = Condition(&QORMcoDeleteCmd::ConfirmCondition);
  for (QORDialogState* state : {initial, replaceState}) {
    AddTransition(state, confirm, AndCondition(ok, asks), Action(&QORMcoDeleteCmd::OkToConfirmAction));
    AddTransition(state, nullptr, ok, Action(&QORMcoDeleteCmd::OkAction));
    react(state, GetCancelState(), cancelAgent, &QORMcoDeleteCmd::CancelAction);
  }
  react(confirm, confirm, confirmListAgent, &QORMcoDeleteCmd::ConfirmListAction);
  react(confirm, nullptr, yesAgent, &QORMcoDeleteCmd::YesAction);
  react(confirm, initial, noAgent, &QORMcoDeleteCmd::NoAction);
}

// ---- whole branches

void QORMcoDeleteCmd::ComputeParents() {
  Objects above;
  if (!Analyse([&] { Relations::ComputeBranchParents(selection, above, Relations::AllLevels); })) above.RemoveAll();
  Take(QORMcoWithout(above, QORMcoObjectSet(selection)), parents);
}

// What is both a parent and a child goes when either of them goes.
void QORMcoDeleteCmd::SeparateShared() {
  Objects common;
  QORMcoObjectSet above(parents.objects);
  for (const auto& child : allChildren.objects)
    if (above.Has(child)) common.Append(child);
  QORMcoObjectSet apart(common);
  for (Branch* branch : {&parents, &allChildren}) Take(QORMcoWithout(branch->objects, apart), *branch);
  Take(common, shared);
  shared.state = Branch::Kept;
  ShowHighlights(true);
}

void QORMcoDeleteCmd::SetBranch(Branch& branch, bool deleted) {
  branch.Show(deleted);
  if (shared.state == Branch::NotComputed) return;
  bool goes = parents.Goes() || allChildren.Goes();
  if (goes == shared.Goes()) return;
  shared.state = goes ? Branch::Deleted : Branch::Kept;
  shared.Show(goes);
}

bool QORMcoDeleteCmd::DeleteBranchAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::DeleteBranchAction");
  deleteBranchAgent->InitializeAcquisition();
  elementHighlight.Clear();
  auto* checked = dynamic_cast<QORMcoDeleteNotification*>(GetLastNotification());
  if (!checked) return true;
  bool deleted = !checked->Keeps(), ofChildren = checked->GetBranch() == QORMcoDeleteNotification::Children;
  Branch& branch = ofChildren ? allChildren : parents;
  if (branch.state == Branch::NotComputed && deleted) ComputeParents();
  branch.state = deleted ? Branch::Deleted : Branch::Kept;
  bool known = parents.state != Branch::NotComputed && allChildren.state != Branch::NotComputed;
  if (known && shared.state == Branch::NotComputed) SeparateShared();
  SetBranch(branch, deleted);
  return true;
}

// ---- the three lists

bool QORMcoDeleteCmd::MoreLessAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::MoreLessAction");
  moreLessAgent->InitializeAcquisition();
  if (moreInitialised) return true;
  QORMcoPerfTimer timer("Initialisation Manager de Liste");
  if (dialogFlags & Advanced)
    graph.BuildWithReplace(selection, selectionPaths, elements, elementPaths, children, childPaths);
  else
    graph.Build(selection, children);
  ComputeReplaceLists();
  FillImpactList();
  moreInitialised = 1;
  return true;
}

void QORMcoDeleteCmd::FillSelectionList() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::FillSelectionList");
  deleteDlg->GetDeleteFrame()->FillWith(selectionPaths);
}

void QORMcoDeleteCmd::FillImpactList() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::FillImpactList");
  if (childPaths.Size() != children.Size()) childPaths = PathsOf(children);
  deleteDlg->GetImpactFrame()->FillWith(childPaths);
}

static std::vector<int> AllOf(const QORListValQORBaseUnknown_var& list) {
  std::vector<int> numbers(list.Size());
  std::iota(numbers.begin(), numbers.end(), 0);
  return numbers;
}

bool QORMcoDeleteCmd::ComputeReplaceLists() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ComputeReplaceLists");
  QORMcoCCPCmd::ComputeReplaceLists();
  ShowRows(AllOf(elements));
  return true;
}

// The graph gives its answers away.
static std::vector<int> Kept(int* numbers, int count) {
  std::vector<int> kept(numbers, numbers + count);
  delete[] numbers;
  return kept;
}

using Question = void (QORMcoImpactGraph::*)(int, int*&, int&) const;

// Asks about the first row; without one the answer is empty.
static std::vector<int> Ask(const QORMcoImpactGraph& graph, Question question, const std::vector<int>& rows) {
  if (rows.empty()) return {};
  int *numbers = nullptr, count = 0;
  (graph.*question)(rows[0], numbers, count);
  return Kept(numbers, count);
}

void QORMcoDeleteCmd::ShowChildren(const Rows& rows) {
  Rows statuses = Kept(graph.GetChildStatus(rows.data(), int(rows.size())), int(rows.size()));
  deleteDlg->GetImpactFrame()->SetStatus(rows.data(), int(rows.size()), statuses.data());
}

void QORMcoDeleteCmd::ShowRows(const Rows& rows) {
  Rows statuses = Kept(graph.GetRowStatus(rows.data(), int(rows.size())), int(rows.size()));
  GetReplaceFrame()->SetStatus(rows.data(), int(rows.size()), statuses.data());
}

template <class Frame>
static void SelectIn(Frame* frame, const std::vector<int>& rows) {
  frame->SetSelect(rows.data(), int(rows.size()));
}

void QORMcoDeleteCmd::SelectSelectionRows(const Rows& rows) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::SelectSelectionRows");
  ShowHighlights(false);
  elementHighlight.Set(rows.empty() ? nullptr : PathAt(selectionPaths, rows[0]));
  if (!dialogShown) return;
  SelectIn(GetReplaceFrame(), Ask(graph, &QORMcoImpactGraph::GetRowsOfSelection, rows));
  GetReplaceFrame()->SetSensitivity(0);
  SelectIn(deleteDlg->GetImpactFrame(), Ask(graph, &QORMcoImpactGraph::GetChildrenOfSelection, rows));
  deleteDlg->GetImpactFrame()->SetSensitivity(0);
}

void QORMcoDeleteCmd::SelectImpactRows(const Rows& rows) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::SelectImpactRows");
  ShowHighlights(false);
  elementHighlight.Set(rows.empty() ? nullptr : PathAt(childPaths, rows[0]));
  deleteDlg->GetImpactFrame()->SetSensitivity(1);
  SelectIn(deleteDlg->GetDeleteFrame(), Ask(graph, &QORMcoImpactGraph::GetSelectionOfChild, rows));
  SelectIn(GetReplaceFrame(), Ask(graph, &QORMcoImpactGraph::GetRowsOfChild, rows));
  GetReplaceFrame()->SetSensitivity(0);
}

void QORMcoDeleteCmd::SelectReplaceRows(const Rows& rows) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::SelectReplaceRows");
  ShowHighlights(false);
  elementHighlight.Set(rows.empty() ? nullptr : PathAt(elementPaths, rows[0]));
  SelectIn(deleteDlg->GetImpactFrame(), Ask(graph, &QORMcoImpactGraph::GetChildrenOfRow, rows));
  deleteDlg->GetImpactFrame()->SetSensitivity(0);
  SelectIn(deleteDlg->GetDeleteFrame(), Ask(graph, &QORMcoImpactGraph::GetSelectionOfRow, rows));
  ShowRows(rows);
  GetReplaceFrame()->SetSensitivity(1);
}

QORMcoDeleteCmd::Rows QORMcoDeleteCmd::GetSelectedRows() {
  auto* selected = dynamic_cast<QORMcoSelectNotification*>(GetLastNotification());
  return selected ? selected->GetRows() : Rows();
}

// Picks are for the current row of the replace list only while that list is in use.
void QORMcoDeleteCmd::ForgetCurrentRow() {
  currentRow = -1;
  if (dialogShown) GetReplaceFrame()->SetReplace(nullptr, -1, nullptr);
}

bool QORMcoDeleteCmd::SelectListAtion(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::SelectListAtion");
  selecListAgent->InitializeAcquisition();
  ForgetCurrentRow();
  auto* selected = dynamic_cast<QORMcoSelectNotification*>(GetLastNotification());
  if (selected && selected->GetCount() == QORMcoSelectNotification::ShowAll)
    ShowHighlights(true);
  else
    SelectSelectionRows(GetSelectedRows());
  return true;
}

bool QORMcoDeleteCmd::ImpactListAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ImpactListAction");
  impacListAgent->InitializeAcquisition();
  ForgetCurrentRow();
  SelectImpactRows(GetSelectedRows());
  return true;
}

bool QORMcoDeleteCmd::DeleteAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::DeleteAction");
  deleteAgent->InitializeAcquisition();
  auto* decided = dynamic_cast<QORMcoDeleteNotification*>(GetLastNotification());
  if (!decided) return true;
  const Rows& rows = decided->GetRows();
  int *touched = nullptr, count = 0;
  graph.SetChildStatus(rows.data(), int(rows.size()), decided->Keeps() ? 0 : 1, touched, count);
  Rows touchedRows = Kept(touched, count);
  ShowChildren(rows);
  if (elements.Size()) ShowRows(touchedRows);
  SelectImpactRows(rows);
  return true;
}

bool QORMcoDeleteCmd::ReplaceListAction(void* data) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ReplaceListAction");
  return QORMcoCCPCmd::ReplaceListAction(data);
}

bool QORMcoDeleteCmd::ReplaceDlgAction(void* data) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ReplaceDlgAction");
  QORMcoCCPCmd::ReplaceDlgAction(data);
  SelectReplaceRows(GetSelectedRows());
  return true;
}

// Only a choice that was accepted saves the children.
bool QORMcoDeleteCmd::ReplaceWith(int row, QORPathElement* path) {
  QORMcoCCPCmd::ReplaceWith(row, path);
  if (!HasRow(row)) return true;
  int *touched = nullptr, count = 0;
  graph.SetRowStatus(&row, 1, IsReplaced(row) ? 1 : 0, touched, count);
  ShowRows({row});
  ShowChildren(Kept(touched, count));
  SelectReplaceRows({row});
  return true;
}

// ---- the end

// Fills the list of all that goes. The user is asked again when that is more than he sees in the dialog.
bool QORMcoDeleteCmd::ConfirmCondition(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ConfirmCondition");
  toDelete = selectionPaths;
  bool asks = parents.Goes();
  QORMcoObjectSet gone(selection);
  for (const Branch* branch : {&parents, &allChildren, &shared}) {
    if (!branch->Goes()) continue;
    toDelete.Append(branch->paths);
    for (const auto& object : branch->objects) gone.Add(object);
  }
  if (allChildren.Goes()) return asks;

  Objects marked;
  Rows all = AllOf(children), statuses = Kept(graph.GetChildStatus(all.data(), int(all.size())), int(all.size()));
  for (int child : all)
    if (statuses[child] > 0) marked.Append(children[child + 1]);
  if (!marked.Size()) return asks;
  Objects below;
  Relations::ComputeChildren(marked, below, Relations::AllLevels);
  marked.Append(below);
  toDelete.Append(PathsOf(QORMcoWithout(marked, gone)));
  return true;
}

bool QORMcoDeleteCmd::OkToConfirmAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::OkToConfirmAction");
  okAgent->InitializeAcquisition();
  ShowHighlights(false);
  selectionHighlight.Set(toDelete);
  confirmDlg->GetSelectionFrame()->FillWith(toDelete);
  return true;
}

bool QORMcoDeleteCmd::ConfirmListAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ConfirmListAction");
  confirmListAgent->InitializeAcquisition();
  ShowHighlights(false);
  Rows rows = GetSelectedRows();
  elementHighlight.Set(rows.empty() ? nullptr : PathAt(toDelete, rows[0]));
  return true;
}

bool QORMcoDeleteCmd::NoAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::NoAction");
  noAgent->InitializeAcquisition();
  ShowHighlights(true);
  toDelete.RemoveAll();
  return true;
}

bool QORMcoDeleteCmd::YesAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::YesAction");
  yesAgent->InitializeAcquisition();
  DeleteOperation();
  return true;
}

bool QORMcoDeleteCmd::OkAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::OkAction");
  okAgent->InitializeAcquisition();
  DeleteOperation();
  return true;
}

bool QORMcoDeleteCmd::CancelAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::CancelAction");
  cancelAgent->InitializeAcquisition();
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) editor->GetHSO()->Empty();
  return true;
}

bool QORMcoDeleteCmd::DirectDeleteAction(void*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::DirectDeleteAction");
  return Delete();
}

void QORMcoDeleteCmd::ShowHighlights(bool on) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::ShowHighlights");
  if (!on) elementHighlight.Clear();
  selectionHighlight.Set(on ? selectionPaths : Objects());
  for (Branch* branch : {&parents, &allChildren}) branch->Show(on && branch->Goes());
  shared.Show(on && (parents.Goes() || allChildren.Goes()));
}

void QORMcoDeleteCmd::DeleteOperation() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::DeleteOperation");
  QORMcoPerfTimer timer("Operation de suppression");
  ShowHighlights(false);
  if (dialogShown && !ApplyReplace()) return;
  AddToCSO();
  if (replaced && !undoAtEnd) UpdateWhatIsWorkedIn();
}

void QORMcoDeleteCmd::AddToCSO() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::AddToCSO");
  QORMcoPerfTimer timer("Ajout des elements dans le CSO pour suppression");
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  editor->GetHSO()->Empty();
  for (int i = toDelete.Size(); i >= 1; --i) editor->GetCSO()->AddElement(toDelete[i], 0);
  editor->GetCSO()->DispatchChange();
  timer.Stop();
  Delete();
}

// After a failure the model is as it was before the command.
bool QORMcoDeleteCmd::Delete() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoDeleteCmd::Delete");
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) editor->GetPSO()->Empty();
  ShowHighlights(false);
  ClearReplace();
  for (Objects* list : {&selectionPaths, &selection, &childPaths, &children, &toDelete}) list->RemoveAll();
  for (Branch* branch : {&parents, &allChildren, &shared}) Take({}, *branch);
  graph.Reset();
  QORMcoPerfTimer timer("Delete du CCP_Actor");
  if (QORMcoCCPServices::DeleteElemInCSO(0)) undoAtEnd = 1;
  return true;
}
