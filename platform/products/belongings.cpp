#include "products/belongings.h"

#include <algorithm>
#include <map>

#include "features/QORIFollower.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/records/Container.h"
#include "features/records/catalogs.h"
#include "products/services.h"

namespace products {
static bool HasLinksFromOutside(const Feature& feature) {
  return std::ranges::any_of(feature.pointing, [&](const features::Link* link) {
    return link->owner->container->document != feature.container->document;
  });
}

// What lies in an assembly that shows the given one.
static bool IsAround(const QORIFollower_var& follower, Feature& assembly) {
  Feature* root = RecordOf(VMKGiveDocRootProduct(QORDocument::Of(follower)));
  return root && Holds(*root, assembly);
}

void LeadBelongings(Feature& assembly, Feature& copy) {
  const features::Ref<QORDocument> own = QORDocument::Of(&ReferenceOf(copy));
  QORDocument::Documents documents = own->ListShown();
  documents.push_back(own);
  for (const auto& document : documents)
    for (const auto& container : document->compound->containers)
      for (const auto& [number, feature] : std::map(container->features)) {
        if (!HasLinksFromOutside(*feature)) continue;  // mostly
        for (const auto& follower : qor::FollowersOf(&*feature))
          if (IsAround(follower, assembly)) follower->Follow(&*feature);
      }
}
}  // namespace products
