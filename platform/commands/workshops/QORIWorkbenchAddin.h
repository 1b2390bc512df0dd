#pragma once
// Adds commands and toolbars to the workbenches of others.
#include "system/component.h"

class QORCmdContainer;

class QORIWorkbenchAddin : public QORBaseUnknown {
  QOR_INTERFACE(QORIWorkbenchAddin, QORBaseUnknown, "b77f2d4b-980c-5875-885a-98bcb5edd395", "ApplicationFrame")
  virtual void CreateCommands() = 0;
  virtual QORCmdContainer* CreateToolbars() = 0;  // a chain, of menus too; the frame owns it
};
QOR_HANDLE(QORIWorkbenchAddin)
