#pragma once
// For classes that derive from an interface and are known to others by it: they also look for the function under the
// name that begins with CreateBOA.
#include "system/component.h"

#define QOR_ANSWERS_DIRECTLY(C, I) \
  QOR_ANSWERS(C, I)                \
  extern "C" QORBaseUnknown* CreateBOA##I##C(qor::Object* o) { return CreateTIE##I##C(o); }
