#pragma once

namespace qor {
// Type of a QORGraphicAttributeSet: lines and points that are drawn later in the same place are seen and picked before
// it. Files know the types 0 to 3.
constexpr int GivingWay = 4;
}  // namespace qor
