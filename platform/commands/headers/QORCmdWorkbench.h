#pragma once
// A choice among the commands of a workshop.
#include "commands/headers/QORCmdContainer.h"

class QORCmdWorkbench : public QORCmdContainer {
 public:
  using QORCmdContainer::QORCmdContainer;

  QORCmdWorkbench* GetNextWorkbench() const { return static_cast<QORCmdWorkbench*>(GetNext()); }
};
