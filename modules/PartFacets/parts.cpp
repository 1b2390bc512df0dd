// The way from a container or a feature to the part.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

QORISpecObject_var qor::PartIn(const QORBaseUnknown_var& container) {
  QORIPrtContainer_var ofPart = container;
  return ofPart ? ofPart->GetPart() : nullptr;
}

QORISpecObject_var qor::PartOf(const QORISpecObject_var& feature) {
  return feature ? PartIn(feature->GetFeatContainer()) : nullptr;
}
