#pragma once
// An AVI file with one stream of pictures, uncompressed or Motion JPEG. Frames go in and come out as padded rows of
// blue, green, red from the bottom up, and count from 0. All that answer an int give a MovieResult.
#include <optional>
#include <span>

#include "movies/RiffFile.h"
#include "movies/records.h"

namespace qor {
inline constexpr std::uint32_t VideoStream = FourCC("vids");
inline constexpr std::uint32_t Uncompressed = FourCC("DIB "), MotionJpeg = FourCC("MJPG");

class AviMovie {
 public:
  static constexpr int MostFrames = 1 << 22;  // their places are kept in memory

  // Takes the first stream of pictures. Frames are found by walking the file, so it needs no index.
  int Open(const char* path);

  // These are called in this order. A frame that fails leaves the file as it was before.
  int Create(const char* path);
  int AddStream(const StreamInfo&);
  int SetFormat(int width, int height, std::uint32_t compressor);
  int WriteFrame(int index, std::span<const unsigned char> rows, int quality);  // frames left out repeat the last

  int Close();  // a written file gets its index and the number of its frames

  bool HasStream() const { return stream.has_value(); }

  StreamInfo GetInfo() const;
  int ReadFrame(int index, Bytes& rows) const;

 private:
  struct Frame {
    std::uint32_t at, size;  // of its bytes; none when it repeats the frame before
  };
  struct Chunk;

  bool IsJpeg() const { return format.compression == MotionJpeg; }

  int Height() const { return format.height < 0 ? -format.height : format.height; }

  std::size_t FrameSize() const { return PaddedRowSize(format.width) * std::size_t(Height()); }

  std::uint32_t FrameName() const { return IsJpeg() ? FourCC("00dc") : FourCC("00db"); }

  template <class Visit>
  int Walk(const Chunk& list, Visit) const;
  int ReadHeaders(const Chunk& list, int& number);
  int ReadStream(const Chunk& list);
  int FindFrames(const Chunk& list, int number);

  int AppendChunk(std::uint32_t name, std::span<const unsigned char>);
  int AppendFrame(std::span<const unsigned char>);
  int AppendIndex();
  int WriteHeaders(std::uint64_t framesEnd);

  RiffFile file;
  bool writing = false;
  std::optional<StreamInfo> stream;
  BitmapHeader format;  // without a width until it is known
  std::vector<Frame> frames;
};
}  // namespace qor
