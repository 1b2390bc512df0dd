#pragma once
// Checks what the code relies on: a condition that does not hold is an error with that condition as its text.
#include "PartKernel/errors/QORMfErrors.h"

// The condition is a handle, a pointer or a number.
template <class Condition>
void MfAssert(const Condition& condition, const char* text, std::source_location at = std::source_location::current()) {
  if (!condition) qor::Raise(new QORMfErrAssertFailed(text), at);
}

// For what no condition tells: the text says which demand of the caller cannot be met.
[[noreturn]] inline void MfRefuse(const char* text, std::source_location at = std::source_location::current()) {
  qor::Raise(new QORMfErrInternalError(text), at);
}
