#pragma once
// Base of the commands that edit a library. The argument of their header tells which of the operations to run; the
// history makes one step of each.
#include <span>

#include "commands/dialogs/QORCommand.h"
#include "system/text.h"

class QORDlgDialog;
class QORDlgEditor;
class QORFrmEditor;

class QORMatLibraryCmd : public QORCommand {
 public:
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

 protected:
  struct Operation {
    const char* argument;
    void (*run)(QORMatLibraryCmd&);
    bool waits = false;  // for a dialog
  };

  QORMatLibraryCmd(const QORString& name, QORString* argument, std::span<const Operation> operations)
      : QORCommand(nullptr, name, QORCommandExclusive), argument(argument ? *argument : QORString()), all(operations) {}

  // Asks for a new label; the dialog ends the command.
  using Namer = std::function<void(const QORUnicodeString&)>;
  void Rename(const QORUnicodeString& label, const char* statusKey, const char* status, const Namer& name);
  void RemoveSelection(const char* operation);

 private:
  void End();

  QORString argument;
  std::span<const Operation> all;
  qor::Weak<QORDlgDialog> dialog;
};
