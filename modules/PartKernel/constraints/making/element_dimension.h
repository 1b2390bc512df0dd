#pragma once
// Whether a constraint stands in one sketch or in space.
#include "system/component.h"

enum CstDimension {
  CstDimension_Mixed = 0,  // no constraint joins such elements: they lie in two sketches, or only one lies in a sketch
  CstDimension_Sketch = 2,
  CstDimension_Space = 3
};

CstDimension GetCstDim(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2);
