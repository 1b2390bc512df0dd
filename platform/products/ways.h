#pragma once
// The ways by which parts find what they are drawn on: from the root of an assembly down, component by component.
// Contexts keep those to the parts, connectors those to their sources.
#include <vector>

#include "products/drawn_on.h"

namespace products {
struct Step {
  features::Ref<Feature> way;
  Name path;           // under which the way is kept
  std::size_t number;  // 0 is the root
};

const features::Links& StepsOf(Feature& way, Name path);
std::vector<Step> ListStepsAt(const Feature& component);  // of all ways that lead through it
QORMathTransformation PlaceOf(const Step& step);
bool Follows(const Feature& way);      // a component that moves
Feature* ShownBy(Feature& connector);  // the product that it leads to, or did before that was deleted

// The ties of a component that was copied together with what it stands on; the others are known in drawn_on.cpp.
std::vector<DrawnOn> ListCopiedOn(Feature& component);

using Contexts = std::vector<features::Ref<Feature>>;
Contexts ListContextsOf(Feature& way);

// What shows the reference in the product, and the one of these that stands at that place.
void AddShown(Feature& product, Feature& reference, std::vector<Feature*>& shown);
Feature* FindAt(const QORMathTransformation& place, Feature& reference, Feature& product);

void LeadConnector(Feature& connector, Feature& end);
void ReplaceConnector(Feature& input, Feature& connector);
// With the copy in the place of that step, if the way can lead there.
void LeadWay(const Step& step, Feature& copy);
void LeadAllOver(Feature& original, Feature& copy);  // whatever led to the original
}  // namespace products
