#include "ReelCore/pixels.h"

#include <algorithm>
#include <new>

#include "movies/records.h"

namespace {
struct Layout {
  int size, red, green, blue, alpha;  // bytes of a pixel, and places in it; -1: none
  bool padded;

  std::size_t RowSize(int width) const { return padded ? qor::PaddedRowSize(width) : std::size_t(width) * size; }
};

constexpr Layout RGBA{4, 0, 1, 2, 3, false}, ABGR{4, 3, 2, 1, 0, false}, RGB{3, 0, 1, 2, -1, false};
constexpr Layout PaddedBGR{3, 2, 1, 0, -1, true}, PaddedRGB{3, 0, 1, 2, -1, true};
constexpr int KeptAlpha = -1;

// Works in place too: no row is longer than one of four bytes a pixel, so writing never overtakes reading.
template <Layout From, Layout To, int Alpha = 0>
unsigned char* Convert(const unsigned char* source, unsigned char* target, int width, int height) {
  if (!source || !target || width <= 0) return target;
  for (int y = 0; y < height; ++y) {
    const unsigned char* from = source + From.RowSize(width) * y;
    unsigned char *to = target + To.RowSize(width) * y, *end = to + To.RowSize(width);
    for (int x = 0; x < width; ++x, from += From.size, to += To.size) {
      unsigned char red = from[From.red], green = from[From.green], blue = from[From.blue];
      if constexpr (To.alpha >= 0) to[To.alpha] = Alpha == KeptAlpha ? from[From.alpha] : Alpha;
      to[To.red] = red;
      to[To.green] = green;
      to[To.blue] = blue;
    }
    std::fill(to, end, 0);
  }
  return target;
}

template <Layout From, Layout To, int Alpha = 0>
unsigned char* ConvertToNew(const unsigned char* source, int width, int height) {
  if (!source) return nullptr;
  std::size_t count = std::size_t(std::max(width, 0)) * std::size_t(std::max(height, 0));
  auto* target = new (std::nothrow) unsigned char[count * (To.padded ? 4 : To.size)]();
  return Convert<From, To, Alpha>(source, target, width, height);
}
}  // namespace

unsigned char* RGBA2BGR(const unsigned char* pixels, int width, int height) {
  return ConvertToNew<RGBA, PaddedBGR>(pixels, width, height);
}

unsigned char* RGBA2BGRbis(const unsigned char* pixels, int width, int height, unsigned char* rows) {
  return Convert<RGBA, PaddedBGR>(pixels, rows, width, height);
}

unsigned char* BGR2RGBA(const unsigned char* pixels, int width, int height) {
  return ConvertToNew<PaddedBGR, RGBA>(pixels, width, height);
}

unsigned char* BGR2RGB(const unsigned char* pixels, int width, int height) {
  return ConvertToNew<PaddedBGR, RGB>(pixels, width, height);
}

unsigned char* RGBA2ABGR(const unsigned char* pixels, int width, int height) {
  return ConvertToNew<RGBA, ABGR, 255>(pixels, width, height);
}

unsigned char* RGBA2ABGRbis(unsigned char* pixels, int width, int height) {
  return Convert<RGBA, ABGR>(pixels, pixels, width, height);
}

unsigned char* ABGR2RGBA(unsigned char* pixels, int width, int height) {
  return Convert<ABGR, RGBA, KeptAlpha>(pixels, pixels, width, height);
}

unsigned char* ABGR2RGB(unsigned char* pixels, int width, int height) {
  return Convert<ABGR, PaddedRGB>(pixels, pixels, width, height);
}
