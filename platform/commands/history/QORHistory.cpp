// The journal of the model numbers its transactions; a step is a set of those numbers. Wherever a step or an interval
// of the no-engine begins, a new transaction begins.
#include "commands/history/QORHistory.h"

#include <algorithm>
#include <filesystem>
#include <ranges>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/QORDiaNoEngine.h"
#include "commands/dialogs/QORUndoCommand.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIAlias.h"
#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "products/QORIProduct.h"
#include "system/catalogs.h"

QOR_REGISTER(QORUndoCommand, Implementation, "CommandKit")

using features::Journal;

static int seen = 0;  // number of the newest transaction that belongs to a history, or to nobody

// Both in the order in which the user did that: the last one is the first to be turned.
struct QORHistory::Order {
  std::vector<Step> done, undone;
  std::vector<QORHistory*> histories;
};

QORHistory::Order& QORHistory::Steps() {
  static auto* order = new Order;
  return *order;
}

QORHistory::QORHistory(QORCommandStack& commands, QORFrmEditor* editor) : commands(commands), editor(editor) {
  Steps().histories.push_back(this);
  features::Journal::Get().onForgotten = Leave;
}

// Its steps stay with the documents, for whoever else works on them.
QORHistory::~QORHistory() {
  std::erase(Steps().histories, this);
  for (auto* steps : {&Steps().done, &Steps().undone})
    for (Step& step : *steps) {
      if (step.maker == this) step.maker = nullptr;
      if (step.turner == this) step.turner = nullptr;
    }
}

static bool Meet(const QORHistory::Documents& a, const QORHistory::Documents& b) {
  return std::ranges::any_of(a, [&](auto* document) { return b.contains(document); });
}

void QORHistory::Leave(const features::Document& document) {
  std::vector<Transactions> empty;
  for (auto* steps : {&Steps().done, &Steps().undone})
    std::erase_if(*steps, [&](Step& step) {
      step.ground.erase(&document);
      if (!step.documents.erase(&document) || !step.documents.empty()) return false;
      empty.push_back(step.changes);
      return true;
    });
  for (const Transactions& changes : empty) Forget(changes);
}

QORHistory::Documents QORHistory::GetDocuments() const {
  Documents documents = GetOpenDocuments();
  for (const Step& step : Steps().done)
    if (step.maker == this) documents.insert(step.documents.begin(), step.documents.end());
  return documents;
}

QORHistory::Documents QORHistory::GetOpenDocuments() const {
  if (!editor) return {};
  QORBaseUnknown_var active = editor->GetUIActiveObject().GetLeafElement();
  if (QORIProduct_var component = active) active = component->ReferenceOf();
  Documents documents{editor->GetDocument(), QORDocument::Of(active)};
  documents.erase(nullptr);
  return documents;
}

void QORHistory::Open() {
  Journal& journal = Journal::Get();
  int open = journal.Current();
  if (!open || !journal.IsEmpty(open)) open = journal.Begin();
  seen = open - 1;
  EndRedo({}, nullptr);  // an update beside all steps may have ended some already
}

void QORHistory::KeepOpen() {
  if (!Journal::Get().Current()) Open();
}

void QORHistory::Rest() {
  Journal& journal = Journal::Get();
  int open = journal.Current();
  journal.Commit();
  if (journal.IsEmpty(open)) journal.Forget(open, open);  // an update that follows belongs to the last real step
}

void QORHistory::Gather() {
  Journal& journal = Journal::Get();
  int last = journal.Current();
  if (!last) return;
  int next = journal.IsEmpty(last) ? last : journal.Begin();
  Transactions added;
  for (int number = seen + 1; number < next; ++number)
    if (journal.IsEmpty(number))
      journal.Forget(number, number);
    else
      added.push_back(number);
  seen = next - 1;
  current.insert(current.end(), added.begin(), added.end());
}

bool QORHistory::HasChanges() {
  Gather();
  return !current.empty() || !finished.empty();
}

QORHistory::Transactions QORHistory::Take() {
  Gather();
  return std::exchange(current, {});
}

void QORHistory::GiveBack(const Transactions& changes) {
  current.insert(current.end(), changes.begin(), changes.end());
  std::sort(current.begin(), current.end());
}

bool QORHistory::IsGone(const Step& step) {
  return std::ranges::all_of(step.changes, [](int number) { return Journal::Get().IsEmpty(number); });
}

// New work ends the redo of what was undone on the same documents, and of all that was made on top of that: also in
// other documents, which read what is gone for good now. What was made before it can still be done again there.
void QORHistory::EndRedo(const Documents& changed, const QORHistory* maker) {
  auto& undone = Steps().undone;
  std::vector<Step*> asMade;
  for (Step& step : undone) asMade.push_back(&step);
  std::ranges::sort(asMade, {}, [](Step* step) { return step->changes.front(); });
  Documents replaced;
  std::vector<Transactions> ended;
  for (Step* step : asMade) {
    bool isMeant = Meet(step->documents, changed) || (step->documents.empty() && step->maker == maker);
    if (!IsGone(*step) && !isMeant && !Meet(step->ground, replaced)) continue;
    replaced.insert(step->documents.begin(), step->documents.end());
    ended.push_back(std::exchange(step->changes, {}));
  }
  std::erase_if(undone, [](const Step& step) { return step.changes.empty(); });
  for (const Transactions& changes : ended) Forget(changes);
}

QORHistory* QORHistory::FindOtherAtWork(const Documents& documents) const {
  auto isMeant = [&](const QORHistory* other) {
    return other != this && Meet(Journal::Get().DocumentsOf(other->commands.GetUnfinished()), documents);
  };
  auto found = std::ranges::find_if(Steps().histories, isMeant);
  return found == Steps().histories.end() ? nullptr : *found;
}

void QORHistory::Finish(const Transactions& changes) {
  finished.insert(finished.end(), changes.begin(), changes.end());
}

void QORHistory::StandBeside() { turnBeside = qor::Turn::Get().Number(); }

bool QORHistory::IsBeside() const { return turnBeside == qor::Turn::Get().Number(); }

void QORHistory::Close() {
  Gather();
  // What follows from the start of a command is its own work.
  bool isBeside = (IsBeside() && !commands.HasStartedNow()) || !finished.empty();
  auto* engine = commands.GetRunningEngine();
  if (engine && engine->GetHome() && !isBeside) {
    joined = 0;
    return engine->Add(std::exchange(current, {}));
  }
  GiveBack(std::exchange(finished, {}));
  auto& done = Steps().done;
  // Also with what was done to the same documents in between, by others and in other windows: neither can be turned
  // without the other. What was done after all that stays a step of its own, and the newer one.
  Documents documents = Journal::Get().DocumentsOf(current);
  auto newer = done.end() - done.begin();
  for (auto step = done.end(); step != done.begin();) {
    --step;
    const int last = step->changes.back();
    // What is built anew here may be the last thing that another window has made.
    bool isJoined = joined && (step->maker == this ? last >= joined : last == joined);
    bool isSince = !current.empty() && last > current.front() && Meet(step->documents, documents);
    if (!isJoined && !isSince) continue;
    if (!isJoined && step->changes.front() > current.back()) {
      newer = step - done.begin();
      continue;
    }
    GiveBack(step->changes);
    documents.merge(step->documents);
    step = done.erase(step);
    --newer;
  }
  joined = 0;
  if (current.empty()) return;
  if (documents.empty()) return AddToLast(std::exchange(current, {}));
  EndRedo(documents, this);
  done.insert(done.begin() + newer, {std::exchange(current, {}), documents, this, GetPlace()});
}

// What changed no document is no step, as an update that fails once more: it goes with what is undone next.
void QORHistory::AddToLast(const Transactions& changes) {
  auto& done = Steps().done;
  const std::vector<std::size_t> chosen = Choose(done);
  if (chosen.empty()) return Forget(changes);
  Transactions& last = done[chosen.back()].changes;
  last.insert(last.end(), changes.begin(), changes.end());
}

const void* QORHistory::GetPlace() const {
  QORBaseUnknown* object = editor ? editor->GetUIActiveObject().GetLeafElement() : nullptr;
  return object ? object->GetImpl() : nullptr;
}

QORHistory::Documents QORHistory::GetNeeded() const {
  Documents documents = GetDocuments();
  documents.merge(Journal::Get().DocumentsOf(commands.GetUnfinished()));
  for (const Step& step : Steps().undone)
    if (step.maker == this || step.turner == this) {
      documents.insert(step.documents.begin(), step.documents.end());
      documents.insert(step.ground.begin(), step.ground.end());
    }
  return documents;
}

QORHistory::Documents QORHistory::ListAtWork() {
  Documents documents;
  for (const QORHistory* history : Steps().histories) documents.merge(history->GetNeeded());
  for (const auto* steps : {&Steps().done, &Steps().undone})
    for (const Step& step : *steps) documents.insert(step.documents.begin(), step.documents.end());
  return documents;
}

void QORHistory::Join(int first) { joined = joined ? std::min(joined, first) : first; }

// Whoever is still there in another window has what he did so far behind him, too. Where nobody did anything, it
// follows from the last step, or from what was cancelled since somebody built something from it. The step stays that of
// whoever did the work.
void QORHistory::CloseVisit(const QORBaseUnknown_var& place, const std::function<void()>& leave) {
  if (commands.HasStateCommands()) return;
  Gather();
  GiveBack(std::exchange(finished, {}));
  const void* left = place->GetImpl();
  JoinUndone(left, leave);
  const Documents documents = Journal::Get().DocumentsOf(current);
  const bool isSettled = !FindOtherAtWork(documents);
  bool isOnlyBuilt = Journal::Get().IsOnlyBuilt(current);
  QORUnicodeString visited;
  const QORHistory* maker = this;
  auto& done = Steps().done;
  for (auto step = done.end(); step != done.begin();) {
    --step;
    if (!Meet(step->documents, documents)) continue;
    if (step->place != left && !(isOnlyBuilt && isSettled)) break;
    if (isOnlyBuilt) maker = step->maker;
    if (!Journal::Get().IsOnlyBuilt(step->changes)) {
      visited = isOnlyBuilt ? step->visited : qor::AliasOf(place);
      isOnlyBuilt = false;
    }
    GiveBack(step->changes);
    step = done.erase(step);
  }
  for (Step& step : done)
    if (step.place == left) step.place = nullptr;
  if (current.empty()) return;
  const int last = current.back();
  Close();
  for (Step& step : done)  // there is none when its document has closed, and it need not be the newest
    if (std::ranges::count(step.changes, last)) {
      step.maker = maker;
      step.place = nullptr;  // he may be in another sketch already
      step.visited = visited;
    }
}

// Makes one step of what was undone in a place that people leave. What other windows did to the same documents since
// belongs to it, as that may be built from it.
void QORHistory::JoinUndone(const void* place, const std::function<void()>& leave) {
  auto& undone = Steps().undone;
  auto visit = std::ranges::find(undone.rbegin(), undone.rend(), place, &Step::place);
  if (visit == undone.rend()) return;
  visit->leave = leave;
  for (auto step = visit + 1; step != undone.rend(); ++step) {
    if (!Meet(step->documents, visit->documents)) continue;
    std::ranges::move(step->changes, std::back_inserter(visit->changes));
    step->changes.clear();
    visit->documents.merge(step->documents);
    visit->ground.merge(step->ground);
  }
  std::ranges::sort(visit->changes);
  std::erase_if(undone, [](const Step& step) { return step.changes.empty(); });
}

bool QORHistory::TakeBack(const Transactions& changes) {
  if (changes.empty()) return true;
  const bool isBuilt = Journal::Get().Withdraw(changes);
  std::erase_if(Steps().done, [](const Step& step) { return IsGone(step); });
  Open();
  return isBuilt;
}

void QORHistory::GiveUp() {
  GiveBack(std::exchange(finished, {}));
  TakeBack(Take());
}

void QORHistory::TurnBack(const Transactions& changes) { Journal::Get().Undo(changes); }

void QORHistory::TurnForward(const Transactions& changes) { Journal::Get().Redo(changes); }

void QORHistory::Forget(const Transactions& changes) { Journal::Get().Forget(changes); }

// The place of the newest step on what the user works on here, or the end. What he turned here belongs to it, also when
// that led out of the part that he was in.
std::size_t QORHistory::FindNewest(const std::vector<Step>& steps) const {
  if (!steps.empty() && steps.back().maker == this) return steps.size() - 1;  // mostly
  const Documents here = GetDocuments();
  for (std::size_t at = steps.size(); at--;)
    if (steps[at].maker == this || steps[at].turner == this || Meet(steps[at].documents, here)) return at;
  return steps.size();
}

// That one, and all steps since on any of its documents: their places, ascending. What one Undo took back comes again
// as a whole, or some of it would stay undone where the user does not see it.
std::vector<std::size_t> QORHistory::Choose(const std::vector<Step>& steps) const {
  auto isSameStroke = [&](std::size_t one, std::size_t other) {
    return steps[one].stroke && steps[one].stroke == steps[other].stroke;
  };
  std::size_t first = FindNewest(steps);
  while (first && first < steps.size() && isSameStroke(first - 1, first)) --first;
  std::vector<std::size_t> chosen;
  Documents touched;
  for (std::size_t end; first < steps.size(); first = end) {
    bool isTouched = chosen.empty();
    for (end = first; end < steps.size() && (end == first || isSameStroke(end, first)); ++end)
      isTouched |= Meet(steps[end].documents, touched);
    for (std::size_t at = first; isTouched && at < end; ++at) {
      chosen.push_back(at);
      touched.insert(steps[at].documents.begin(), steps[at].documents.end());
    }
  }
  if (FindOtherAtWork(touched)) chosen.clear();  // it would lose the ground under it
  return chosen;
}

static QORHistory::Before turnBefore = [](bool, bool) { return false; };

void QORHistory::EnterBefore(Before turn) { turnBefore = turn; }

// A suspended state command has changes of its own on top of the editor's steps: those must wait.
int QORHistory::CanUndo() {
  if (locked || qor::IsMouseHeld()) return 0;
  if (turnBefore(true, true)) return 1;
  if (auto* engine = commands.GetRunningEngine()) return engine->CanUndo();
  return !commands.HasStateCommands() && !Choose(Steps().done).empty();
}

int QORHistory::CanRedo() {
  if (locked || qor::IsMouseHeld()) return 0;
  if (turnBefore(false, true)) return 1;
  if (auto* engine = commands.GetRunningEngine()) return engine->CanRedo();
  return !commands.HasStateCommands() && !Choose(Steps().undone).empty();
}

static void Tell(const char* key, const QORUnicodeString& parameter) {
  qor::TellTogether([=] { return QORMsgCatalog::BuildMessage("QORFileCommand", key, &parameter, 1, key); });
}

// What goes or comes changes documents that the user may not see. He knows only what he did here himself last.
static void TellOfOthers(const char* key, const QORHistory::Documents& changed) {
  std::set<std::string> names;
  for (auto* one : changed) {
    QORUnicodeString name = static_cast<const QORDocument*>(one)->GetDisplayName();
    names.insert(std::filesystem::path(name.ToUtf8()).filename().string());
  }
  std::string list;
  for (const std::string& name : names) qor::AddToList(list, name);
  if (!list.empty()) Tell(key, list);
}

// The sketch that the user is in, or whatever else has no workshop of its own. He does not see there what goes outside.
static QORBaseUnknown_var FindInnerPlace(const QORFrmEditor* editor) {
  QORBaseUnknown_var place = editor ? editor->GetUIActiveObject().GetLeafElement() : nullptr;
  QORIUIActivate_var active = place;
  return active && active->GetWorkshop().IsNull() ? place : nullptr;
}

void QORHistory::Turn(std::vector<Step>& from, std::vector<Step>& to, void (*turn)(const Transactions&)) {
  const std::vector<std::size_t> chosen = Choose(from);
  Documents others;
  for (std::size_t at : chosen)
    if (from[at].maker != this) others.insert(from[at].documents.begin(), from[at].documents.end());
  for (auto* open : GetOpenDocuments()) others.erase(open);
  const QORBaseUnknown_var inner = FindInnerPlace(editor);
  const bool isEarlier = inner && from[FindNewest(from)].place != GetPlace();
  const int stroke = from[chosen.front()].changes.front();
  if (isEarlier) Tell(turn == TurnBack ? "UndoneOutside" : "RedoneOutside", qor::AliasOf(inner));
  std::vector<std::function<void()>> leaves;  // of places that people left before anything was built from the step
  for (std::size_t at : chosen | std::views::reverse) {
    Step step = std::move(from[at]);
    from.erase(from.begin() + at);
    step.ground.clear();
    step.stroke = turn == TurnBack ? stroke : 0;
    step.turner = this;
    auto isThere = [&](const QORHistory* history) { return history->GetPlace() == step.place; };
    if (auto leave = std::exchange(step.leave, nullptr); leave && std::ranges::none_of(Steps().histories, isThere))
      leaves.push_back(leave);
    if (turn == TurnBack && !step.visited.IsEmpty()) Tell("UndoneVisit", step.visited);
    if (turn == TurnBack)
      for (auto* document : step.documents) features::AddWithSources(*document, step.ground);
    turn(step.changes);
    to.push_back(std::move(step));
  }
  TellOfOthers(turn == TurnBack ? "UndoneElsewhere" : "RedoneElsewhere", others);
  Open();
  for (const auto& leave : leaves) leave();
}

int QORHistory::Undo() {
  if (!CanUndo()) return 0;
  if (turnBefore(true, false)) return 1;
  if (auto* engine = commands.GetRunningEngine())
    engine->Undo();
  else
    Turn(Steps().done, Steps().undone, TurnBack);
  return 1;
}

int QORHistory::Redo() {
  if (!CanRedo()) return 0;
  if (turnBefore(false, false)) return 1;
  if (auto* engine = commands.GetRunningEngine())
    engine->Redo();
  else
    Turn(Steps().undone, Steps().done, TurnForward);
  return 1;
}

QORHistory::Transactions QORHistory::FindStep(int transaction) {
  for (const Step& step : Steps().done)
    if (std::ranges::count(step.changes, transaction)) return step.changes;
  return {};
}

// ---- the no-engine

int QORDiaNoEngine::NewTransaction(int) {
  QORHistory::KeepOpen();
  history.HasChanges();  // what came before is nobody's but the step's
  current = Journal::Get().Begin();
  starts.push_back(current);
  return current;
}

int QORDiaNoEngine::CommitTransaction(int first, int) {
  history.Join(first);
  if (current >= first) current = 0;
  return 0;
}

int QORDiaNoEngine::IsEmptyTransaction(int number) const {
  auto next = std::upper_bound(starts.begin(), starts.end(), number);
  int end = next == starts.end() ? std::max(Journal::Get().Current(), seen) + 1 : *next;
  for (; number < end; ++number)
    if (!Journal::Get().IsEmpty(number)) return 0;
  return 1;
}

void QORDiaNoEngine::SetAvailable(int on) {
  available = on;
  history.SetLocked(!on);
}

QORUndoCommand::QORUndoCommand(QORCommand* command) : QORCommand(command, "QORUndoCommand") {
  RequestDelayedDestruction();
}

void QORUndoRequest::AddTransaction(int number) { qor::CurrentCommands().GetHistory().Join(number); }
