#pragma once
// The commands that the frame itself offers: selection, clipboard, windows, undo.
#include "commands/agents/QORPathElementAgent.h"

namespace qor {
// Enters their headers, and those of the frame's commands in other libraries; once per process.
void DeclareFrameHeaders();
void CheckHistoryHeaders();  // whether something can be undone and redone now

// What the default command does with a pick: a click selects, a double click edits. False for anything else.
bool SelectOrEdit(QORNotification*);

// Double click: makes the object the one worked in and starts the command that edits it, null when it has none.
QORCommand* EditObject(const QORPathElement& path);
}  // namespace qor
