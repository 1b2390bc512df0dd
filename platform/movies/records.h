#pragma once
// What movie files and their callers tell each other: results, codes of four characters, the size and kind of frames.
#include <bit>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace qor {
using Bytes = std::vector<unsigned char>;

// Users see these numbers in messages.
enum MovieResult {
  MovieDone = 0,
  MovieNotOpened = 1,
  MovieNotWritten = 2,
  MovieFull = 3,    // it would pass 4 GB, or the number of frames that a movie may have
  MovieBroken = 4,  // no movie, or a damaged one
  MovieUnsupported = 5,
  MovieBadCall = 6,  // an argument or the order of calls is wrong
  MovieNoData = 7,   // no such stream or frame
  MovieCancelled = 8
};

static_assert(std::endian::native == std::endian::little, "records go to files as they lie in memory");

constexpr std::uint32_t FourCC(const char (&code)[5]) {
  return std::uint32_t(code[0] | code[1] << 8 | code[2] << 16 | code[3] << 24);
}

// Of a row with three bytes for a pixel, which is filled up to a multiple of four.
constexpr std::size_t PaddedRowSize(int width) { return (3 * std::size_t(width) + 3) / 4 * 4; }

// No picture is larger, so that no file can ask for any amount of memory.
constexpr bool IsPictureSize(std::int64_t width, std::int64_t height) {
  return width > 0 && height > 0 && width < 1 << 15 && height < 1 << 15 && width * height <= 1 << 27;
}

// Without compression, frames are padded rows of blue, green, red; from the bottom up when the height is positive.
struct BitmapHeader {
  std::uint32_t size = 40;
  std::int32_t width = 0, height = 0;
  std::uint16_t planes = 1, bits = 24;
  std::uint32_t compression = 0, imageSize = 0;
  std::int32_t perMetreX = 0, perMetreY = 0;
  std::uint32_t colors = 0, importantColors = 0;
};

static_assert(sizeof(BitmapHeader) == 40);

struct StreamInfo {
  std::uint32_t type = 0, handler = 0, flags = 0;
  std::uint32_t scale = 0, rate = 0;  // rate / scale frames in a second
  std::uint32_t length = 0, suggestedBufferSize = 0;

  struct {
    int left = 0, top = 0, right = 0, bottom = 0;
  } frame = {};
};
}  // namespace qor
