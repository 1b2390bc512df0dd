#pragma once
#include <string>

#include "NumKit/QORMathErrors.h"

// The error of a maths operation: its class and number, then it is gone.
template <class Work>
std::pair<std::string, unsigned> ErrorOf(Work&& work) {
  QORError* error = qor::Guard(work);
  if (!error) return {};
  std::pair<std::string, unsigned> found{error->GetName(), error->GetId()};
  Flush(error);
  return found;
}
