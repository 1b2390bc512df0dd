#pragma once
// JPEG pictures in memory, for the frames of movies and for still images. Rows of pixels run from the bottom up.
#include <optional>
#include <span>

#include "movies/records.h"

namespace qor {
enum class PixelLayout { RGB, RGBA, PaddedBGR };

struct Picture {
  int width = 0, height = 0;
  Bytes pixels;
};

// Empty when that is no picture. A quality outside of 1 to 100 means the usual one.
Bytes EncodeJpeg(const unsigned char* pixels, int width, int height, PixelLayout, int quality);
// None when the bytes are no JPEG picture, or a damaged or cut one.
std::optional<Picture> DecodeJpeg(std::span<const unsigned char> bytes, PixelLayout);
}  // namespace qor
