#include "features/journal/Journal.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <ranges>
#include <unordered_set>

#include "features/QORISpecObject.h"
#include "features/QORIUndoTransaction.h"
#include "features/QORSpecRoot.h"
#include "features/documents/links.h"
#include "features/records/Container.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "features/update/Basis.h"
#include "features/update/Spread.h"
#include "system/errors.h"

namespace features {
// A container that undoes its own content, with the number that it gave its part of the transaction.
struct Participant {
  Ref<Container> container;
  int number;

  QORIUndoTransaction_var Face() const { return static_cast<Container*>(container); }
};

// With the last change of a feature it may go itself, and with that a window, whose history forgets steps here too. So
// whatever is forgotten leaves the journal first and is destroyed afterwards.
template <class List, class Choice>
static void TakeOut(List& from, List& forgotten, Choice&& isChosen) {
  auto chosen = std::ranges::stable_partition(from, std::not_fn(isChosen));
  std::ranges::move(chosen, std::back_inserter(forgotten));
  from.erase(chosen.begin(), chosen.end());
}

struct Journal::Transaction {
  int number;
  bool undone = false;
  std::vector<std::unique_ptr<Change>> changes = {};
  std::vector<Participant> participants = {};
  std::optional<Documents> changed = {};  // known once it is committed

  struct Contents {
    std::uint64_t before = 0, after = 0;
  };

  std::map<Document*, Contents> contents = {};  // of the documents that features were changed in
  bool hasDeeds = false;                        // holds more than what updates do

  // While steps are taken back in passing: what was up to date after this one, and what is built on it for a moment.
  std::vector<Ref<Feature>> built = {};
  std::unique_ptr<Transaction> meanwhile = {};

  // Containers of all open documents take part, and most of them have nothing to turn back afterwards.
  void LetIdleOnesGo() {
    std::vector<Participant> idle;
    TakeOut(participants, idle, [](const Participant& p) { return p.Face()->IsEmptyTransaction(p.number) != 0; });
    for (const Participant& p : idle) p.Face()->ForgetTransaction(p.number);
  }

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

  // Takes over what was done on top of it.
  void Grow(Transaction& given) {
    std::ranges::move(given.changes, std::back_inserter(changes));
    std::ranges::move(given.participants, std::back_inserter(participants));
    if (given.changed) changed->insert(given.changed->begin(), given.changed->end());
    for (auto& [document, content] : given.contents)
      if (auto& whole = contents.try_emplace(document, content).first->second; whole.after == content.before)
        whole.after = content.after;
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
  transactions.push_back(std::make_unique<Transaction>(Transaction{.number = open}));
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
  if (number && Get().open == number) Get().GiveAway(number);
}

// Adds all from this one on to the last transaction before them on the same documents. Without one it is no step. What
// was undone on them can't be done again on top of it.
void Journal::GiveAway(int first) {
  Commit();
  const auto whole = From(first);
  if (whole == transactions.end()) return;
  for (auto& next : std::ranges::subrange(whole + 1, transactions.cend())) (*whole)->Grow(*next);
  transactions.erase(whole + 1, transactions.end());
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
  (*to)->Grow(*given);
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
  done.LetIdleOnesGo();
  done.changed = done.GetDocuments();
  done.Close();
  open = 0;
}

void Journal::Abort() {
  if (!open) return;
  int dropped = std::exchange(open, 0);
  transactions.back()->Close();
  Turn({transactions.back().get()}, Back);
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
Journal::Range Journal::Choose(Way way, const std::function<bool(int)>& isMeant) const {
  Range range;
  for (auto& t : transactions)
    if (t->undone == (way == Forward) && isMeant(t->number)) range.push_back(t.get());
  return range;
}

static auto IsAmong(const std::vector<int>& numbers) {
  return [&](int number) { return std::ranges::count(numbers, number) > 0; };
}

static auto IsBetween(int first, int last) {
  return [=](int number) { return number >= first && number <= last; };
}

void Journal::Undo(const std::vector<int>& numbers) {
  Commit();
  Turn(Choose(Back, IsAmong(numbers)), Back);
}

void Journal::Redo(const std::vector<int>& numbers) {
  Commit();
  Turn(Choose(Forward, IsAmong(numbers)), Forward);
}

bool Journal::Withdraw(const std::vector<int>& numbers) {
  Commit();
  const bool isBuilt = Turn(Choose(Away, IsAmong(numbers)), Away);
  Forget(numbers);
  return isBuilt;
}

QORError* Journal::AllOrNothing(const std::function<void()>& work) {
  const int outer = open, first = Begin();
  QORError* error = qor::Guard(work);
  Commit();
  if (error) {
    const bool mayRedo = undone;
    Turn(Choose(Away, IsBetween(first, newest)), Away);
    Forget(first, newest);
    undone = mayRedo;
  }
  if (outer)
    GoOn(outer);
  else if (!error)
    GiveAway(first);
  return error;
}

// With a transaction that was open before, under its number, as others remember that. What came after it belongs to it.
// One that held nothing may have been forgotten meanwhile.
void Journal::GoOn(int number) {
  if (!Find(number)) return void(Begin());
  Transaction& whole = *Find(number);
  const auto rest = From(number) + 1;
  for (auto& given : std::ranges::subrange(rest, transactions.cend())) {
    whole.Grow(*given);
    whole.hasDeeds |= given->hasDeeds;
  }
  transactions.erase(rest, transactions.cend());
  whole.changed.reset();
  open = number;
  for (Document* document : Session::Get().documents)
    if (document->compound) Join(*document->compound);
}

void Journal::Undo(int first, int last) {
  Commit();
  Turn(Choose(Back, IsBetween(first, last)), Back);
}

void Journal::Redo(int first, int last) {
  Commit();
  Turn(Choose(Forward, IsBetween(first, last)), Forward);
}

// Documents that were as in their files when somebody last looked at them without some transactions. They are so again
// until something is done. But what stands on top of these is done anew each time, which counts as a content that there
// never was: by that alone they would always seem changed.
class SavedWithout {
 public:
  void Remember(const std::vector<int>& numbers, const std::vector<Ref<Document>>& saved) {
    without = numbers;
    contents.clear();
    for (auto& document : saved) contents.insert(ContentsOf(*document));
  }

  std::vector<Ref<Document>> List(const std::vector<int>& numbers) const {
    return ListOpen([&](auto& document) { return numbers == without && contents.contains(ContentsOf(document)); });
  }

  static std::vector<Ref<Document>> ListNow() {
    return ListOpen([](auto& document) { return !document.IsChanged(); });
  }

 private:
  using Contents = std::pair<std::uint64_t, std::uint64_t>;

  static Contents ContentsOf(const Document& document) { return {document.content, document.savedContent}; }

  static std::vector<Ref<Document>> ListOpen(const std::function<bool(const Document&)>& isMeant) {
    std::vector<Ref<Document>> open;
    for (Document* document : Session::Get().documents)
      if (isMeant(*document)) open.emplace_back(document);
    return open;
  }

  std::vector<int> without;
  std::set<Contents> contents;
};

// Whoever looks at what they made goes on with it afterwards. What was undone before stays so.
void Journal::Without(std::vector<int> numbers, const std::function<void()>& work) {
  static SavedWithout known;
  std::erase_if(numbers, [&](int number) {
    Transaction* asked = Find(number);
    return !asked || asked->undone;
  });
  if (numbers.empty()) return work();
  const bool wasOpen = open;
  auto turn = [&](Way way) {
    Commit();
    const bool before = std::exchange(passing, true);
    Turn(Choose(way, IsAmong(numbers)), way);
    passing = before;
    if (wasOpen) Begin();
  };
  auto saved = known.List(numbers);
  turn(Back);
  for (auto& document : saved) document->SetUnchanged();
  std::exception_ptr thrown;  // whatever it is, people go on with what they see
  try {
    work();
  } catch (...) {
    thrown = std::current_exception();
  }
  saved = SavedWithout::ListNow();
  turn(Forward);
  known.Remember(numbers, saved);
  if (thrown) std::rethrow_exception(thrown);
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

bool Journal::Holds(const Range& range, const Transaction& t) {
  return std::ranges::binary_search(range, t.number, {}, &Transaction::number);
}

// What was done since on the same documents, and on all that changed with these.
Journal::Range Journal::FindOnTop(const Range& range) const {
  Documents documents;
  for (Transaction* t : range) documents.merge(t->GetDocuments());
  Range onTop;
  for (auto& t : std::ranges::subrange(From(range.front()->number + 1), transactions.end())) {
    if (t->undone || Holds(range, *t) || !Meet(t->GetDocuments(), documents)) continue;
    onTop.push_back(t.get());
    documents.merge(t->GetDocuments());
  }
  return onTop;
}

static std::vector<Ref<Feature>> FeaturesOf(const std::vector<Change*>& changes) {
  std::vector<Ref<Feature>> features;  // in the order of the changes
  std::unordered_set<Feature*> known;
  for (Change* change : changes)
    if (known.insert(change->feature).second) features.push_back(change->feature);
  return features;
}

std::vector<Change*> Journal::ChangesOf(const Range& range) {
  std::vector<Change*> changes;
  for (Transaction* t : range) {
    for (auto& change : t->changes) changes.push_back(change.get());
    if (t->meanwhile) std::ranges::copy(ChangesOf({t->meanwhile.get()}), std::back_inserter(changes));
  }
  return changes;
}

bool Journal::Turn(const Range& range, Way way) {
  if (range.empty()) return true;
  const Range onTop = FindOnTop(range);
  std::vector<Change*> changes = ChangesOf(range);
  std::ranges::copy(ChangesOf(onTop), std::back_inserter(changes));
  std::erase_if(changes, [](Change* change) { return !change->Touches(); });
  const std::vector<Ref<Feature>> touched = FeaturesOf(changes);
  if (onTurn) onTurn(true, touched);
  bool isBuilt = true;
  if (onTop.empty())
    Exchange(range, way);
  else
    isBuilt = Pass(range, onTop, way, touched);
  if (onTurn) onTurn(false, touched);
  Tell(range, way);
  return isBuilt;
}

// What stands on top steps aside meanwhile, and is done again on what there is then. So nothing remembers what has gone
// from below it, and each step can be turned as if that had never been. What was up to date after a step is so again,
// at the latest once that was only taken back in passing.
bool Journal::Pass(const Range& range, const Range& onTop, Way way, const std::vector<Ref<Feature>>& touched) {
  const bool isForAMoment = passing && way == Back;
  Range all;
  std::ranges::merge(range, onTop, std::back_inserter(all), {}, &Transaction::number, &Transaction::number);
  for (Transaction* t : all | std::views::reverse) {
    const bool isOnTop = Holds(onTop, *t);
    if (!isOnTop && way == Forward) continue;
    if (t->built.empty() && (isOnTop || isForAMoment)) t->built = ListBuilt(*t);
    if (t->meanwhile) Clear(*t->meanwhile);
    t->meanwhile.reset();
    isOnTop ? ExchangeInPassing(*t, Back) : Exchange({t}, way);
  }
  bool areBuilt = true;
  for (Transaction* t : all) {
    const bool isOnTop = Holds(onTop, *t);
    if (!isOnTop && way != Forward) continue;
    isOnTop ? ExchangeInPassing(*t, Forward) : Exchange({t}, way);
    const std::vector<Ref<Feature>> built = isForAMoment ? t->built : std::exchange(t->built, {});
    auto isBehind = [](auto& feature) { return !feature->IsNull() && !feature->clean; };
    if (std::ranges::none_of(built, isBehind)) continue;
    if (way == Away && !t->hasDeeds) Clear(*t);  // else its results would be a step of their own
    TellInPassing(false, touched);               // whoever remembers something of how it was
    areBuilt &= BuildAgain(*t, built, isForAMoment);
    TellInPassing(true, touched);
  }
  return areBuilt;
}

void Journal::TellInPassing(bool before, const std::vector<Ref<Feature>>& touched) {
  const bool wasPassing = std::exchange(passing, true);
  if (onTurn) onTurn(before, touched);
  passing = wasPassing;
}

// A document whose content was another one before gets one that there never was.
void Journal::ExchangeInPassing(Transaction& t, Way way) {
  auto before = t.contents;
  for (auto& [document, content] : before) content.before = document->content;
  const bool wasPassing = std::exchange(passing, true);
  Exchange({&t}, way);
  passing = wasPassing;
  if (way != Forward) return;
  for (auto& [document, content] : before) content.after = document->content;
  t.contents = before;
}

// What is up to date now in the documents that it changed, of all that depends on it.
std::vector<Ref<Feature>> Journal::ListBuilt(const Transaction& t) const {
  std::vector<Ref<Feature>> features;
  for (auto& change : t.changes) features.push_back(change->feature);
  const Documents documents = t.GetDocuments();
  std::vector<Ref<Feature>> built = ReachedFrom(features);
  std::erase_if(built, [&](auto& feature) {
    return feature->IsNull() || !feature->clean || !documents.contains(feature->container->document);
  });
  return built;
}

// Whoever reads others comes after them, and brings them up to date. What fails stays as after any other update.
bool Journal::BuildAgain(Transaction& t, const std::vector<Ref<Feature>>& built, bool isForAMoment) {
  Begin();
  QORError* error = qor::Guard([&] {
    for (auto& feature : built | std::views::reverse)
      if (!feature->IsNull() && !feature->clean) QORISpecObject_var(&*feature)->Update(nullptr);
  });
  const bool isBuilt = !error;
  Flush(error);
  Commit();
  auto given = std::move(transactions.back());
  transactions.pop_back();
  if (isForAMoment)
    t.meanwhile = std::move(given);
  else
    t.Grow(*given);
  return isBuilt;
}

// Takes back all that it holds for good.
void Journal::Clear(Transaction& t) {
  Exchange({&t}, Away);
  for (Participant& p : t.participants) p.Face()->ForgetTransaction(p.number);
  t = Transaction{.number = t.number, .changed = Documents()};
}

void Journal::Exchange(const Range& range, Way way) {
  const bool back = way != Forward;
  const std::vector<Ref<Feature>> all = FeaturesOf(ChangesOf(range));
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
}

// Of each run that no other transaction lies between.
void Journal::Tell(const Range& range, Way way) const {
  std::vector<std::pair<int, int>> runs;
  bool goesOn = false;
  for (auto& t : std::ranges::subrange(From(range.front()->number), From(range.back()->number + 1))) {
    const bool isTurned = Holds(range, *t);
    if (isTurned && !goesOn) runs.push_back({t->number, t->number});
    if (isTurned) runs.back().second = t->number;
    if (isTurned || !IsEmpty(t->number)) goesOn = isTurned;
  }
  if (way != Forward) std::ranges::reverse(runs);
  for (auto [first, last] : runs)
    if (onTurned) onTurned(first, last, way != Forward);
}

void Journal::Forget(const std::vector<int>& numbers) {
  for (int number : numbers) Forget(number, number);
}

void Journal::Forget(int first, int last) {
  Drop(first, last, [&](auto& t) { return t.number != open; });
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
  std::vector<Ref<Feature>> built;
  auto leave = [&](Transaction& t) {
    TakeOut(t.changes, changes, [&](auto& change) { return change->feature->container->document == &document; });
    TakeOut(t.built, built, [&](auto& feature) { return feature->container->document == &document; });
    TakeOut(t.participants, participants, [&](Participant& p) { return p.container->document == &document; });
    if (t.changed) t.changed->erase(&document);
    t.contents.erase(const_cast<Document*>(&document));
  };
  for (auto& t : transactions) {
    leave(*t);
    if (t->meanwhile) leave(*t->meanwhile);
  }
  if (onForgotten) onForgotten(document);
}
}  // namespace features
