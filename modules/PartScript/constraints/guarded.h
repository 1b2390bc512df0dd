#pragma once
// Operations of constraints tell the developer's trace of constraints that they begin and end. An error of the modeler
// inside of one becomes E_FAIL; its text is only there for whoever tells people why the call failed.
#include "PartKernel/solving/services/QORMfStatic.h"
#include "scripting/dispatch.h"
#include "system/errors.h"

namespace scripts {
template <class Work>
HRESULT Guarded(const char* operation, Work work) {
  TracedCall call(operation);
  qor::WhyCallFailed().clear();
  HRESULT status = E_FAIL;
  QORError* error = qor::Guard([&] { status = work(); });
  if (!error) return status;
  if (qor::WhyCallFailed().empty()) qor::WhyCallFailed() = error->GetNLSMessage().ToUtf8();
  Flush(error);
  return E_FAIL;
}
}  // namespace scripts
