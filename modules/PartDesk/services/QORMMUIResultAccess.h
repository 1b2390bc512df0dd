#pragma once
// The interface through which displays read the results of features, for the whole program.
#include "features/QORISpecObject.h"

class QORMMUIResultAccess {
 public:
  static void SetInterface(const GUID& id);  // only one derived from QORIResultAccess; others change nothing
  static const GUID& GetInterface();         // that of QORIMMResultAccess from the start

  // Through it; empty for an object that does not answer it.
  static QORISpecObject_var GetFeature(const QORBaseUnknown_var& element);
  static QORISpecObject_var GetResult(const QORBaseUnknown_var& element);
};
