#pragma once
// The turn: everything that follows from one input. Windows and scripts go through it alike.
#include <functional>
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "commands/history/QORHistory.h"
#include "system/component.h"
#include "system/lists.h"

class QORCommandHeader;
class QORCommandSelector;
class QORCommandStack;

namespace qor {
// The selector and the commands of the current editor; without one, those of the program.
QORCommandSelector* CurrentSelector();
QORCommandStack& CurrentCommands();

// Runs work that others wrote: an error is told to the user and ended, and the frame goes on. False after an error.
bool Guarded(const std::function<void()>& work);

// The text goes to the message area of the frame and to the trace of this library.
void TellUser(const QORUnicodeString& text);

// What people lose by a step, or find changed beside what they did, is told in one message once the step is over: a
// second one would overwrite the first. An empty text is left out. What is only found when no input waits joins it.
// Who tells of a subject again after each change takes the place of what people still read of it. Where they read
// nothing of it any more, only news is told.
void TellTogether(std::function<QORUnicodeString()> describe, const void* subject = nullptr, bool isNews = true);

// The current selection as it was when this was made.
class FormerSelection {
 public:
  FormerSelection();
  void PutBack() const;

 private:
  QORListValQORBaseUnknown_var kept;
};

// Puts it back at the end.
class KeepSelection : FormerSelection {
 public:
  KeepSelection() = default;

  ~KeepSelection() { PutBack(); }

  KeepSelection(const KeepSelection&) = delete;
};

class Turn {
 public:
  static Turn& Get();

  void Input(const std::function<void()>& work);
  void Follow(const std::function<void()>& work);  // as an input that no undo takes back

  // While the user drags something, all inputs together are one action of his.
  void BeginGesture();

  void EndGesture();
  void UndoGesture();  // ends it, and takes back what it changed

  bool IsGesture() const { return gesture; }

  int Number() const { return number; }

  // Makes a command, or lets others make it, and remembers what that changed.
  QORCommand* Build(const std::function<QORCommand*()>& make);

  void Built(QORCommand*);      // starts by itself, unless somebody takes it
  void Requested(QORCommand*);  // asked for its activation
  void Take(QORCommand*);       // somebody else runs it
  void Stop(QORCommand*);       // ends as a cancelled command, once nothing of it runs any more
  bool IsStopped(const QORCommand*) const;
  void Destroy(QORCommand*);
  bool IsDestroyed(const QORCommand*) const;               // asked for it
  void Restart(QORCommandHeader*);                         // once this turn is over
  void WhenGone(QORCommand*, std::function<void()> work);  // the command was destroyed

  // Within the same step, after what runs.
  void Soon(std::function<void()> work) { WhenGone(nullptr, std::move(work)); }

  void DeleteLater(QORBaseUnknown*);       // releases the reference then
  void AtEnd(std::function<void()> work);  // after all that

  bool ServesUser() const { return inputs > 0; }  // not idle work

 private:
  void Finish();
  bool EndFinished();
  void DropDestroyed();
  bool StartDue();
  bool DeleteAsked();
  bool TellFollowers();
  bool RestartOrResume();

  struct Due {
    Weak<QORCommand> command;
    QORHistory::Transactions changes;  // by its construction
  };

  std::vector<Due> due;  // oldest first

  struct Follower {
    Weak<QORCommand> command;
    std::function<void()> work;
  };

  std::vector<Follower> followers;
  std::vector<Weak<QORCommand>> stopped, doomed;
  std::vector<QORCommandHeader*> restarts;
  std::vector<QORBaseUnknown*> leftovers;
  std::vector<std::function<void()>> last;
  int depth = 0, inputs = 0, number = 0;
  bool gesture = false;
};
}  // namespace qor
