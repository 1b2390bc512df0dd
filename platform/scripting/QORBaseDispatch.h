#pragma once
// Base of all scripting interfaces: calls by name.
#include "scripting/variant.h"

namespace qor {
// What Invoke takes as its arguments: the inputs of the operation in their order.
struct Arguments {
  const VARIANT* values = nullptr;
  unsigned count = 0;
};
}  // namespace qor

class QORBaseDispatch : public QORBaseUnknown {
  QOR_INTERFACE(QORBaseDispatch, QORBaseUnknown, "6a4e0b69-718b-5303-9646-f42e2298d703", "SysKernel")
  // Numbers of operations; -1 and E_INVALIDARG for a name that none of this object's own interfaces has.
  HRESULT GetIDsOfNames(const GUID&, char16_t** names, unsigned count, unsigned locale, long* numbers) override;
  // arguments: const qor::Arguments*. result: VARIANT* or null; its old value is overwritten, not freed.
  HRESULT Invoke(long number, const GUID&, unsigned locale, unsigned short flags, void* arguments, void* result,
                 void* exception, unsigned* badArgument) override;
};
QOR_HANDLE(QORBaseDispatch)
