#pragma once
// How scripting objects answer a script, and the log that asks how a script got an object.
#include <span>

#include "features/QORISpecObject.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORICallTrac2.h"

namespace scripts {
// Hands out the first of the interfaces that the object answers, with a reference for the script.
template <class I, class... Other, class Out>
HRESULT HandOut(const QORBaseUnknown_var& object, Out*& out) {
  if (qor::Var<I> found = object) {
    found->AddRef();
    out = static_cast<I*>(found);
    return S_OK;
  }
  if constexpr (sizeof...(Other) > 0) return HandOut<Other...>(object, out);
  return E_NOINTERFACE;
}

// An operation that gives objects of one interface. All collections of a feature are equal as objects and answer one
// another's interfaces, so it is the class of the very object that tells them apart.
struct Getter {
  const char* method;
  bool (*gives)(QORBaseUnknown* object);
};

template <class I>
bool Is(QORBaseUnknown* object) {
  return dynamic_cast<I*>(object) != nullptr;
}

// The call of that operation, which gives the object.
QORICallTrac2* NewGetterTrace(QORBaseDispatch* receiver, const char* receiverInterface, const char* method,
                              QORBaseUnknown* object);

// The call by which a script gets the object from the receiver; null when none of the operations gives it.
QORICallTrac2* TraceGetter(QORBaseDispatch* receiver, const char* receiverInterface, std::span<const Getter> getters,
                           QORBaseUnknown* object);

// Refused, with the reason, where a formula decides.
HRESULT SwitchActivity(const QORBaseUnknown_var& object, bool on);
}  // namespace scripts
