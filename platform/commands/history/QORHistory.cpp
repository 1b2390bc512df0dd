// The journal of the model numbers its transactions; a step is a set of those numbers. Wherever a step or an interval
// of the no-engine begins, a new transaction begins.
#include "commands/history/QORHistory.h"

#include <algorithm>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/QORDiaNoEngine.h"
#include "commands/dialogs/QORUndoCommand.h"
#include "commands/dialogs/engine.h"
#include "commands/history/turn.h"
#include "features/journal/Journal.h"

QOR_REGISTER(QORUndoCommand, Implementation, "CommandKit")

using features::Journal;

static int seen = 0;  // number of the newest transaction that belongs to a history, or to nobody

QORHistory::~QORHistory() {
  for (const auto& steps : {done, undone})
    for (const auto& step : steps) Forget(step);
}

void QORHistory::Open() {
  Journal& journal = Journal::Get();
  int open = journal.Current();
  if (!open || !journal.IsEmpty(open)) open = journal.Begin();
  seen = open - 1;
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
  for (int number = seen + 1; number < next; ++number)
    if (journal.IsEmpty(number))
      journal.Forget(number, number);
    else
      current.push_back(number);
  seen = next - 1;
}

bool QORHistory::HasChanges() {
  Gather();
  return !current.empty();
}

QORHistory::Transactions QORHistory::Take() {
  Gather();
  return std::exchange(current, {});
}

void QORHistory::GiveBack(const Transactions& changes) {
  current.insert(current.end(), changes.begin(), changes.end());
  std::sort(current.begin(), current.end());
}

void QORHistory::Close() {
  Gather();
  if (commands.HasStateCommands()) return;
  while (joined && !done.empty() && done.back().back() >= joined) {
    GiveBack(done.back());
    done.pop_back();
  }
  joined = 0;
  if (current.empty()) return;
  for (const auto& step : std::exchange(undone, {})) Forget(step);
  done.push_back(std::exchange(current, {}));
}

void QORHistory::Join(int first) { joined = joined ? std::min(joined, first) : first; }

void QORHistory::TakeBack(const Transactions& changes) {
  if (changes.empty()) return;
  TurnBack(spared);
  TurnBack(changes);
  TurnForward(spared);
  Forget(changes);
  Open();
}

// Calls the work with first and last number of each run of transactions that nobody else's lie between, so that a whole
// step has one pair of document events.
template <class Work>
static void ForRanges(QORHistory::Transactions changes, bool newestFirst, Work&& work) {
  std::sort(changes.begin(), changes.end());
  std::vector<std::pair<int, int>> ranges;
  for (int number : changes) {
    bool joins = !ranges.empty();
    for (int between = joins ? ranges.back().second + 1 : number; joins && between < number; ++between)
      joins = Journal::Get().IsEmpty(between);
    if (joins)
      ranges.back().second = number;
    else
      ranges.push_back({number, number});
  }
  if (newestFirst) std::reverse(ranges.begin(), ranges.end());
  for (auto [first, last] : ranges) work(first, last);
}

void QORHistory::TurnBack(const Transactions& changes) {
  ForRanges(changes, true, [](int first, int last) { Journal::Get().Undo(first, last); });
}

void QORHistory::TurnForward(const Transactions& changes) {
  ForRanges(changes, false, [](int first, int last) { Journal::Get().Redo(first, last); });
}

void QORHistory::Forget(const Transactions& changes) {
  ForRanges(changes, false, [](int first, int last) { Journal::Get().Forget(first, last); });
}

// A suspended state command has changes of its own on top of the editor's steps: those must wait.
int QORHistory::CanUndo() {
  if (locked) return 0;
  if (auto* engine = commands.GetRunningEngine()) return engine->CanUndo();
  return !commands.HasStateCommands() && !done.empty();
}

int QORHistory::CanRedo() {
  if (locked) return 0;
  if (auto* engine = commands.GetRunningEngine()) return engine->CanRedo();
  return !commands.HasStateCommands() && !undone.empty();
}

int QORHistory::Undo() {
  if (!CanUndo()) return 0;
  if (auto* engine = commands.GetRunningEngine()) {
    engine->Undo();
    return 1;
  }
  undone.push_back(std::move(done.back()));
  done.pop_back();
  TurnBack(undone.back());
  Open();
  return 1;
}

int QORHistory::Redo() {
  if (!CanRedo()) return 0;
  if (auto* engine = commands.GetRunningEngine()) {
    engine->Redo();
    return 1;
  }
  done.push_back(std::move(undone.back()));
  undone.pop_back();
  TurnForward(done.back());
  Open();
  return 1;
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
