#pragma once
// What the contextual menu offers for a constraint between products. Workbenches derive their own menus; what works for
// every object, such as removing it, is in the menu without them.
#include "commands/workshops/QORExtIContextualSubMenu.h"

class QORAsmCstCxtMenu : public QORExtIContextualSubMenu {
  QOR_CLASS(QORAsmCstCxtMenu, QORExtIContextualSubMenu)
};
