#pragma once
// Asks which features point to one, seen as people see them: for what lies inside of another feature, that one answers.
#include "features/QORISpecObject.h"

// Links by the quality of their attribute; sums combine them.
using QORMmLinkType = int;
inline constexpr QORMmLinkType MmInputLinks = 1, MmOutputLinks = 2, MmNeutralLinks = 4;

class QORMmSpecRelations {
 public:
  explicit QORMmSpecRelations(QORISpecObject* feature) : feature(feature) {}  // null finds nothing

  // Those that answer the interface, each once, in a new list for the caller; null when there are none.
  QORListValQORBaseUnknown_var* GetPointingElements(const GUID& interfaceId, QORMmLinkType links) const;

 private:
  QORISpecObject_var feature;
};
