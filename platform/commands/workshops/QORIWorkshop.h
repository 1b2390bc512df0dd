#pragma once
// Declares the commands offered while one kind of object is edited. The frame calls the first two once, in this order.
#include "system/component.h"

class QORCmdWorkshop;

class QORIWorkshop : public QORBaseUnknown {
  QOR_INTERFACE(QORIWorkshop, QORBaseUnknown, "bb5d1f7e-da48-578b-8913-79f468749aa7", "ApplicationFrame")
  virtual void CreateCommands() = 0;                     // enters the headers
  virtual QORCmdWorkshop* CreateWorkshop() = 0;          // the tree of toolbars and menus; the frame owns it
  virtual const char* ConfigurationInterfaceName() = 0;  // interface of the workbenches
  virtual const char* AddinInterfaceName() = 0;          // interface of what adds commands of its own
};
QOR_HANDLE(QORIWorkshop)
