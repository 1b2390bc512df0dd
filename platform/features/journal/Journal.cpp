#include "features/journal/Journal.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "features/QORIUndoTransaction.h"
#include "features/records/Container.h"
#include "features/records/Document.h"
#include "features/records/Session.h"

namespace features {
// A container that undoes its own content, with the number that it gave its part of the transaction.
struct Participant {
  Ref<Container> container;
  int number;
  QORIUndoTransaction_var Face() const { return static_cast<Container*>(container); }
};
struct Journal::Transaction {
  int number;
  bool ofUpdate;
  std::vector<std::unique_ptr<Change>> changes;
  std::vector<Participant> participants;
};

Journal& Journal::Get() {
  static auto* journal = new Journal;
  return *journal;
}

bool Journal::Records(const Feature& feature) const {
  auto* document = feature.container->document;
  return open && !paused && !Session::Get().quiet && document && document->undoable;
}
void Journal::Enter(std::unique_ptr<Change> change) { transactions.back()->changes.push_back(std::move(change)); }

int Journal::Begin() { return Open(false); }
int Journal::BeginForUpdate() { return open || transactions.empty() ? 0 : Open(true); }
int Journal::Open(bool ofUpdate) {
  Commit();
  open = ++newest;
  transactions.push_back(std::make_unique<Transaction>(Transaction{open, ofUpdate, {}, {}}));
  for (Document* document : Session::Get().documents)
    if (document->compound) Join(*document->compound);
  return open;
}
void Journal::Join(Container& container) {
  if (!open || !container.document || !container.document->undoable) return;
  if (QORIUndoTransaction_var face = &container)
    transactions.back()->participants.push_back({&container, face->NewTransaction()});
  for (auto& member : std::vector(container.containers)) Join(*member);
}
void Journal::Commit() {
  if (!open) return;
  Transaction& done = *transactions.back();
  for (Participant& p : done.participants) p.Face()->CommitTransaction(p.number);
  open = 0;
}
void Journal::Abort() {
  if (!open) return;
  Transaction& dropped = *transactions.back();
  open = 0;
  Turn({&dropped}, true);
  transactions.pop_back();
}

Journal::Transaction* Journal::Find(int number) const {
  auto at = std::ranges::lower_bound(transactions, number, {}, [](auto& t) { return t->number; });
  return at != transactions.end() && (*at)->number == number ? at->get() : nullptr;
}
bool Journal::IsEmpty(int number) const {
  Transaction* asked = Find(number);
  return !asked || (asked->changes.empty() && std::ranges::all_of(asked->participants, [](const Participant& p) {
                      return p.Face()->IsEmptyTransaction(p.number) != 0;
                    }));
}
Journal::Range Journal::Between(int first, int last) const {
  Range range;
  for (auto& t : transactions)
    if (t->number >= first && (t->number <= last || t->ofUpdate))
      range.push_back(t.get());
    else if (t->number > last)
      break;
  return range;
}

void Journal::Undo(int first, int last) {
  Commit();
  Turn(Between(first, last), true);
}
void Journal::Redo(int first, int last) {
  Commit();
  Turn(Between(first, last), false);
}
void Journal::Turn(const Range& range, bool back) {
  std::vector<Ref<Feature>> touched;
  std::unordered_set<Feature*> met;
  for (Transaction* t : range)
    for (auto& change : t->changes)
      if (change->touches && met.insert(change->feature).second) touched.push_back(change->feature);
  if (onTurn) onTurn(true, touched);

  Pause pause;
  if (back)
    for (Transaction* t : range | std::views::reverse) {
      for (Participant& p : t->participants | std::views::reverse) p.Face()->AbortTransaction(p.number);
      for (auto& change : t->changes | std::views::reverse) change->Turn();
    }
  else
    for (Transaction* t : range) {
      for (auto& change : t->changes) change->Turn();
      for (Participant& p : t->participants) p.Face()->RedoTransaction(p.number);
    }
  if (onTurn) onTurn(false, touched);
  if (onTurned && !range.empty()) onTurned(range.front()->number, range.back()->number, back);
}

void Journal::Forget(int first, int last) {
  std::erase_if(transactions, [&](auto& t) { return t->number != open && t->number >= first && t->number <= last; });
}
void Journal::Forget(const Document& document) {
  for (auto& t : transactions) {
    std::erase_if(t->changes, [&](auto& change) { return change->feature->container->document == &document; });
    std::erase_if(t->participants, [&](Participant& p) { return p.container->document == &document; });
  }
}
}  // namespace features
