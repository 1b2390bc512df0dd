#pragma once
// What shows a starter in a menu.
#include "commands/dialogs/QORCommand.h"

class QORCmdStarter;
class QORCommandHeader;
class QORDialog;

class QORCmdStarterRep : public QORCommand {
  QOR_CLASS(QORCmdStarterRep, QORCommand)
  static constexpr bool CreatedByName = false;
  QORCmdStarterRep(QORCmdStarter* starter, QORDialog* dialog, QORCommandHeader* header);

  virtual void Build() {}  // makes the items in the dialog

  QORCmdStarter* GetStarter() const { return starter; }

  QORDialog* GetDialog() const { return dialog; }

  QORCommandHeader* GetHeader() const { return header; }

 private:
  QORCmdStarter* starter;
  QORDialog* dialog;
  QORCommandHeader* header;
};
