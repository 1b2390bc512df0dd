#pragma once
// The trace channel of this library. Each operation writes a line when it begins and one when it ends.
#include <source_location>

#include "system/text.h"
#include "system/traces.h"

namespace frames {
QORTrace& UITrace();

// Of the function that holds it.
class TracedOperation {
 public:
  explicit TracedOperation(std::source_location where = std::source_location::current()) : where(where) {
    Write("--> ");
  }

  ~TracedOperation() { Write("<-- "); }

  TracedOperation(const TracedOperation&) = delete;

 private:
  void Write(const char* direction) const;
  std::source_location where;
};

void Trace(const QORUnicodeString& text);
}  // namespace frames
