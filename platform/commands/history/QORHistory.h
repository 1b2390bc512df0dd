#pragma once
// What the user can take back in an editor, one step for each of his actions. Steps of all editors stand in one order,
// and each knows the documents that it changed: who works on a document takes back what was done to it last, wherever
// that was, and nothing goes from below newer work.
#include <functional>
#include <set>
#include <vector>

#include "system/component.h"
#include "system/text.h"

class QORCommand;
class QORCommandStack;
class QORFrmEditor;

namespace features {
class Document;
}

class QORHistory {
 public:
  using Transactions = std::vector<int>;  // numbers in the journal, ascending, none empty
  using Documents = std::set<const features::Document*>;

  explicit QORHistory(QORCommandStack& commands, QORFrmEditor* editor = nullptr);
  ~QORHistory();
  QORHistory(const QORHistory&) = delete;

  // What the user asks for. In a running state command its own steps count, else those on his work here. 1 when done.
  int CanUndo();
  int CanRedo();
  int Undo();
  int Redo();

  // What goes back before any step, such as what people typed and did not confirm. Answers whether there is something,
  // after it has turned that, unless it was only asked.
  using Before = bool (*)(bool isBack, bool isAsked);

  static void EnterBefore(Before);

  void SetLocked(bool on) { locked = on; }

  // What the user works on here: the document of the window, that of the object worked in, and all that steps of this
  // editor have changed. Once those are undone, work of others from before them is out of reach again.
  Documents GetDocuments() const;
  Documents GetOpenDocuments() const;  // without those that only steps have changed

  // With what can be done again here, and all that was read for it.
  Documents GetNeeded() const;
  // In which something of the user's hangs on what is in memory: what he works on, what he has begun, and all steps.
  static Documents ListAtWork();

  // The step that was made with that transaction; empty while a command keeps it.
  static Transactions FindStep(int transaction);

  // What the frame calls.
  static void Open();                  // what follows can be undone
  static void KeepOpen();              // the same, in the middle of a turn
  static void Rest();                  // nothing can be undone until the next Open
  bool HasChanges();                   // since the last Take
  Transactions Take();                 // they become somebody else's step
  void GiveBack(const Transactions&);  // they belong to what is under way
  void Finish(const Transactions&);    // of a command that is over: they stay when one that still waits is given up
  void Close();                        // what is under way becomes a step, or work of the state command that runs
  void StandBeside();                  // what this turn changes is no work of that one
  void Join(int first);                // with everything since that transaction
  // What follows from leaving a place is one step with all that was done there, in whatever window. What was undone
  // there is one as well: who does it again from elsewhere leaves the place once more.
  void CloseVisit(const QORBaseUnknown_var& place, const std::function<void()>& leave);

  // Undoes for good. Whatever is newer stays. False when that could not be built again.
  bool TakeBack(const Transactions&);
  void GiveUp();  // the same with what is under way

  // In the model only, whoever the steps belong to.
  static void TurnBack(const Transactions&);
  static void TurnForward(const Transactions&);
  static void Forget(const Transactions&);  // can't be redone any more

 private:
  struct Step {
    Transactions changes;
    Documents documents;
    const QORHistory* maker;             // null once its editor has closed
    const void* place;                   // what the user worked in; null once what follows from that is done
    QORUnicodeString visited = {};       // the name of that, when several steps became one as people left it
    Documents ground = {};               // of an undone one: what it was made on, its documents and all that they read
    std::function<void()> leave = {};    // leaves its place again; set when it was undone before people left
    int stroke = 0;                      // of an undone one: the same for all that one Undo took back
    const QORHistory* turner = nullptr;  // where it was undone or done again last, and can be turned again
  };

  struct Order;
  static Order& Steps();
  static void Leave(const features::Document&);
  static bool IsGone(const Step&);  // nothing is left of it
  static void EndRedo(const Documents& changed, const QORHistory* maker);
  static void JoinUndone(const void* place, const std::function<void()>& leave);
  bool IsBeside() const;
  void Gather();
  void AddToLast(const Transactions&);
  const void* GetPlace() const;
  QORHistory* FindOtherAtWork(const Documents&) const;  // null: nobody has begun anything on them in another window
  std::size_t FindNewest(const std::vector<Step>&) const;
  std::vector<std::size_t> Choose(const std::vector<Step>&) const;
  void Turn(std::vector<Step>& from, std::vector<Step>& to, void (*turn)(const Transactions&));

  QORCommandStack& commands;
  QORFrmEditor* const editor;
  Transactions current, finished;  // none is left when a turn is over
  int joined = 0;
  int turnBeside = -1;  // the last one that stands beside
  bool locked = false;
};
