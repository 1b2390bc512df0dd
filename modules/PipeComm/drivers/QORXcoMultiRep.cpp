#include "PipeComm/drivers/QORXcoMultiRep.h"

QORXcoMultiRep* QORXcoMultiRep::MainXcoObject = nullptr;

QORXcoMultiRep::~QORXcoMultiRep() {
  if (MainXcoObject == this) MainXcoObject = nullptr;
}

namespace qor::xco {
static QORXcoMultiRep* Main() { return QORXcoMultiRep::MainXcoObject; }

long AddInput(void* context, int descriptor, void* condition, void (*callback)(), void* data) {
  return Main() ? Main()->AddInput(context, descriptor, condition, callback, data) : 0;
}

void RmvInput(long input) {
  if (Main()) Main()->RmvInput(input);
}

void* WidToApp(void* widget) { return Main() ? Main()->WidToApp(widget) : nullptr; }
}  // namespace qor::xco
