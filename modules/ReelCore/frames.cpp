#include "ReelCore/frames.h"

#include <new>

#include "ReelCore/pixels.h"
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

std::span<const unsigned char> Rows::Of(const QORPixelImage& frame) {
  std::size_t needed = qor::PaddedRowSize(frame.GetWidth()) * std::size_t(frame.GetHeight());
  if (needed > size) {
    bytes.reset(new (std::nothrow) unsigned char[needed]);
    size = bytes ? needed : 0;
  }
  if (!bytes) return {};
  RGBA2BGRbis(frame.GetPixels(), frame.GetWidth(), frame.GetHeight(), bytes.get());
  return {bytes.get(), needed};
}
}  // namespace reel
