#pragma once
// Deletes objects that are still needed until the present turn is over.
#include "system/component.h"

class QORCleaner {
 public:
  static void DeleteOnTransactionEnd(QORBaseUnknown*);
};
