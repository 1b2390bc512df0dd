#pragma once
// Undo and redo. The journal keeps transactions, one after the other, each a list of changes that can be turned back
// and forward again. Only the operations of Feature enter changes; writes with no transaction open are not undoable.
#include <functional>
#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "features/records/Feature.h"

class QORError;

namespace features {
class Document;

struct Change {
  Change(Feature& feature, ChangeKind kind) : feature(&feature), kind(kind) {}

  virtual ~Change() = default;
  virtual void Turn() = 0;  // back, or forward again

  bool Touches() const { return kind != ChangeKind::Mark; }

  Ref<Feature> feature;
  ChangeKind kind;
};

class Journal {
 public:
  static Journal& Get();

  int Begin();    // its number, above 0; commits the one still open
  void Commit();  // the open one
  void Abort();   // turns the open one back and forgets it

  int Current() const { return open; }  // 0: none

  int Newest() const { return newest; }  // whether it is open or not

  bool IsPaused() const { return paused; }

  bool Records(const Feature&) const;  // whether undo takes back what is done to it now

  bool MayRedo() const { return undone; }  // also for a while after all was done again

  bool IsEmpty(int number) const;                           // also asks the containers that undo their own content
  bool IsOnlyBuilt(const std::vector<int>& numbers) const;  // nobody has done more in them than update
  // Newer work on the same documents stays, also where it stands on what is turned: what was up to date after it is
  // built anew as part of it.
  void Undo(const std::vector<int>& numbers);
  void Redo(const std::vector<int>& numbers);
  bool Withdraw(const std::vector<int>& numbers);  // undoes them for good; false when something could not be built anew
  void Undo(int first, int last);
  void Redo(int first, int last);
  void Without(std::vector<int> numbers, const std::function<void()>& work);  // which finds them undone
  void Forget(const std::vector<int>& numbers);                               // they can't be undone any more
  void Forget(int first, int last);

  // Runs the work as part of what is under way. An error that it throws is answered, for the caller to end, after all
  // that the work changed was taken back.
  QORError* AllOrNothing(const std::function<void()>& work);

  bool IsPassing() const { return passing; }  // what is undone now is done again at once

  void Forget(const Document&);  // it closes

  // Told before (true) and after an undo, redo or abort, with the features touched, each once, also fathers whose list
  // of children changes. One pair for a whole range.
  std::function<void(bool before, const std::vector<Ref<Feature>>& touched)> onTurn;
  // Told afterwards which transactions were turned, for records kept beside the model.
  std::function<void(int first, int last, bool back)> onTurned;

  // Told of what somebody does to a feature, at once; not of what an update does. What goes is told while it still
  // stands in its place, and before what it holds.
  enum Deed { Made, Changed, Removed };

  std::function<void(Feature&, Deed)> onDeed;
  void Tell(Feature& feature, Deed deed) const;
  bool IsDeed(const Feature&) const;  // what is done to it now

  // What was changed by those transactions. To mark something as out of date is no change of the document it is in.
  using Documents = std::set<const Document*>;
  Documents DocumentsOf(const std::vector<int>& numbers) const;
  std::function<void(const Document&)> onForgotten;  // it closes, and nothing of it can be undone any more
  // By which transactions it was changed since it was saved. Undone ones that its file still has count, too.
  std::set<int> ListUnsaved(const Document&) const;
  // Told of these before that, while its features still stand there.
  std::function<void(const Document&, const std::set<int>& numbers)> onThrownAway;

  // The engine's side.
  // Holds what an update changes while it lives. Outside of any transaction that belongs to the last one on the same
  // documents: else undo would put old states on new results. It ends the redo on them.
  class OfUpdate {
   public:
    OfUpdate();
    ~OfUpdate();
    OfUpdate(const OfUpdate&) = delete;

   private:
    int number;  // 0: there is no need for one
  };

  void Join(Container&);  // a new container that undoes its own content takes part from now on
  template <class Work>
  void Record(Feature& feature, Work work,
              ChangeKind kind = ChangeKind::Part);  // work(feature) turns the change, each time it is called

  // Changes made while one lives are not recorded, and no reason to save: turns themselves, and what features do while
  // they are asked.
  class Pause {
   public:
    Pause() { ++Get().paused; }

    ~Pause() { --Get().paused; }

    Pause(const Pause&) = delete;
  };

 private:
  struct Transaction;
  using Range = std::vector<Transaction*>;
  void Enter(std::unique_ptr<Change>);
  void GiveAway(int first);
  void GoOn(int number);
  auto From(int number) const;  // where it stands, or the next one
  Transaction* Find(int number) const;

  enum Way { Forward, Back, Away };  // the last one for good

  Range Choose(Way, const std::function<bool(int)>& isMeant) const;
  std::vector<Change*> FindNewer(const Range&) const;
  static std::vector<Change*> ChangesOf(const Range&);
  static bool Holds(const Range&, const Transaction&);
  Range FindOnTop(const Range&) const;
  void Drop(int first, int last, const std::function<bool(const Transaction&)>& isChosen);
  bool Turn(const Range&, Way);
  void Exchange(const Range&, Way);
  void ExchangeInPassing(Transaction&, Way);
  void Clear(Transaction&);
  void Tell(const Range&, Way) const;
  bool Pass(const Range&, const Range& onTop, Way, const std::vector<Ref<Feature>>& touched);
  void TellInPassing(bool before, const std::vector<Ref<Feature>>& touched);
  std::vector<Ref<Feature>> ListBuilt(const Transaction&) const;
  bool BuildAgain(Transaction&, const std::vector<Ref<Feature>>& built, bool isForAMoment);
  std::vector<std::unique_ptr<Transaction>> transactions;  // their numbers grow
  int open = 0, newest = 0, paused = 0, updates = 0;
  bool undone = false;  // there may be transactions that were undone
  bool passing = false;
};

template <class Work>
void Journal::Record(Feature& feature, Work work, ChangeKind kind) {
  struct Made : Change {
    Made(Feature& feature, ChangeKind kind, Work&& work) : Change(feature, kind), work(std::move(work)) {}

    void Turn() override { work(*feature); }

    Work work;
  };

  if (Records(feature)) Enter(std::make_unique<Made>(feature, kind, std::move(work)));
}
}  // namespace features
