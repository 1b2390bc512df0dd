#include "PartDesk/dimensions/drawing/QORGPIconAttributes.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>

#include "PartKernel/errors/mf_assert.h"
#include "scene/images/image_path.h"

using Image = std::unique_ptr<QORPixelImage>;
using Pixel = std::array<unsigned char, 4>;

static std::map<QORString, Image>& KeptImages() {
  static std::map<QORString, Image> images;
  return images;
}

static QORPixelImage* Keep(const QORString& key, Image image) { return (KeptImages()[key] = std::move(image)).get(); }

static QORPixelImage* FindImage(const QORString& key) {
  auto found = KeptImages().find(key);
  return found == KeptImages().end() ? nullptr : found->second.get();
}

static Pixel PixelAt(const QORPixelImage& image, int x, int y) {
  const unsigned char* from = image.GetPixel(x, y);
  return {from[0], from[1], from[2], from[3]};
}

template <class Work>
static void ForEachPixel(QORPixelImage& image, Work&& work) {
  for (int y = 0; y < image.GetHeight(); ++y)
    for (int x = 0; x < image.GetWidth(); ++x) work(x, y, image.GetPixel(x, y));
}

static int GreyOf(const unsigned char* pixel) { return (pixel[0] + pixel[1] + pixel[2]) / 3; }

// The colour of the first pixel is the background. What is drawn keeps an edge of it, so that it is seen on anything.
static void MakeTransparent(QORPixelImage& image) {
  const Pixel background = PixelAt(image, 0, 0);
  const Image drawn(image.Duplicate());
  ForEachPixel(image, [&](int, int, unsigned char* pixel) {
    if (std::equal(pixel, pixel + 3, background.begin())) pixel[3] = 0;
  });
  auto cover = [&](int x, int y) {
    if (x >= 0 && y >= 0 && x < image.GetWidth() && y < image.GetHeight()) image.GetPixel(x, y)[3] = 255;
  };
  ForEachPixel(*drawn, [&](int x, int y, unsigned char* pixel) {
    for (std::size_t i = 0; i < 3; ++i)
      if (pixel[i] == background[i]) return;
    for (auto [right, up] : {std::pair(0, 0), {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) cover(x + right, y + up);
  });
}

static void Invert(QORPixelImage& image) {
  ForEachPixel(image, [](int, int, unsigned char* pixel) {
    for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(255 - pixel[i]);
  });
}

// The lines of the drawing take the colour, be they dark or light.
static void Colour(QORPixelImage& image, const int (&color)[3]) {
  bool isLight = GreyOf(image.GetPixel(0, 0)) > 128;
  ForEachPixel(image, [&](int, int, unsigned char* pixel) {
    int factor = isLight ? 256 - GreyOf(pixel) : GreyOf(pixel);
    for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(std::min(factor * color[i] / 256, 255));
  });
}

// Both halves keep their pixels at the edges; the middle row and column fill what lies between.
static void Stretch(QORPixelImage& target, const QORPixelImage& source) {
  int width = source.GetWidth(), height = source.GetHeight();
  if (width > target.GetWidth() || height > target.GetHeight()) return;
  auto from = [](int at, int size, int wanted) {
    int half = size / 2;
    return at < half ? at : at >= wanted - (size - half) ? at - (wanted - size) : half;
  };
  ForEachPixel(target, [&](int x, int y, unsigned char* pixel) {
    std::ranges::copy(PixelAt(source, from(x, width, target.GetWidth()), from(y, height, target.GetHeight())), pixel);
  });
}

static QORPixelImage* LoadIcon(const QORString& name) {
  if (QORPixelImage* known = FindImage(name)) return known;
  std::string path;
  for (const char* ending : {".bmp", ".rgb"})
    if (path.empty()) path = qor::FindImageFile("normal/" + name.Characters() + ending);
  MfAssert(!path.empty(), "iconPathName != NULL");
  Image read(QORPixelImage::CreateFromFile(path.c_str()));
  if (!read) return nullptr;
  read->ChangeFormat(QORPixelImage::RGBA);
  return Keep(name, std::move(read));
}

void QORGPIconAttributes::Rescale(int newWidth, int newHeight) {
  flags |= Rescaled;
  width = newWidth;
  height = newHeight;
}

void QORGPIconAttributes::SetColor(int newRed, int newGreen, int newBlue) {
  flags |= Colored;
  red = newRed;
  green = newGreen;
  blue = newBlue;
}

// Such as "Collapse_TIH_r255_g115_b0".
QORString QORGPIconAttributes::MakeName(const QORString& name) const {
  std::string key = name.Characters() + "_";
  for (auto [flag, letter] : {std::pair(Transparent, "T"), {Inverted, "I"}, {Highlighted, "H"}})
    if (flags & flag) key += letter;
  auto number = [](const char* mark, int value) { return mark + std::to_string(value); };
  if (flags & Colored) key += number("_r", red) + number("_g", green) + number("_b", blue);
  if (flags & Rescaled) key += number("_w", width) + number("_h", height);
  return key;
}

const QORPixelImage* QORGPIconAttributes::Get(const QORString& name) const {
  QORString key = MakeName(name);
  if (QORPixelImage* known = FindImage(key)) return known;
  QORPixelImage* plain = LoadIcon(name);
  if (!plain || !(flags & ~Highlighted)) return plain;
  Image made(flags & Rescaled ? new QORPixelImage(width, height) : plain->Duplicate());
  if (flags & Rescaled) Stretch(*made, *plain);
  if (flags & Transparent) MakeTransparent(*made);
  if (flags & Inverted) Invert(*made);
  if (flags & Colored) Colour(*made, {red, green, blue});
  return Keep(key, std::move(made));
}
