#pragma once
// What materials write to their trace.
#include <string>

#include "system/text.h"
#include "system/traces.h"

namespace materials {
inline std::string AsTrace(const QORUnicodeString& text) { return text.ToUtf8(); }

inline std::string AsTrace(const char* text) { return text; }

template <class... Piece>
void Trace(const Piece&... pieces) {
  static QORTrace channel("Material", "Traces for materials", 0, "STDERR", 1024);
  if (channel.IsActive()) channel.Put((AsTrace(pieces) + ...).c_str());
}

// A member of every extension: the trace tells when the extension comes and goes.
class Lifetime {
 public:
  explicit Lifetime(const char* name) : name(name) { Trace("(", name, ") Constructor\n"); }

  Lifetime(const Lifetime& other) : Lifetime(other.name) {}

  ~Lifetime() { Trace("(", name, ") Destructor\n(", name, ") Done\n"); }

 private:
  const char* name;
};
}  // namespace materials
