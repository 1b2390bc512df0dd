#pragma once
// Errors of a bloc's solve are told in the constraint trace by their numbers before they are raised.
#include <string>

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/solving/services/QORMfStatic.h"

inline void TraceSolveError(int number) { QORMfStatic::TraceCst(("Solve ERROR " + std::to_string(number)).c_str(), 0); }

[[noreturn]] inline void RaiseSolveError(int number, QORError* error,
                                         std::source_location at = std::source_location::current()) {
  TraceSolveError(number);
  qor::Raise(error, at);
}
