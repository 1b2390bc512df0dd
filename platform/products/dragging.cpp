// Who is being dragged at the moment.
#include "products/QORPrdDragNotification.h"
#include "products/QORPrdProduct.h"

QOR_REGISTER(QORPrdDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdBeginDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdEndDragNotification, Implementation, "QORProductStructure1")

namespace {
class Watch : public QOREventSubscriber {
 public:
  explicit Watch(QORCallbackManager* dispatcher) {
    AddCallback(dispatcher, QORPrdBeginDragNotification::ClassName(), &Watch::Begin);
    AddCallback(dispatcher, QORPrdEndDragNotification::ClassName(), &Watch::End);
  }

  QORListValQORIProduct_var dragged;

 private:
  static QORIProduct_var ProductOf(QORNotification* notice) {
    auto* drag = dynamic_cast<QORPrdDragNotification*>(notice);
    return drag ? drag->GetProduct() : nullptr;
  }

  void Begin(const char*, void*, QORNotification* notice, void*, long) {
    if (auto product = ProductOf(notice)) dragged.Append(product);
  }

  void End(const char*, void*, QORNotification* notice, void*, long) { dragged.RemoveValue(ProductOf(notice)); }
};

struct Dispatcher {  // as long as the process
  QORCallbackManager events;
  Watch watch{&events};
};

Dispatcher& Get() {
  static auto* dispatcher = new Dispatcher;
  return *dispatcher;
}
}  // namespace

QORCallbackManager* QORPrdGetRootEventDispatcher() { return &Get().events; }

int QORPrdProduct::IsBeingDragged() {
  for (auto& product : Get().watch.dragged)
    if (product && product->ReferenceOf() == ReferenceOf()) return 1;
  return 0;
}
