#pragma once
// The letters of displays, the same everywhere: cells of 9 pixels, 12 above the base line and 3 below it.
#include <string>

namespace qor {
inline constexpr int LetterWidth = 9, LetterHeight = 12, LetterDepth = 3;
// Whether the letter covers the pixel, counted from the left and from the base line up.
bool IsInked(char16_t letter, int x, int y);
}  // namespace qor
