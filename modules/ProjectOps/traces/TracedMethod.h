#pragma once
#include "ProjectOps/traces/QORMapTracesTool.h"

// Tells the traces that a method begins, and that it ends, however it is left.
class TracedMethod {
 public:
  explicit TracedMethod(const char* name) : name(name) { QORMapTracesTool::QORMapIn(name); }

  TracedMethod(const TracedMethod&) = delete;

  ~TracedMethod() { QORMapTracesTool::QORMapOut(name); }

  const char* name;  // may be changed to tell how the method ended
};
