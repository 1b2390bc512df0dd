#pragma once
// The trace channel of this library. Each operation writes a line when it begins and one when it ends.
#include "system/text.h"
#include "system/traces.h"

namespace frames {
QORTrace& UITrace();

class TracedOperation {
 public:
  explicit TracedOperation(const char* name) : name(name) { Write("--> "); }

  ~TracedOperation() { Write("<-- "); }

  TracedOperation(const TracedOperation&) = delete;

 private:
  void Write(const char* direction) const;
  const char* name;
};

void Trace(const QORUnicodeString& text);
}  // namespace frames
