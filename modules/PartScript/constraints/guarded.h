#pragma once
// Operations of constraints tell the developer's trace of constraints that they begin and end. An error of the modeler
// inside of one becomes E_FAIL; its text does not reach the script.
#include "PartKernel/solving/services/QORMfStatic.h"
#include "system/errors.h"

namespace scripts {
template <class Work>
HRESULT Guarded(const char* operation, Work work) {
  TracedCall call(operation);
  HRESULT status = E_FAIL;
  QORError* error = qor::Guard([&] { status = work(); });
  if (!error) return status;
  Flush(error);
  return E_FAIL;
}
}  // namespace scripts
