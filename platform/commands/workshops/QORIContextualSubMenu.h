#pragma once
// What an object adds to the contextual menu.
#include "system/component.h"

class QORCmdAccess;

class QORIContextualSubMenu : public QORBaseUnknown {
  QOR_INTERFACE(QORIContextualSubMenu, QORBaseUnknown, "136df6c9-4eea-514e-b61b-46c9b441a4c0", "ApplicationFrame")
  virtual QORCmdAccess* GetContextualSubMenu() = 0;  // first of a chain that the object keeps until the next request
};
QOR_HANDLE(QORIContextualSubMenu)
