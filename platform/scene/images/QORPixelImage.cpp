#include "scene/images/QORPixelImage.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "movies/jpeg.h"
#include "scene/images/png.h"
#include "system/files.h"
#include "system/whole_files.h"

using Bytes = std::vector<unsigned char>;

QORPixelImage::QORPixelImage(int width, int height, Format format)
    : width(std::max(width, 0)),
      height(std::max(height, 0)),
      format(format),
      own(std::size_t(this->width) * std::size_t(this->height) * format),
      bytes(own.data()) {}

QORPixelImage::QORPixelImage(int width, int height, Format format, unsigned char* foreign)
    : width(width), height(height), format(format), bytes(foreign) {}

QORPixelImage::QORPixelImage(const QORPixelImage& other) : QORPixelImage(other.width, other.height, other.format) {
  std::copy_n(other.bytes, own.size(), bytes);
  SetPixelSize(other.pixelWidth, other.pixelHeight);
}

void QORPixelImage::ChangeFormat(Format wanted) {
  if (wanted == format) return;
  Bytes changed(std::size_t(width) * std::size_t(height) * wanted, 255);
  const unsigned char* from = bytes;
  for (std::size_t to = 0; to < changed.size(); to += wanted, from += format) std::copy_n(from, 3, &changed[to]);
  own = std::move(changed);
  bytes = own.data();
  format = wanted;
}

QORPixelImage* QORPixelImage::Zoom(int w, int h) const {
  auto* zoomed = new QORPixelImage(w, h, format);
  for (int y = 0; y < h; ++y)
    for (int x = 0; x < w; ++x) std::copy_n(GetPixel(x * width / w, y * height / h), format, zoomed->GetPixel(x, y));
  return zoomed;
}

QORPixelImage* QORPixelImage::Extract(int left, int bottom, int w, int h) const {
  auto* part = new QORPixelImage(w, h, format);
  int from = std::max(left, 0), to = std::min(left + w, width);
  for (int y = std::max(bottom, 0); y < std::min(bottom + h, height) && from < to; ++y)
    std::copy_n(GetPixel(from, y), std::size_t(to - from) * format, part->GetPixel(from - left, y - bottom));
  return part;
}

// ---- files

namespace {
struct BmpHeader {  // all numbers of both headers that matter, after "BM"
  std::uint32_t fileSize, reserved, dataStart, headerSize;
  std::int32_t width, height;
  std::uint16_t planes, bits;
  std::uint32_t compression, dataSize;
  std::int32_t perMetreX, perMetreY;
  std::uint32_t colors, important;
};

constexpr std::uint32_t HeadersSize = 54;
static_assert(sizeof(BmpHeader) == HeadersSize - 2);

std::size_t RowSize(std::size_t width, int bits) { return (width * std::size_t(bits) + 31) / 32 * 4; }

Bytes ReadFile(const char* path) {
  if (qor::FileSize(path) < 0) return {};
  std::ifstream file(qor::NativePath(path), std::ios::binary);
  return Bytes(std::istreambuf_iterator<char>(file), {});
}

// Uncompressed, with 24 or 32 bits for a pixel or with a table of up to 256 colours.
QORPixelImage* ReadBmp(const Bytes& file) {
  BmpHeader header;
  if (file.size() < HeadersSize || file[0] != 'B' || file[1] != 'M') return nullptr;
  std::memcpy(&header, &file[2], sizeof header);
  int bits = header.bits;
  bool downwards = header.height < 0;
  std::int64_t width = header.width, height = std::abs(std::int64_t(header.height));
  bool known = bits == 1 || bits == 4 || bits == 8 || bits == 24 || bits == 32;
  if (!known || width <= 0 || height == 0 || width > 1 << 15 || height > 1 << 15) return nullptr;
  if (header.compression != 0 && !(header.compression == 3 && bits == 32)) return nullptr;
  std::size_t row = RowSize(std::size_t(width), bits), palette = 14 + std::size_t(header.headerSize);
  if (header.dataStart > file.size() || file.size() - header.dataStart < row * std::size_t(height)) return nullptr;

  auto* image = new QORPixelImage(int(width), int(height), QORPixelImage::RGB);
  for (int y = 0; y < height; ++y) {
    const unsigned char* from = &file[header.dataStart + row * std::size_t(downwards ? height - 1 - y : y)];
    for (int x = 0; x < width; ++x) {
      const unsigned char* pixel = from + std::size_t(x) * std::size_t(bits) / 8;
      if (bits <= 8) {
        int place = 8 - bits - x * bits % 8, index = *pixel >> place & ((1 << bits) - 1);
        std::size_t entry = palette + 4 * std::size_t(index);
        if (entry + 4 > file.size()) entry = 0;
        pixel = &file[entry];
      }
      std::reverse_copy(pixel, pixel + 3, image->GetPixel(x, y));  // files begin with blue
    }
  }
  return image;
}

Bytes EncodeBmp(const QORPixelImage& image) {
  int width = image.GetWidth(), height = image.GetHeight();
  std::size_t row = RowSize(std::size_t(width), 24);
  BmpHeader header{};
  header.dataStart = HeadersSize;
  header.headerSize = 40;
  header.width = width;
  header.height = height;
  header.planes = 1;
  header.bits = 24;
  header.dataSize = std::uint32_t(row * std::size_t(height));
  header.fileSize = HeadersSize + header.dataSize;
  Bytes file(header.fileSize);
  file[0] = 'B';
  file[1] = 'M';
  std::memcpy(&file[2], &header, sizeof header);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const unsigned char* pixel = image.GetPixel(x, y);
      std::reverse_copy(pixel, pixel + 3, &file[HeadersSize + row * std::size_t(y) + 3 * std::size_t(x)]);
    }
  return file;
}

// Nothing was made of an image without bytes.
bool Write(const char* path, const Bytes& file) {
  std::string_view bytes(reinterpret_cast<const char*>(file.data()), file.size());
  return !file.empty() && qor::ReplaceFile(qor::NativePath(path), {bytes});
}

QORPixelImage* ReadJpeg(const Bytes& file) {
  auto picture = qor::DecodeJpeg(file, qor::PixelLayout::RGB);
  if (!picture) return nullptr;
  return QORPixelImage(picture->width, picture->height, QORPixelImage::RGB, picture->pixels.data()).Duplicate();
}
}  // namespace

QORPixelImage* QORPixelImage::CreateFromFile(const char* path, int) {
  Bytes file = path ? ReadFile(path) : Bytes();
  for (auto* read : {ReadBmp, qor::ReadPng, ReadJpeg})
    if (QORPixelImage* image = read(file)) return image;
  return nullptr;
}

int QORPixelImage::WriteToFile(const char* path) const {
  std::string suffix = std::filesystem::path(path ? path : "").extension().string();
  if (qor::IsSameSuffix(suffix, ".bmp")) return Write(path, EncodeBmp(*this));
  return qor::IsSameSuffix(suffix, ".png") && Write(path, qor::EncodePng(*this));
}

int WriteJPEGPixelImage(const QORPixelImage* image, const char* path, int quality, int) {
  if (!image) return 0;
  auto layout = image->GetFormat() == QORPixelImage::RGBA ? qor::PixelLayout::RGBA : qor::PixelLayout::RGB;
  return Write(path, qor::EncodeJpeg(image->GetPixels(), image->GetWidth(), image->GetHeight(), layout, quality));
}
