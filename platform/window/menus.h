#pragma once
// Menus and toolbars, from the entries that the frame offers and from menus of panels.
#include <vector>

#include "commands/headers/QORCmdAccess.h"

class QORDlgContextualMenu;
class QPoint;
class QWidget;

namespace qor {
// Adds the chain of entries to a menu or toolbar. Each command has one action, whichever menus offer it.
void AddEntries(QWidget* menu, QORCmdAccess* first, QWidget* mainWindow);
void UpdateActions(QWidget* mainWindow);  // whether their commands can be started now

// Opens the menu of a panel, which the user asked for.
void OpenMenu(QORDlgContextualMenu& menu, const QPoint& at);
// Shows what the frame offers for the object that the user asked about, if a menu was opened for it.
void ShowFrameMenu(const QPoint& at, QORDlgContextualMenu* more = nullptr);
}  // namespace qor
