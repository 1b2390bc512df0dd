#pragma once
// What the user does with the mouse, for viewers, trees and scripts alike. Each call is an input of its own; the
// running command takes it.
#include <functional>
#include <vector>

#include "commands/dialogs/QORCommand.h"
#include "commands/dialogs/notifications.h"
#include "features/paths/QORPathElement.h"

class QORCCPDropSource;
class QORCSO;
class QORCmdAccess;

namespace qor {
struct Pointed {
  QORPathElement_var path;  // empty over empty space
  int modifier = 0;         // QORInteractiveNotification::Modifier
  bool placed = false;      // the two below are known
  double point[3] = {}, sight[3] = {0, 0, -1};
};

void MoveMouse(const Pointed&);
void EnterObject(const Pointed&);                                // the mouse comes over it
void LeaveObject(const Pointed&, QORCommand* widget = nullptr);  // that shows it; none: it is in the current window
void Click(const Pointed&);
void DoubleClick(const Pointed&);
void Trap(const std::vector<QORPathElement_var>&, int modifier = 0);  // several objects at once
long CountPicks();  // clicks on something, traps and contextual menus so far

// The entries for the object: those of the object worked in, then what the one nearest the leaf adds. The running
// command may add items to the menu, which the library of panels makes.
std::vector<QORCmdAccess*> OpenContextualMenu(const Pointed&);
// The same for whoever takes the mouse himself, a manipulator for example: the menu is his alone.
using Teller = std::function<void(QORInteractiveNotification*)>;
void OpenContextualMenuOf(Teller);
void CloseContextualMenu();  // after what was chosen has run

// What was opened last, for windows that show it; null when it has closed.
struct ContextualMenu {
  std::vector<QORCmdAccess*> entries;
  Weak<QORCommand> items;  // the menu with those of commands
};

const ContextualMenu* GetContextualMenu();
using MenuMaker = QORCommand* (*)();
void SetContextualMenuMaker(MenuMaker);

// From press to release the mouse belongs to the widget that was pressed: what is dragged there follows it, and Undo
// and Redo are off. Not every release arrives. The user presses Escape, and all is put back as it was; or a menu, a box
// or another program takes the release, and what was moved stays where it was last, but nothing is dropped or selected.
enum class LetGo { PutBack, Lost };
void HoldMouse(std::function<void(LetGo)> letGo);
void FreeMouse();  // the button was released
bool IsMouseHeld();
void LoseMouse(LetGo how);  // nothing when nobody holds it

// Objects are dragged, and traps drawn, once the mouse has gone that far with its button held: a click may slip. The
// window tells what its desktop has.
int GetDragDistance();  // in pixels
void SetDragDistance(int pixels);

// What is selected where the mouse points: the thing itself, or what holds it and is of one of these kinds, such as the
// shape whose face it is. Null for none.
QORPathElement_var FindSelected(const QORCSO&, const QORPathElement_var& path,
                                std::initializer_list<const char*> kinds);

// Drag and drop, from one widget to another or the same. What lies under the mouse is dragged with all that is selected
// beside it. False when it cannot be dragged; true also when the user was told why.
bool StartDrag(QORCommand* widget, const Pointed&);
bool StartDrag(QORCommand* widget, QORCCPDropSource* source);  // of a widget that lets objects of its own be dragged
bool IsDragging();
QORPathElement_var GetDragStart();         // where the mouse took what is dragged; empty in other cases
bool IsDragging(const GUID& interfaceId);  // something that answers this
bool FallsOnItself(const QORPathElement& path, unsigned keys);  // what is dragged there belongs there, or holds it
bool IsDraggedFromElsewhere(QORCommand* widget);                // from another editor than that of the widget
void DragTo(QORCommand* widget, int x, int y, int modifier);    // now it is over that one
// Asks the drop target of the editor what becomes of it over an object; answers the effect. Without keys those held
// now.
enum class DragStep { Over, Drop, Leave };
unsigned AskDropTarget(QORCommand* widget, QORPathElement*, DragStep, unsigned allowed, unsigned keys = 0);
// The drop and what becomes of the dragged objects are one action; the work answers the effect, 0 when nothing was
// dropped.
void EndDrag(const std::function<unsigned()>& drop);
}  // namespace qor
