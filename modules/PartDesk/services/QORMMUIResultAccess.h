#pragma once
// The interface through which displays read the results of features, for the whole program.
#include "system/component.h"

class QORMMUIResultAccess {
 public:
  static void SetInterface(const GUID& id);  // only one derived from QORIResultAccess; others change nothing
  static const GUID& GetInterface();         // that of QORIMMResultAccess from the start
};
