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
#include "features/update/Spread.h"
#include "features/update/Update.h"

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
  bool isUndermined = false;  // work that it was made on top of was taken back since
  std::vector<std::unique_ptr<Change>> changes;
  std::vector<Participant> participants;
  std::optional<Documents> changed;  // known once it is committed

  struct Contents {
    std::uint64_t before, after = 0;
  };

  std::map<Document*, Contents> contents;  // of the documents that features were changed in

  void Close() {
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
    for (auto& change : changes)
      if (change->touches) documents.insert(change->feature->container->document);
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

void Journal::TellChange(Feature& feature, Name name) {
  Document* document = feature.container->document;
  bool isPassedBy = (!open || paused) && !isTurning && !transactions.empty() && document && document->undoable;
  if (isPassedBy && !feature.DefinesKind()) passedBy[{&feature, name}] = Session::Get().stamp;
}

void Journal::Enter(std::unique_ptr<Change> change) {
  Document* document = change->feature->container->document;
  if (change->touches) transactions.back()->contents.try_emplace(document, document->content);
  if (change->touches && !marks.empty()) DropMarks({document});
  transactions.back()->changes.push_back(std::move(change));
}

auto Journal::From(int number) const {
  return std::ranges::lower_bound(transactions, number, {}, [](auto& t) { return t->number; });
}

int Journal::Begin() {
  Commit();
  open = ++newest;
  transactions.push_back(std::make_unique<Transaction>(Transaction{open, false, false, {}, {}, {}, {}}));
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

// What is marked as out of date in documents that were worked on since stays so.
void Journal::LookBehind(const Range& range, const Documents& turned) {
  goneOn.clear();
  for (auto& t : std::ranges::subrange(From(range.back()->number), transactions.end())) {
    if (t->undone || t.get() == range.back()) continue;
    Documents documents = t->GetDocuments();
    t->isUndermined |= Meet(documents, turned);
    goneOn.merge(documents);
  }
  for (auto* document : turned) goneOn.erase(document);
}

// Nobody knows which of its attributes: any of them may have been.
static void AddAsChanged(Changes& changes, Feature& feature) {
  changes[{&feature, Itself}] = Session::Get().stamp;
  for (const Slot& slot : feature.slots) changes[{&feature, slot.name}] = Session::Get().stamp;
}

// What was done later and stays, as when a command is cancelled after others have worked in other windows.
Changes Journal::ChangesAbove(const Range& range, const Documents& turned) const {
  Changes above;
  for (auto& t : std::ranges::subrange(From(range.back()->number + 1), transactions.end()))
    if (!t->undone && Meet(t->GetDocuments(), turned))
      for (auto& change : t->changes)
        if (change->touches) AddAsChanged(above, *change->feature);
  return above;
}

// Below others nothing is as it was: who has returned to a former state may read what they did, and who stays as he is
// may have been built from what is turned.
static std::vector<Ref<Feature>> PartedFromInputs(const Changes& above, const std::vector<Ref<Feature>>& touched,
                                                  const std::unordered_set<const Feature*>& returned,
                                                  const Journal::Documents& turned) {
  Changes below;
  for (auto& feature : touched) AddAsChanged(below, *feature);
  std::vector<Ref<Feature>> parted;
  for (auto* changes : {&above, &std::as_const(below)})
    for (auto& reader : BuiltBefore(*changes))
      if (turned.contains(reader->container->document) && returned.contains(reader) == (changes == &above))
        parted.push_back(reader);
  return parted;
}

static std::vector<Ref<Feature>> Outdate(Feature& feature) {
  return feature.clean ? MakeStale(feature) : MakeReadersStale(feature);
}

void Journal::Turn(const Range& range, bool back) {
  if (range.empty()) return;
  Documents turned;
  for (Transaction* t : range) turned.merge(t->GetDocuments());
  back ? LookBehind(range, turned) : goneOn.clear();
  isTurning = true;
  std::vector<Ref<Feature>> touched;
  std::unordered_set<Feature*> known, listed;

  struct Former {
    Feature* feature;
    bool clean;
    int stamp;
  };

  std::vector<Former> formers;  // what each was before, in the order of the changes
  for (Transaction* t : range)
    for (auto& change : t->changes) {
      Feature& feature = *change->feature;
      if (known.insert(&feature).second) formers.push_back({&feature, feature.clean, feature.stamp});
      if (!change->touches) continue;
      if (listed.insert(change->feature).second) touched.push_back(change->feature);
    }
  if (onTurn) onTurn(true, touched);

  {
    Pause pause;
    if (back)
      for (Transaction* t : range | std::views::reverse) {
        isUndermined = t->isUndermined;
        for (Participant& p : t->participants | std::views::reverse) p.Face()->AbortTransaction(p.number);
        for (auto& change : t->changes | std::views::reverse) change->Turn();
        t->TurnContents(back);
      }
    else
      for (Transaction* t : range) {
        isUndermined = t->isUndermined;
        for (auto& change : t->changes) change->Turn();
        for (Participant& p : t->participants) p.Face()->RedoTransaction(p.number);
        t->TurnContents(back);
      }
  }
  goneOn.clear();  // later changes of these documents are new ones
  isUndermined = false;
  for (Transaction* t : range) t->undone = back;
  undone |= back;
  for (auto& [feature, clean, stamp] : formers)
    if (!feature->IsNull()) ConnectLinks(*feature);
  DropMarks(turned);
  // The same one in every run: features of several containers may have the same number.
  auto inOrder = [](auto& features) { std::ranges::stable_sort(features, {}, [](auto& f) { return f->number; }); };
  // What was built from work in its own document that is turned here stays behind, whatever it reads elsewhere.
  inOrder(doubted);
  std::erase_if(doubted, [&](auto& feature) {
    bool isLasting = !feature->IsNull() && turned.contains(feature->container->document);
    if (isLasting) Outdate(*feature);
    return isLasting;
  });
  // What was turned may read other documents, which have gone on since.
  for (auto& [feature, clean, stamp] : formers)
    if (!feature->IsNull() && feature->clean && IsBehind(*feature)) Doubt(*feature);
  inOrder(doubted);
  for (auto& feature : std::exchange(doubted, {}))
    if (!feature->IsNull()) MarkAsBehind(*feature);
  TakeMarksBack();
  auto older = BuiltBefore(passedBy);
  if (Changes above = ChangesAbove(range, turned); !above.empty()) {
    std::unordered_set<const Feature*> returned;
    for (auto& [feature, clean, stamp] : formers)
      if (feature->stamp != stamp || feature->clean != clean) returned.insert(feature);
    std::ranges::move(PartedFromInputs(above, touched, returned, turned), std::back_inserter(older));
  }
  for (auto& [feature, clean, stamp] : formers)  // others may have left what it reads out of date since
    if (!feature->IsNull() && feature->clean && HasStaleInput(*feature)) older.emplace_back(feature);
  inOrder(older);
  for (auto& feature : older)
    if (!feature->IsNull() && !QORISpecObject_var(&*feature)->IsInactive()) Outdate(*feature);
  isTurning = false;

  std::vector<Ref<Feature>> changed;
  for (auto& [feature, clean, stamp] : formers)
    if (feature->clean != clean && !feature->IsNull()) changed.emplace_back(feature);
  inOrder(changed);
  for (auto& feature : changed) Publish(*feature, QORSpecRoot::UpdateStampEvent);
  if (onTurn) onTurn(false, touched);
  if (onTurned) onTurned(range.front()->number, range.back()->number, back);
}

void Journal::MarkAsBehind(Feature& feature) {
  Mark mark{&feature, Outdate(feature), {}};
  for (auto& gone : mark.gone) mark.documents.insert(gone->container->document);
  mark.documents.insert(feature.container->document);
  marks.push_back(std::move(mark));
}

void Journal::DropMarks(const Documents& changed) {
  std::erase_if(marks, [&](const Mark& mark) { return Meet(mark.documents, changed); });
}

// When all that a document reads is back as it was at its last update, the marks go.
void Journal::TakeMarksBack() {
  Documents behind;
  for (bool more = true; std::exchange(more, false);)
    for (const Mark& mark : marks)
      if (Meet(mark.documents, behind) || mark.feature->IsNull() || IsBehind(*mark.feature)) {
        auto before = behind.size();
        behind.insert(mark.documents.begin(), mark.documents.end());
        more |= behind.size() > before;
      }
  std::vector<Ref<Feature>> back;
  std::erase_if(marks, [&](Mark& mark) {
    if (Meet(mark.documents, behind)) return false;
    std::ranges::move(mark.gone, std::back_inserter(back));
    return true;
  });
  for (auto& feature : back)
    if (!feature->IsNull()) feature->SetState(true, feature->stamp);
  for (auto& feature : back)
    if (!feature->IsNull()) Publish(*feature, QORSpecRoot::UpdateStampEvent);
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
  Changes past;  // nothing is left to turn
  if (transactions.empty()) past.swap(passedBy);
  for (auto& t : forgotten)
    for (Participant& p : t->participants)
      if (QORIUndoTransaction_var face = p.Face()) face->ForgetTransaction(p.number);
}

void Journal::Forget(const Document& document) {
  std::vector<std::unique_ptr<Change>> changes;
  std::vector<Participant> participants;
  const Changes past = passedBy;
  std::erase_if(passedBy, [&](auto& change) { return change.first.first->container->document == &document; });
  for (auto& t : transactions) {
    TakeOut(t->changes, changes, [&](auto& change) { return change->feature->container->document == &document; });
    TakeOut(t->participants, participants, [&](Participant& p) { return p.container->document == &document; });
    if (t->changed) t->changed->erase(&document);
    t->contents.erase(const_cast<Document*>(&document));
  }
  DropMarks({&document});
  if (onForgotten) onForgotten(document);
}
}  // namespace features
