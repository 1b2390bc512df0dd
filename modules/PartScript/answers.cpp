#include "PartScript/answers.h"

#include <algorithm>

#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/shapes/Activity.h"
#include "PartScript/trace.h"

QORICallTrac2* scripts::NewGetterTrace(QORBaseDispatch* receiver, const char* receiverInterface, const char* method,
                                       QORBaseUnknown* object) {
  QORICallTrac2* record = GenTrac();
  record->SetInterface(receiverInterface);
  record->SetMethod(method, 1);
  record->SetReceiver(receiver);
  record->SetObject(1, object, 0);
  return record;
}

QORICallTrac2* scripts::TraceGetter(QORBaseDispatch* receiver, const char* receiverInterface,
                                    std::span<const Getter> getters, QORBaseUnknown* object) {
  if (!object) return nullptr;
  Trace(receiverInterface, "::GiveTrace ", object->IsA());
  auto getter = std::ranges::find_if(getters, [&](auto& getter) { return getter.gives(object); });
  bool isFromHere = getter != getters.end() && receiver->IsEqual(object);
  return isFromHere ? NewGetterTrace(receiver, receiverInterface, getter->method, object) : nullptr;
}

HRESULT scripts::SwitchActivity(const QORBaseUnknown_var& object, bool on) {
  QORIMechanicalProperties_var activity = object;
  if (!activity) return object ? qor::FailCall("it cannot be switched off", E_INVALIDARG) : E_INVALIDARG;
  qor::WhyCallFailed() = WhyNotSwitched(object);
  if (!qor::WhyCallFailed().empty()) return E_FAIL;
  on ? activity->Activate() : activity->InActivate();
  return S_OK;
}
