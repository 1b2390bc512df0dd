#pragma once
// Hands out features one by one: those of a list, or a single object. They stay valid while it lives.
#include "PartFacets/interfaces/QORVisuIterator.h"
#include "features/QORISpecObject.h"
#include "system/lists.h"

class QORMMUIFeatureEnumerator : public QORVisuIterator {
 public:
  explicit QORMMUIFeatureEnumerator(const QORListValQORISpecObject_var& features) : features(features) {}

  explicit QORMMUIFeatureEnumerator(const QORISpecObject_var& feature) : features({feature}) {}

  QORISpecObject* Next() override { return position < features.Size() ? features[++position] : nullptr; }

 private:
  QORListValQORISpecObject_var features;
  int position = 0;
};
