#pragma once
// The commands of an editor: the running one, those it suspended, and the default command below them all.
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "commands/history/QORHistory.h"

class QORCommandHeader;

namespace qor {
class StateEngine;
}

class QORCommandStack {
 public:
  explicit QORCommandStack(QORFrmEditor* editor = nullptr) : history(*this, editor) {}

  QORCommandStack(const QORCommandStack&) = delete;

  QORHistory& GetHistory() { return history; }

  QORCommand* GetRunning() const;                  // takes what the user does; the default command when no other runs
  QORCommandHeader* GetRunningHeader() const;      // that started the running one; null when none did
  qor::StateEngine* GetRunningEngine() const;      // of the innermost state command, null when none runs
  bool HasStartedNow() const;                      // the running one, in this turn
  bool HasStateCommands() const;                   // running or suspended
  bool IsStateCommandAtWork() const;               // running, and not suspended
  QORHistory::Transactions GetUnfinished() const;  // what state commands have changed that have not ended

  // Starts a command as its mode says. The changes are those its construction made.
  void Start(QORCommand*, const QORHistory::Transactions& built);
  void Cancel(QORCommand*);  // another took over, or the user stopped it
  void CancelAll();
  bool Escape(QORCommand*);  // as the user; false for the default command, which stays
  void Hold(QORCommand*);    // suspends it until no other command runs
  void Ended(QORCommand*);   // it has ended by itself, or was cancelled
  void DropEnded();          // plain commands that asked for their destruction
  bool Resume();             // true when a command was resumed, or the default one started

  // Identifier of its header. It is suspended by others but never cancelled.
  void SetDefaultCommand(const QORString& header) { defaultHeader = header; }

  void EndDefault();  // the editor closes

 private:
  struct Entry {
    qor::Weak<QORCommand> command;
    QORCommandHeader* header;
    int turn;  // that started it
    bool suspended = false;
  };

  const Entry& GetRunningEntry() const;
  void Launch(QORCommand*);
  void Suspend(Entry&);
  void Wake(Entry&);
  Entry* Find(const QORCommand*);
  bool StartDefault();

  QORHistory history;
  std::vector<Entry> commands;  // the running one last
  Entry resident{};             // the default command
  QORString defaultHeader = "SelectHeader";
  bool interrupting = false;
};
