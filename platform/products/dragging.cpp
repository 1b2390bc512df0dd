// Who is being dragged at the moment, and what of it a log of calls gets.
#include <algorithm>
#include <utility>
#include <vector>

#include "products/QORPrdDragNotification.h"
#include "products/QORPrdProduct.h"
#include "products/model.h"
#include "products/services.h"
#include "scripting/ExecutionLog.h"

QOR_REGISTER(QORPrdDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdBeginDragNotification, Implementation, "QORProductStructure1")
QOR_REGISTER(QORPrdEndDragNotification, Implementation, "QORProductStructure1")

namespace {
using products::Feature;

class Watch : public QOREventSubscriber {
 public:
  explicit Watch(QORCallbackManager* dispatcher) {
    AddCallback(dispatcher, QORPrdBeginDragNotification::ClassName(), &Watch::Begin);
    AddCallback(dispatcher, QORPrdEndDragNotification::ClassName(), &Watch::End);
  }

  QORListValQORIProduct_var dragged;

  bool Note(Feature& component) {
    Feature* product = qor::ExecutionLog::IsRecording() ? FindSeen(component) : nullptr;
    if (product && std::ranges::none_of(moved, [&](auto& one) { return one.product == product; }))
      moved.push_back({product, products::OwnPlace(*product)});
    return product;
  }

 private:
  struct Moved {
    features::Ref<Feature> product;
    QORMathTransformation from;  // in its father
  };

  // Where it stands beside what is dragged. Null when nothing is.
  Feature* FindSeen(Feature& component) const {
    for (const QORIProduct_var& product : dragged) {
      Feature *record = products::RecordOf(product), *father = record ? products::FatherOf(*record) : nullptr;
      if (Feature* seen = father ? products::FindBelow(*father, component) : nullptr) return seen;
    }
    return nullptr;
  }

  static QORIProduct_var ProductOf(QORNotification* notice) {
    auto* drag = dynamic_cast<QORPrdDragNotification*>(notice);
    return drag ? drag->GetProduct() : nullptr;
  }

  void Begin(const char*, void*, QORNotification* notice, void*, long) {
    if (auto product = ProductOf(notice)) dragged.Append(product);
  }

  void End(const char*, void*, QORNotification* notice, void*, long) {
    dragged.RemoveValue(ProductOf(notice));
    for (auto& [product, from] : std::exchange(moved, {})) {
      Feature* father = products::FatherOf(*product);
      const QORMathTransformation now = products::OwnPlace(*product);
      if (!father || products::IsSamePlace(from, now)) continue;
      const QORMathTransformation frame = products::WorldPlace(*father);
      SetMoveJournaling(QORBaseUnknown_var(product->GetImpl()), frame * now * from.Inverse() * frame.Inverse());
    }
  }

  std::vector<Moved> moved;  // since the drag began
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

bool products::NoteDragged(Feature& component) { return Get().watch.Note(component); }
