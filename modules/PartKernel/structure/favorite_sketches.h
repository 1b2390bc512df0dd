#pragma once
// The sketches that a feature shows as its own; none for most.
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORISpecObject.h"

inline QORListValQORISpecObject_var FavoriteSketches(const QORISpecObject_var& feature) {
  QORIShapeFeatureProperties_var shape = feature;
  return shape ? shape->GiveMeYourFavoriteSketches() : QORListValQORISpecObject_var();
}
