#pragma once
// The journal as seen by those who write into it.
#include "scripting/QORICallTrac2.h"

class QORIExecLogEnv {
 public:
  // The empty record to fill, owned by the log; null when nothing is recorded: then compute nothing for the journal.
  static QORICallTrac2* QueryActiveLog2();
  // Writes the record into the log; an unfilled one adds nothing.
  static void InsertLogItem(QORICallTrac2*);
};
