// The way to a component, where that is cut and pasted elsewhere.
#include <algorithm>

#include "features/QORIFollower.h"
#include "features/QORISpecObject.h"
#include "features/records/catalogs.h"
#include "neighbours/assembly/left_behind.h"
#include "products/model.h"

using products::Feature;

class QORAsmWay : public qor::Answers<qor::Object, QORIFollower> {
  QOR_CLASS(QORAsmWay, QORBaseUnknown)

  void Follow(const QORBaseUnknown_var& copy) override {
    Feature &way = *static_cast<Feature*>(GetImpl()), *component = products::RecordOf(copy);
    if (!component) return;  // ways follow components alone
    auto isStep = [&](const features::Link* link) { return link->owner == &way; };
    const bool follows = std::ranges::any_of(products::Behind(*component).pointing, isStep);
    if (follows || products::ReadPath(way)) return;
    neighbours::TellLost(copy, [lost = QORISpecObject_var(&way)] {
      Feature* left = lost->IsNull() ? nullptr : features::FeatureOf(lost);
      return left && !products::ReadPath(*left) ? neighbours::ListBehind(*left) : QORListValQORBaseUnknown_var();
    });
  }
};
QOR_REGISTER(QORAsmWay, DataExtension, "QORAssembly", "CONNECTOR", "PRDCONTEXT")
QOR_ANSWERS(QORAsmWay, QORIFollower)
