#pragma once
#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"

// What follows the name of a feature in a list of failures: where several parts fail together, the names of their
// features alone do not tell which.
inline QORUnicodeString PartAmong(const QORListValQORBaseUnknown_var& features, const QORBaseUnknown_var& feature) {
  QORISpecObject_var part = qor::PartOf(feature);
  bool isAlone = std::ranges::all_of(features, [&](auto& other) { return part == qor::PartOf(other); });
  return isAlone || !part ? QORUnicodeString() : " (" + qor::AliasOf(part) + ")";
}
