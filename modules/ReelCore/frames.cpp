#include "ReelCore/frames.h"

#include "movies/records.h"

namespace reel {
Frame MakeFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel) {
  if (!pixels || !qor::IsPictureSize(width, height)) return nullptr;
  if (bytesPerPixel != QORPixelImage::RGB && bytesPerPixel != QORPixelImage::RGBA) return nullptr;
  auto format = QORPixelImage::Format(bytesPerPixel);
  auto frame = std::make_unique<QORPixelImage>(width, height, format, const_cast<unsigned char*>(pixels));
  frame->ChangeFormat(QORPixelImage::RGBA);
  return frame;
}

Frame Fit(Frame frame, int width, int height) {
  if (frame->GetWidth() == width && frame->GetHeight() == height) return frame;
  return Frame(frame->Zoom(width, height));
}
}  // namespace reel
