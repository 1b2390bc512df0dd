#pragma once
// Where scenarios put the mouse. A library of widgets enters how places on them are told, and what the mouse does
// there; a real window enters how real events do it.
#include <optional>

#include "commands/scenarios/driver.h"
#include "commands/selection/mouse.h"

namespace qor {
struct Spot {
  Weak<QORCommand> widget;  // a viewer, tree, graph or list; none for an object or point that no widget shows
  float x = 0, y = 0;       // pixel of a viewer, from its lower left corner
  int line = -1;            // of the others, from 0 as shown
  Pointed at = {};          // without a widget
};

// A drag is a press, moves with the button held, and its release.
enum class Gesture { Hover, Click, DoubleClick, Menu, Press, Drag, Release };

// Nothing: these words tell no place of its kind. The last one entered is asked first.
using SpotReader = std::optional<Spot> (*)(Driver&, const Driver::Words&);
void EnterSpots(SpotReader);
Spot ReadSpot(Driver&, const Driver::Words&);

// The modifier is that of Pointed. False: it is somebody else's widget. The last one entered is asked first.
using MouseTaker = bool (*)(const Spot&, Gesture, int modifier);
void EnterMouse(MouseTaker);
void MoveHand(const Spot&, Gesture, int modifier = 0);

// What a person can choose in contextual menus that are open: the entries of the frame, then what libraries of widgets
// add.
struct MenuItem {
  std::string title, name;
  bool available;
  std::function<void()> choose;
};

using MenuItems = void (*)(std::vector<MenuItem>&);
void EnterMenuItems(MenuItems);
std::vector<MenuItem> GetOpenItems();
}  // namespace qor
