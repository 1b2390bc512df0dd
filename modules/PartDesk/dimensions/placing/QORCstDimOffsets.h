#pragma once
// How far a person dragged a dimension. Lengths are in model units.
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"

class QORCstDimOffsets {
 public:
  QORCstDimOffsets() = default;
  explicit QORCstDimOffsets(const QORIDimDimensionStyle_var& style);
  void Save(const QORIDimDimensionStyle_var& style) const;  // only into styles that can be written

  double line = 0;    // of the dimension line from its elements; 0: as far as the geometry asks by default
  double text = 0;    // of the text from the line
  double centre = 0;  // of the text along the line; of angles and radii: its angle in degrees
};
