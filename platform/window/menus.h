#pragma once
// Menus and toolbars, from the entries that the frame offers and from menus of panels.
#include "commands/frame/menus.h"

class QORDlgContextualMenu;
class QPoint;
class QWidget;

namespace qor {
// Adds the entries to a menu or toolbar. Each command has one action, whichever menus offer it.
void AddEntries(QWidget* menu, const std::vector<MenuEntry>& entries, QWidget* mainWindow);
void UpdateActions(QWidget* mainWindow);  // whether their commands can be started now
void DropActions(QWidget* mainWindow);    // before all menus are built anew

// Opens the menu of a panel, which the user asked for.
void OpenMenu(QORDlgContextualMenu& menu, const QPoint& at);
// Shows what the frame and the panel offer for the object that the user asked about, if there is anything.
void ShowFrameMenu(const QPoint& at, QORDlgContextualMenu* more = nullptr);
}  // namespace qor
