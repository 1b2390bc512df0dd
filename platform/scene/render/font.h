#pragma once
// The letters of displays, the same everywhere: cells of 9 pixels, 12 above the base line and 3 below it, into which
// all fit but the accents of capitals.
#include <vector>

namespace qor {
inline constexpr int LetterWidth = 9, LetterHeight = 12, LetterDepth = 3;

struct Letter {
  int left = 0, top = 0, width = 0;    // where its picture begins: pixels to the right, and above the base line
  std::vector<unsigned char> covered;  // how much of each pixel, from 0 to 255, row by row from the top
};

// What the font does not have shows as a box.
const Letter& FindLetter(char16_t letter);
}  // namespace qor
