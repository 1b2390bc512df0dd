#pragma once
// What the user can take back in an editor, one step for each of his actions.
#include <vector>

class QORCommandStack;

class QORHistory {
 public:
  using Transactions = std::vector<int>;  // numbers in the journal, ascending, none empty

  explicit QORHistory(QORCommandStack& commands) : commands(commands) {}

  ~QORHistory();

  // For the user: inside a running state command its own steps count, else those of the editor. 1 when done.
  int CanUndo();
  int CanRedo();
  int Undo();
  int Redo();

  void SetLocked(bool on) { locked = on; }

  // For the frame.
  static void Open();                  // what follows can be undone
  static void KeepOpen();              // the same, in the middle of a turn
  static void Rest();                  // nothing can be undone until the next Open
  bool HasChanges();                   // since the last Take
  Transactions Take();                 // they become somebody else's step
  void GiveBack(const Transactions&);  // they belong to what is under way
  void Close();                        // what is under way becomes a step, unless a state command keeps it
  void Join(int first);                // with everything since that transaction

  // Undoes for good. Changes by the construction of a newcomer are spared: they are newer, and stay.
  void TakeBack(const Transactions&);

  void Spare(const Transactions& changes) { spared = changes; }

  // In the model only, whoever the steps belong to.
  static void TurnBack(const Transactions&);
  static void TurnForward(const Transactions&);
  static void Forget(const Transactions&);  // can't be redone any more

 private:
  void Gather();

  QORCommandStack& commands;
  std::vector<Transactions> done, undone;
  Transactions current, spared;
  int joined = 0;
  bool locked = false;
};
