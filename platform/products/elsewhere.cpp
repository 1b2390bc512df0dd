// A part that is drawn on others has one shape, wherever it is shown, and that follows the others in one assembly.
// Where a copy of that assembly shows them all, the part stands to them as it was drawn: when they moved there, it has
// to move.
#include <algorithm>

#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/model.h"
#include "system/at_load.h"

namespace products {
namespace {
using Way = std::vector<Feature*>;  // from a root down; steps that are gone are null

Way ReadWay(Feature& owner) {
  Way way;
  for (int i = 1, count = features::Size(owner, Attribute().path); i <= count; ++i)
    way.push_back(features::ReadExternal(owner, Attribute().path, i));
  return way;
}

Feature* FindStep(Feature& product, Feature& step) {
  Feature& reference = ReferenceOf(product);
  if (step.father == &reference) return FindBelow(product, step);
  auto* home = static_cast<QORDocument*>(reference.container->document);
  Feature* twin = home ? features::FindTwin(step, *home) : nullptr;
  return twin && !twin->IsNull() ? FindBelow(product, *twin) : nullptr;
}

Feature* Follow(Feature& reference, Way::const_iterator step, Way::const_iterator end) {
  Feature* product = &reference;
  for (; product && step != end; ++step) product = *step ? FindStep(*product, **step) : nullptr;
  return product;
}

// Ways begin to differ in the product that holds both ends.
std::optional<DrawnElsewhere> FindIn(Feature& reference, const Way& toPart, Feature& input) {
  Feature* connector = features::ReadExternal(input, Attribute().connector, 0);
  if (!connector || !features::Size(input, Attribute().place)) return {};
  const Way toSource = ReadWay(*connector);
  auto [part, source] = std::ranges::mismatch(toPart, toSource);
  if (part == toPart.end() || source == toSource.end() || !*part || (*part)->father == &reference) return {};
  Feature *partHere = Follow(reference, part, toPart.end()), *sourceHere = Follow(reference, source, toSource.end());
  if (!partHere || !sourceHere) return {};
  return DrawnElsewhere{partHere, sourceHere, connector, &input, WorldPlace(*sourceHere) * OwnPlace(input).Inverse()};
}

// What a part takes from others stands to it in both files of the assembly in the same way. When it is no longer shown
// here, only the other file matters.
bool FollowsAlike(const features::Link& link, Feature& connector) {
  if (link.slot != Attribute().connector || !link.owner->IsAKindOf("PRDCONTEXTINPUT")) return true;
  const Way way = ReadWay(*link.owner->father);
  Feature *part = ReadPath(*link.owner->father), *source = ReadPath(*link.target);
  if (!part) return true;
  Feature* root = features::FindTwin(*way.front(), *QORDocument::Of(&connector));
  Feature *partThere = root ? Follow(*root, way.begin() + 1, way.end()) : nullptr, *sourceThere = ReadPath(connector);
  if (!source || !partThere || !sourceThere) return false;
  return &ReferenceOf(*source) == &ReferenceOf(*sourceThere) &&
         IsSamePlace(WorldPlace(*part).Inverse() * WorldPlace(*source),
                     WorldPlace(*partThere).Inverse() * WorldPlace(*sourceThere));
}

QOR_AT_LOAD { features::followsAlike = FollowsAlike; };
}  // namespace

std::vector<DrawnElsewhere> ListDrawnElsewhere(Feature& reference) {
  std::vector<DrawnElsewhere> found;
  for (Feature* shown : ListReferences(reference))
    for (int i = 1, count = features::Size(*shown, Attribute().contexts); i <= count; ++i) {
      Feature* context = features::Read<Feature*>(*shown, Attribute().contexts, i);
      const Way toPart = context ? ReadWay(*context) : Way();
      for (Feature* input : toPart.empty() ? std::vector<Feature*>() : features::Components(*context))
        if (auto drawn = FindIn(reference, toPart, *input); drawn && &ReferenceOf(*drawn->part) == shown)
          found.push_back(*drawn);
    }
  return found;
}
}  // namespace products
