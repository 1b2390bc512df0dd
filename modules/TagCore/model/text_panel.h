#pragma once
// The panel that asks for the text of a marker: a label and a line to type in.
#include "commands/agents/QORDialogAgent.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORFrmDialog.h"

namespace markers {
QORDlgEditor* AddTextLine(QORDlgDialog* panel, const QORString& texts);  // the catalog of its titles

// Hidden at first, with an agent for all that people can do in it.
struct TextDialog {
  explicit TextDialog(const QORString& texts);

  QORDlgDialog* panel;
  QORDlgEditor* editor;
  QORDialogAgent *ok, *cancel, *apply, *close, *modify;
};

QORDialogAgent* Await(const char* name, QORCommand* sender, QORNotification* notification);
}  // namespace markers
