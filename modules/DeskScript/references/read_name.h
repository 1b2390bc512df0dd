#pragma once
// Names of references as scripts write them, read into the trees that the naming of results understands.
#include <memory>

#include "PartScript/trace.h"
#include "naming/QORNamingReference.h"

namespace scripts {
struct ReleaseName {
  void operator()(QORNamingReference* reference) const { reference->Release(); }
};

using Name = std::unique_ptr<QORNamingReference, ReleaseName>;

// False for a text that spells no name, with the failure told.
inline bool ReadName(const QORUnicodeString& text, const char* failure, Name& name) {
  return Attempt(failure, [&] { name.reset(QORNamingPrintable(text).BuildReference()); });
}
}  // namespace scripts
