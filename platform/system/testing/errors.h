#pragma once
// What tests say of work that is to fail.
#include <string>

#include "system/errors.h"

// The text of the error that the work raises: what its class tells about this case, else its key. Work that goes well
// answers "no error", an error of another class the name of that class.
template <class Error = QORError, class Work>
std::string TextOfError(Work&& work) {
  QORError* error = qor::Guard(work);
  auto* expected = dynamic_cast<Error*>(error);
  std::string text = error ? error->IsA() : "no error";
  if constexpr (requires { expected->GetDiagnostic(); }) {
    if (expected) text = expected->GetDiagnostic().ToUtf8();
  } else if constexpr (requires { expected->ErrorString(); }) {
    if (expected) text = expected->ErrorString().ToUtf8();
  } else {
    if (expected) text = expected->GetKey();
  }
  Flush(error);
  return text;
}
