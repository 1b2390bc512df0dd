#include "features/journal/Journal.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <ranges>
#include <unordered_set>

#include "features/QORIUndoTransaction.h"
#include "features/QORSpecRoot.h"
#include "features/documents/links.h"
#include "features/records/Container.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "features/update/Basis.h"
#include "features/update/Spread.h"

namespace features {
// A container that undoes its own content, with the number that it gave its part of the transaction.
struct Participant {
  Ref<Container> container;
  int number;

  QORIUndoTransaction_var Face() const { return static_cast<Container*>(container); }
};

struct Journal::Transaction {
  int number;
  bool undone = false;
  std::vector<std::unique_ptr<Change>> changes;
  std::vector<Participant> participants;
  std::optional<Documents> changed;  // known once it is committed

  struct Contents {
    std::uint64_t before, after = 0;
  };

  std::map<Document*, Contents> contents;  // of the documents that features were changed in
  bool hasDeeds = false;                   // holds more than what updates do

  // A container with a content of its own may have changed where no feature did, as when a build fails halfway.
  void Close() {
    for (const Participant& p : participants) {
      Document* document = p.container->document;
      if (!document || p.Face()->IsEmptyTransaction(p.number)) continue;
      auto content = contents.try_emplace(document, document->content).first;
      if (content->second.before == document->content) document->SetChanged();
    }
    for (auto& [document, content] : contents) content.after = document->content;
  }

  // Where something else was done since, it is a content that there never was.
  void TurnContents(bool back) {
    for (auto& [document, content] : contents)
      if (document->content == (back ? content.after : content.before))
        document->content = back ? content.before : content.after;
      else
        document->SetChanged();
  }

  Documents GetDocuments() const {
    if (changed) return *changed;
    Documents documents;
    for (auto& [document, content] : contents)  // an error that is only noted in memory changes none
      if (document->content != content.before) documents.insert(document);
    for (const Participant& p : participants)
      if (!p.Face()->IsEmptyTransaction(p.number)) documents.insert(p.container->document);
    documents.erase(nullptr);
    return documents;
  }
};

static bool Meet(const Journal::Documents& a, const Journal::Documents& b) {
  return std::ranges::any_of(a, [&](auto* document) { return b.contains(document); });
}

Journal& Journal::Get() {
  static auto* journal = new Journal;
  return *journal;
}

// What kinds of features there are is nobody's step: others may use them by the time that one is undone.
bool Journal::Records(const Feature& feature) const {
  auto* document = feature.container->document;
  return open && !feature.DefinesKind() && !paused && !Session::Get().quiet && document && document->undoable;
}

bool Journal::IsDeed(const Feature& feature) const { return !updates && Records(feature); }

void Journal::Tell(Feature& feature, Deed deed) const {
  if (onDeed && IsDeed(feature)) onDeed(feature, deed);
}

void Journal::Enter(std::unique_ptr<Change> change) {
  Document* document = change->feature->container->document;
  if (change->Touches()) transactions.back()->contents.try_emplace(document, document->content);
  transactions.back()->hasDeeds |= change->Touches() && !updates;
  transactions.back()->changes.push_back(std::move(change));
}

auto Journal::From(int number) const {
  return std::ranges::lower_bound(transactions, number, {}, [](auto& t) { return t->number; });
}

int Journal::Begin() {
  Commit();
  open = ++newest;
  transactions.push_back(std::make_unique<Transaction>(Transaction{open, false, {}, {}, {}, {}}));
  for (Document* document : Session::Get().documents)
    if (document->compound) Join(*document->compound);
  return open;
}

Journal::OfUpdate::OfUpdate() : number(0) {
  Journal& journal = Get();
  ++journal.updates;
  if (!journal.open && !journal.transactions.empty()) number = journal.Begin();
}

Journal::OfUpdate::~OfUpdate() {
  --Get().updates;
  if (number && Get().open == number) Get().GiveAway();
}

// Adds the open transaction to the last one on the same documents. Without one it is no step. What was undone on them
// can't be done again on top of it.
void Journal::GiveAway() {
  Commit();
  auto given = std::move(transactions.back());
  transactions.pop_back();
  const Documents documents = given->GetDocuments();
  if (undone) Drop(1, newest, [&](auto& t) { return t.undone && Meet(t.GetDocuments(), documents); });
  undone = std::ranges::any_of(transactions, [](auto& t) { return t->undone; });

  Documents reached = documents;
  if (reached.empty())  // nothing was built, but what is inactive is up to date now
    for (auto& change : given->changes) reached.insert(change->feature->container->document);
  auto to = std::find_if(transactions.rbegin(), transactions.rend(),
                         [&](auto& t) { return !t->undone && Meet(t->GetDocuments(), reached); });
  bool isStep = to != transactions.rend();
  if (!isStep) transactions.push_back(std::move(given));
  if (!isStep) return Forget(newest, newest);
  std::ranges::move(given->changes, std::back_inserter((*to)->changes));
  std::ranges::move(given->participants, std::back_inserter((*to)->participants));
  (*to)->changed->insert(documents.begin(), documents.end());
  for (auto& [document, content] : given->contents)
    if (auto& whole = (*to)->contents.try_emplace(document, content).first->second; whole.after == content.before)
      whole.after = content.after;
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
  done.changed = done.GetDocuments();
  done.Close();
  open = 0;
}

void Journal::Abort() {
  if (!open) return;
  int dropped = std::exchange(open, 0);
  transactions.back()->Close();
  Turn({transactions.back().get()}, true);
  Forget(dropped, dropped);
}

Journal::Transaction* Journal::Find(int number) const {
  auto at = From(number);
  return at != transactions.end() && (*at)->number == number ? at->get() : nullptr;
}

bool Journal::IsEmpty(int number) const {
  Transaction* asked = Find(number);
  return !asked || (asked->changes.empty() && std::ranges::all_of(asked->participants, [](const Participant& p) {
                      return p.Face()->IsEmptyTransaction(p.number) != 0;
                    }));
}

bool Journal::IsOnlyBuilt(const std::vector<int>& numbers) const {
  return std::ranges::none_of(numbers, [&](int number) {
    Transaction* asked = Find(number);
    return asked && asked->hasDeeds;
  });
}

Journal::Documents Journal::DocumentsOf(const std::vector<int>& numbers) const {
  Documents documents;
  for (int number : numbers)
    if (Transaction* asked = Find(number)) documents.merge(asked->GetDocuments());
  return documents;
}

// What can be turned in that direction.
Journal::Range Journal::Between(int first, int last, bool back) const {
  Range range;
  for (auto& t : std::ranges::subrange(From(first), transactions.end())) {
    if (t->number > last) break;
    if (t->undone != back) range.push_back(t.get());
  }
  return range;
}

void Journal::Undo(int first, int last) {
  Commit();
  Turn(Between(first, last, true), true);
}

void Journal::Redo(int first, int last) {
  Commit();
  Turn(Between(first, last, false), false);
}

// What steps that stay done have exchanged since on the same features.
std::vector<Change*> Journal::FindNewer(const Range& range) const {
  std::unordered_set<Feature*> turned;
  for (Transaction* t : range)
    for (auto& change : t->changes)
      if (change->kind != ChangeKind::Part) turned.insert(change->feature);
  std::vector<Change*> newer;
  for (auto& t : std::ranges::subrange(From(range.back()->number + 1), transactions.end()))
    for (auto& change : t->changes)
      if (!t->undone && change->kind != ChangeKind::Part && turned.contains(change->feature))
        newer.push_back(change.get());
  return newer;
}

void Journal::Turn(const Range& range, bool back) {
  if (range.empty()) return;
  std::vector<Ref<Feature>> all, touched;  // in the order of the changes
  std::unordered_set<Feature*> known, listed;
  for (Transaction* t : range)
    for (auto& change : t->changes) {
      if (known.insert(change->feature).second) all.push_back(change->feature);
      if (change->Touches() && listed.insert(change->feature).second) touched.push_back(change->feature);
    }
  if (onTurn) onTurn(true, touched);

  auto reached = ReachedFrom(all);  // while they depend on it, and when they do so again
  for (auto& feature : reached) TrustState(*feature);
  {
    Pause pause;
    // So a value depends on which steps are done, and not on the order in which they were turned.
    const std::vector<Change*> newer = FindNewer(range);
    for (Change* change : newer | std::views::reverse) change->Turn();
    if (back)
      for (Transaction* t : range | std::views::reverse) {
        for (Participant& p : t->participants | std::views::reverse) p.Face()->AbortTransaction(p.number);
        for (auto& change : t->changes | std::views::reverse) change->Turn();
        t->TurnContents(back);
      }
    else
      for (Transaction* t : range) {
        for (auto& change : t->changes) change->Turn();
        for (Participant& p : t->participants) p.Face()->RedoTransaction(p.number);
        t->TurnContents(back);
      }
    for (Change* change : newer) change->Turn();
  }
  for (Transaction* t : range) t->undone = back;
  undone |= back;
  for (auto& feature : all)
    if (!feature->IsNull()) ConnectLinks(*feature);
  std::ranges::copy(ReachedFrom(all), std::back_inserter(reached));
  FindStates(reached);
  if (onTurn) onTurn(false, touched);
  if (onTurned) onTurned(range.front()->number, range.back()->number, back);
}

void Journal::Forget(int first, int last) {
  Drop(first, last, [&](auto& t) { return t.number != open; });
}

// With the last change of a feature it may go itself, and with that a window, whose history forgets steps here too. So
// whatever is forgotten leaves the journal first and is destroyed afterwards.
template <class List, class Choice>
static void TakeOut(List& from, List& forgotten, Choice&& isChosen) {
  auto chosen = std::ranges::stable_partition(from, std::not_fn(isChosen));
  std::ranges::move(chosen, std::back_inserter(forgotten));
  from.erase(chosen.begin(), chosen.end());
}

void Journal::Drop(int first, int last, const std::function<bool(const Transaction&)>& isChosen) {
  std::vector<std::unique_ptr<Transaction>> forgotten;
  for (auto t = transactions.begin() + (From(first) - transactions.begin());
       t != transactions.end() && (*t)->number <= last;) {
    if (!isChosen(**t)) {
      ++t;
      continue;
    }
    forgotten.push_back(std::move(*t));
    t = transactions.erase(t);
  }
  for (auto& t : forgotten)
    for (Participant& p : t->participants)
      if (QORIUndoTransaction_var face = p.Face()) face->ForgetTransaction(p.number);
}

// Those that are done and not in the file, or undone and still in it. Contents are numbered in the order in which they
// came about. A transaction that is older than the last save may have grown by an update since, but what was done in it
// was saved.
std::set<int> Journal::ListUnsaved(const Document& document) const {
  std::set<int> numbers;
  for (auto& t : transactions) {
    auto content = t->contents.find(const_cast<Document*>(&document));
    if (content == t->contents.end()) continue;
    const bool isSaved =
        t->undone ? content->second.after <= document.savedContent : content->second.before < document.savedContent;
    if (isSaved == t->undone) numbers.insert(t->number);
  }
  return numbers;
}

void Journal::Forget(const Document& document) {
  if (onThrownAway && document.IsChanged()) onThrownAway(document, ListUnsaved(document));
  std::vector<std::unique_ptr<Change>> changes;
  std::vector<Participant> participants;
  for (auto& t : transactions) {
    TakeOut(t->changes, changes, [&](auto& change) { return change->feature->container->document == &document; });
    TakeOut(t->participants, participants, [&](Participant& p) { return p.container->document == &document; });
    if (t->changed) t->changed->erase(&document);
    t->contents.erase(const_cast<Document*>(&document));
  }
  if (onForgotten) onForgotten(document);
}
}  // namespace features
