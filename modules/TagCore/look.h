#pragma once
// How markers are drawn: the properties of their lines, given to a part of the picture.
#include "features/QORILineicGraphicProperties.h"
#include "scene/QORGraphicAttributeSet.h"

namespace markers {
inline void ApplyLook(const QORILineicGraphicProperties_var& look, QORGraphicAttributeSet& set) {
  int red = 0, green = 0, blue = 0;
  look->GetColor(red, green, blue);
  set.SetColorRGBA(red, green, blue, 255);
  set.SetLineType(look->GetLineType());
  set.SetThickness(look->GetThickness());
  set.SetPickMode(!look->GetPickMode());
  if (red == 255 && green == 255 && blue == 255) set.SetColor(QORGraphicAttributeSet::White);
}
}  // namespace markers
