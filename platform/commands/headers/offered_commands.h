#pragma once
// How add-ins offer their commands: in a menu, and in a toolbar of their own behind it.
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"

namespace qor {
template <class Commands>
QORCmdContainer* OfferCommands(const char* menuName, const char* toolbar, const Commands& commands) {
  auto *menu = new QORCmdContainer(menuName), *bar = new QORCmdContainer(toolbar);
  bar->AddView(1, 3);
  for (QORCmdContainer* container : {menu, bar})
    for (const char* command : commands) container->AddChild(new QORCmdStarter(command));
  menu->SetNext(bar);
  return menu;
}
}  // namespace qor
