#pragma once
// A dialog of the application frame.
#include "commands/history/turn.h"
#include "panels/QORDlgDialog.h"

class QORFrmDialog : public QORDlgDialog {
  QOR_CLASS(QORFrmDialog, QORDlgDialog)
  static constexpr bool CreatedByName = false;
  using QORDlgDialog::QORDlgDialog;

  // The commands of the document that it was opened for. Null: it serves whichever is in front.
  virtual const QORCommandStack* GetHome() const { return home; }

 private:
  const QORCommandStack* home = &qor::CurrentCommands();
};
