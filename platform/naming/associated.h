#pragma once
// A cell, body or other geometry that a scope or node stands for.
#include "system/component.h"

namespace qor::naming {
// After reading, only the tag is there: the object is looked up when it is first asked for, so that the order in which
// containers are read does not matter. The same happens when the object was removed and undo brought it back.
struct Associated {
  int tag = 0;
  mutable QORBaseUnknown_var object;
};
}  // namespace qor::naming
