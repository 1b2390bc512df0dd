#pragma once
// A workbench: a choice among the commands of a workshop.
#include "system/component.h"

class QORCmdWorkbench;

class QORIWorkbench : public QORBaseUnknown {
  QOR_INTERFACE(QORIWorkbench, QORBaseUnknown, "8010844f-3ed4-50da-aa7f-0acdc6ad6ac0", "ApplicationFrame")
  virtual void CreateCommands() = 0;
  virtual QORCmdWorkbench* CreateWorkbench() = 0;  // the frame owns it
};
QOR_HANDLE(QORIWorkbench)
