#pragma once
// Errors of constraint work are told in the constraint trace before they are raised: which function, and which of its
// errors it is.
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/solving/services/QORMfStatic.h"

inline void TraceCstError(const char* function, int number) {
  QORMfStatic::TraceCst((std::string(function) + " ERROR " + std::to_string(number)).c_str(), 0);
}

[[noreturn]] inline void RaiseTraced(const char* function, int number, QORError* error,
                                     std::source_location at = std::source_location::current()) {
  TraceCstError(function, number);
  qor::Raise(error, at);
}
