#pragma once
// What the user does with the mouse, for viewers, trees and scripts alike. Each call is an input of its own; the
// running command takes it.
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "features/paths/QORPathElement.h"

class QORCmdAccess;

namespace qor {
struct Pointed {
  QORPathElement_var path;  // empty over empty space
  int modifier = 0;         // QORInteractiveNotification::Modifier
  bool placed = false;      // the two below are known
  double point[3] = {}, sight[3] = {0, 0, -1};
};

void MoveMouse(const Pointed&);
void EnterObject(const Pointed&);  // the mouse comes over it
void LeaveObject(const Pointed&);
void Click(const Pointed&);
void DoubleClick(const Pointed&);
void Trap(const std::vector<QORPathElement_var>&);  // several objects at once

// The entries for the object: those of the object worked in, then what the one nearest the leaf adds. The running
// command may add items to the menu, which the library of panels makes.
std::vector<QORCmdAccess*> OpenContextualMenu(const Pointed&);
void CloseContextualMenu();  // after what was chosen has run

// What was opened last, for windows that show it; null when it has closed.
struct ContextualMenu {
  std::vector<QORCmdAccess*> entries;
  Weak<QORCommand> items;  // the menu with those of commands
};

const ContextualMenu* GetContextualMenu();
using MenuMaker = QORCommand* (*)();
void SetContextualMenuMaker(MenuMaker);
}  // namespace qor
