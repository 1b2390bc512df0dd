#pragma once
// Frames as all writers take them: images with red, green, blue and alpha.
#include <memory>
#include <span>

#include "scene/images/QORPixelImage.h"

namespace reel {
using Frame = std::unique_ptr<QORPixelImage>;

// Over the caller's pixels when they have four bytes, a copy when they have three; else, or without a size, null.
Frame MakeFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel);
// All frames of a movie have one size, whatever became of the viewer meanwhile: others are zoomed to it.
Frame Fit(Frame, int width, int height);

// Frames as files hold them: padded rows of blue, green and red. The memory is kept from one to the next, as fresh
// memory costs more than all else that is done with a frame.
class Rows {
 public:
  std::span<const unsigned char> Of(const QORPixelImage& frame);  // empty when there is no memory for them

 private:
  std::unique_ptr<unsigned char[]> bytes;
  std::size_t size = 0;
};
}  // namespace reel
