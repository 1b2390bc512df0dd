#pragma once
// A line between two entries.
#include "commands/headers/QORCmdAccess.h"

class QORCmdSeparator : public QORCmdAccess {
 public:
  using QORCmdAccess::QORCmdAccess;
};
