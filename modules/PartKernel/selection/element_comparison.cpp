#include "PartKernel/selection/element_comparison.h"

#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"

bool AreElementsEqual(const QORBaseUnknown_var& one, const QORBaseUnknown_var& other) {
  if (one == other) return true;
  if (!one || !other) return false;
  constexpr int compareElements = 5;
  QORIBRepAccess_var selection1 = one, selection2 = other;
  if (selection1 && selection2 && selection1->IsSame(selection2, compareElements)) return true;
  QORIMfBRep_var feature1 = one, feature2 = other;
  return (feature1 && feature1->IsSameBRep(other)) || (feature2 && feature2->IsSameBRep(one));
}
