#pragma once
// Undo and redo. The journal keeps transactions, one after the other, each a list of changes that can be turned back
// and forward again. Only the operations of Feature enter changes; writes with no transaction open are not undoable.
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "features/records/Feature.h"

class QORIUndoTransaction;

namespace features {
struct Change {
  explicit Change(Feature& feature) : feature(&feature) {}
  virtual ~Change() = default;
  virtual void Turn() = 0;  // back, or forward again
  Ref<Feature> feature;
};

class Journal {
 public:
  static Journal& Get();

  int Begin();  // its number, above 0; commits the one still open
  void Commit();
  void Abort();                         // turns the open one back and forgets it
  int Current() const { return open; }  // 0: none
  bool IsEmpty(int number) const;       // also asks the containers that undo their own content
  // All transactions of the range, also those that updates opened by themselves right behind it.
  void Undo(int first, int last);
  void Redo(int first, int last);
  void Forget(int first, int last);  // they can't be undone any more
  bool HasTransactions() const { return !transactions.empty(); }

  // Told before (true) and after an undo, redo or abort, with the features touched, each once, also fathers whose list
  // of children changed. One pair for a whole range.
  std::function<void(bool before, const std::vector<Ref<Feature>>& touched)> onTurn;

  // The engine's side.
  int BeginForUpdate();  // belongs to the step before it
  template <class Work>
  void Record(Feature& feature, Work work);  // work(feature) turns the change, every time it is called

 private:
  struct Transaction;
  bool Records(const Feature&) const;
  void Enter(std::unique_ptr<Change>);
  std::vector<std::unique_ptr<Transaction>> transactions;
  int open = 0, last = 0;
};

template <class Work>
void Journal::Record(Feature& feature, Work work) {
  struct Made : Change {
    Made(Feature& feature, Work&& work) : Change(feature), work(std::move(work)) {}
    void Turn() override { work(*feature); }
    Work work;
  };
  if (Records(feature)) Enter(std::make_unique<Made>(feature, std::move(work)));
}
}  // namespace features
