#pragma once
#include <vector>

#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"

// All features below the container that holds those of a document, whatever is worked in.
inline std::vector<QORISpecObject_var> FeaturesOf(const QORIContainer_var& all) {
  std::vector<QORISpecObject_var> features;
  if (!all) return features;
  for (const QORIContainer_var member : all->ListMembers(QORIContainer::ClassName()))
    for (const QORISpecObject_var feature : member->ListMembers(QORISpecObject::ClassName()))
      features.push_back(feature);
  return features;
}

inline std::vector<QORISpecObject_var> FeaturesOf(const QORDocument* document) {
  return FeaturesOf(QORIContainer_var(document ? document->GetCompoundContainer() : QORBaseUnknown_var()));
}
