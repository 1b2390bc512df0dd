#include "scene/images/png.h"

#include <png.h>

#include "movies/records.h"
#include "scene/images/QORPixelImage.h"

namespace qor {
// Rows of files run downwards, those of images upwards: hence the negative length.
static int Upwards(const QORPixelImage& image) { return -image.GetWidth() * image.GetBytesPerPixel(); }

// At best a byte stands for so many, each of up to eight pixels: a few bytes that claim a huge picture get no memory
// for it.
static bool CanHold(std::size_t bytes, const png_image& header) {
  constexpr std::size_t BestCompression = 1032;
  return IsPictureSize(header.width, header.height) &&
         std::size_t(header.width) * header.height <= 8 * BestCompression * bytes;
}

QORPixelImage* ReadPng(const std::vector<unsigned char>& file) {
  png_image header{};
  header.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&header, file.data(), file.size())) return nullptr;
  if (!CanHold(file.size(), header)) {
    png_image_free(&header);
    return nullptr;
  }
  header.format = PNG_FORMAT_RGBA;
  auto* image = new QORPixelImage(int(header.width), int(header.height));
  if (png_image_finish_read(&header, nullptr, image->GetPixels(), Upwards(*image), nullptr)) return image;
  delete image;
  return nullptr;
}

std::vector<unsigned char> EncodePng(const QORPixelImage& image) {
  png_image header{};
  header.version = PNG_IMAGE_VERSION;
  header.width = png_uint_32(image.GetWidth());
  header.height = png_uint_32(image.GetHeight());
  header.format = image.GetFormat() == QORPixelImage::RGBA ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(header);
  std::vector<unsigned char> file(size);
  bool isMade = png_image_write_to_memory(&header, file.data(), &size, 0, image.GetPixels(), Upwards(image), nullptr);
  file.resize(isMade ? size : 0);
  return file;
}
}  // namespace qor
