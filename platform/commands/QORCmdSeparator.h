#pragma once
// A line between two entries.
#include "commands/QORCmdAccess.h"

class QORCmdSeparator : public QORCmdAccess {
 public:
  using QORCmdAccess::QORCmdAccess;
};
