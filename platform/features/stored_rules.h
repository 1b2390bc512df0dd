#pragma once
// What the code of a type takes for granted of its features, beyond the kinds of their attributes. Files may be damaged
// in ways that no checksum shows: where a rule does not hold, the document is refused when it is read. What an earlier
// version stored otherwise, or a person can lose by deleting it, is no matter for a rule.
#include <algorithm>

#include "features/stored_values.h"

namespace qor {
// Such a rule is a static object beside the type: StoredRule points("2DPoint", HasTwoCoordinates);
struct StoredRule {
  StoredRule(const char* type, bool (*holds)(const QORISpecObject_var& feature));  // also for the types below it
};

inline bool HoldsOnly(const QORISpecObject_var& feature, const char* attribute, const char* type) {
  return std::ranges::all_of(FeaturesIn(feature->GetAttribute(attribute)),
                             [&](const QORISpecObject_var& held) { return held->IsSubTypeOf(type) != 0; });
}
}  // namespace qor
