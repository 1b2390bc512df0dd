#include "movies/AviMovie.h"

#include <algorithm>
#include <cstdlib>

#include "movies/jpeg.h"

namespace qor {
namespace {
using Dword = std::uint32_t;
constexpr Dword Riff = FourCC("RIFF"), List = FourCC("LIST");

struct MainHeader {
  Dword microsecondsPerFrame, bytesPerSecond, granularity, flags, frames, initialFrames, streams, bufferSize;
  Dword width, height, reserved[4];
};

constexpr Dword HasIndex = 0x10;

struct StreamHeader {
  Dword type, handler, flags, priority, initialFrames, scale, rate, start, length, bufferSize, quality, sampleSize;
  std::int16_t left, top, right, bottom;  // some writers end before these
};

constexpr std::size_t ShortStreamHeader = offsetof(StreamHeader, left);

// All that we write before the first frame.
struct Headers {
  Dword riff = Riff, riffSize = 0, form = FourCC("AVI ");
  Dword headerList[3] = {List, 192, FourCC("hdrl")};
  Dword mainChunk[2] = {FourCC("avih"), sizeof(MainHeader)};
  MainHeader main{};
  Dword streamList[3] = {List, 116, FourCC("strl")};
  Dword streamChunk[2] = {FourCC("strh"), sizeof(StreamHeader)};
  StreamHeader stream{};
  Dword formatChunk[2] = {FourCC("strf"), sizeof(BitmapHeader)};
  BitmapHeader format;
  Dword frameList = List, framesSize = 0, framesType = FourCC("movi");
};

static_assert(sizeof(Headers) == 224);
constexpr Dword FramesStart = offsetof(Headers, framesType);

struct IndexEntry {
  Dword name, flags, at, size;  // the chunk's place counts from FramesStart
};

constexpr Dword KeyFrame = 0x10;
}  // namespace

StreamInfo AviMovie::GetInfo() const {
  StreamInfo info = stream.value_or(StreamInfo());
  info.length = Dword(frames.size());
  if (format.width) info.frame = {0, 0, format.width, Height()};
  return info;
}

// ---- reading

struct AviMovie::Chunk {
  Dword name, size;
  std::uint64_t at;  // of its content
  bool isList = false;
};

// Visits what a list holds until a visit fails. A list in it is named by its type.
template <class Visit>
int AviMovie::Walk(const Chunk& list, Visit visit) const {
  for (std::uint64_t at = list.at, end = list.at + list.size; at + 8 <= end;) {
    Dword head[3] = {};
    if (int result = file.Read(at, head, std::min<std::uint64_t>(sizeof head, end - at))) return result;
    auto [name, size, type] = head;
    if (!name || size > end - at - 8 || (name == List && size < 4)) return MovieBroken;
    if (int result = visit(name == List ? Chunk{type, size - 4, at + 12, true} : Chunk{name, size, at + 8}))
      return result;
    at += 8 + std::uint64_t(size) + size % 2;
  }
  return MovieDone;
}

int AviMovie::Open(const char* path) {
  if (int result = file.Open(path)) return result;
  Dword head[3];
  if (file.Read(0, head, sizeof head) || head[0] != Riff || head[2] != FourCC("AVI ")) return MovieBroken;
  if (head[1] < 4 || head[1] > file.Size() - 8) return MovieBroken;
  Dword sequel = 0;  // of a movie in several parts, which would seem to end with its first
  if (file.Size() > RiffFile::MostBytes || (!file.Read(8 + std::uint64_t(head[1]), &sequel, 4) && sequel == Riff))
    return MovieUnsupported;

  int number = 0;
  bool hasFrameList = false;
  int result = Walk({head[2], head[1] - 4, 12}, [&](const Chunk& chunk) -> int {
    if (chunk.isList && chunk.name == FourCC("hdrl")) return ReadHeaders(chunk, number);
    if (!chunk.isList || chunk.name != FourCC("movi")) return MovieDone;
    hasFrameList = true;
    return stream ? FindFrames(chunk, number) : MovieBroken;
  });
  return result ? result : hasFrameList ? MovieDone : MovieBroken;
}

// Counts the streams before the one that it takes.
int AviMovie::ReadHeaders(const Chunk& list, int& number) {
  int result = Walk(list, [&](const Chunk& chunk) -> int {
    if (stream || !chunk.isList || chunk.name != FourCC("strl")) return MovieDone;
    int read = ReadStream(chunk);
    if (!stream && ++number > 99) return MovieBroken;
    return read;
  });
  return result ? result : stream ? MovieDone : MovieNoData;
}

int AviMovie::ReadStream(const Chunk& list) {
  StreamHeader header{};
  BitmapHeader found;
  int result = Walk(list, [&](const Chunk& chunk) -> int {
    auto read = [&](void* record, std::size_t size) {
      return chunk.size < size ? MovieBroken : file.Read(chunk.at, record, size);
    };
    if (chunk.name == FourCC("strh")) return read(&header, ShortStreamHeader);
    if (chunk.name == FourCC("strf") && header.type == VideoStream) return read(&found, sizeof found);
    return MovieDone;
  });
  if (result || header.type != VideoStream) return result;
  if (!IsPictureSize(found.width, std::abs(std::int64_t(found.height)))) return MovieBroken;
  if (found.compression != MotionJpeg && (found.compression != 0 || found.bits != 24)) return MovieUnsupported;
  format = found;
  stream = StreamInfo{header.type, header.handler, header.flags, header.scale, header.rate, 0, header.bufferSize};
  return MovieDone;
}

// Chunks of frames are named by the two digits of their stream and "db" or "dc". Lists may group them, one level deep.
int AviMovie::FindFrames(const Chunk& list, int number) {
  const char bitmap[] = {char('0' + number / 10), char('0' + number % 10), 'd', 'b', 0};
  const char compressed[] = {bitmap[0], bitmap[1], 'd', 'c', 0};
  auto take = [&](const Chunk& chunk) -> int {
    if (chunk.isList) return MovieBroken;
    if (chunk.name != FourCC(bitmap) && chunk.name != FourCC(compressed)) return MovieDone;
    if (frames.size() == MostFrames) return MovieFull;
    frames.push_back({Dword(chunk.at), chunk.size});
    return MovieDone;
  };
  return Walk(list, [&](const Chunk& chunk) { return chunk.isList ? Walk(chunk, take) : take(chunk); });
}

static void TurnOver(Bytes& rows, std::size_t rowSize) {
  for (auto low = rows.begin(), high = rows.end() - rowSize; low < high; low += rowSize, high -= rowSize)
    std::swap_ranges(low, low + rowSize, high);
}

int AviMovie::ReadFrame(int index, Bytes& rows) const {
  if (index >= int(frames.size())) return MovieNoData;
  while (index >= 0 && !frames[index].size) --index;
  if (index < 0) return MovieNoData;
  const Frame& frame = frames[index];
  // Noise at the best quality stays below this.
  if (IsJpeg() ? frame.size > 4 * FrameSize() + 0x40000 : frame.size != FrameSize()) return MovieBroken;
  rows.resize(frame.size);
  if (int result = file.Read(frame.at, rows.data(), rows.size())) return result;
  if (!IsJpeg()) {
    if (format.height < 0) TurnOver(rows, PaddedRowSize(format.width));
    return MovieDone;
  }
  std::optional<Picture> picture = DecodeJpeg(rows, PixelLayout::PaddedBGR);
  if (!picture || picture->width != format.width || picture->height != Height()) return MovieBroken;
  rows = std::move(picture->pixels);
  return MovieDone;
}

// ---- writing

int AviMovie::Create(const char* path) {
  int result = file.Create(path);
  writing = !result;
  return result;
}

int AviMovie::AddStream(const StreamInfo& info) {
  if (!writing || !info.rate || !info.scale) return MovieBadCall;
  if (stream || info.type != VideoStream) return MovieUnsupported;
  stream = info;
  return MovieDone;
}

int AviMovie::SetFormat(int width, int height, Dword compressor) {
  if (!writing || !stream || !frames.empty() || !IsPictureSize(width, height)) return MovieBadCall;
  stream->handler = compressor;
  format = {.width = width, .height = height, .compression = compressor == MotionJpeg ? MotionJpeg : 0};
  format.imageSize = Dword(FrameSize());
  int result = WriteHeaders(sizeof(Headers));
  if (result) format = {};
  return result;
}

int AviMovie::WriteFrame(int index, std::span<const unsigned char> rows, int quality) {
  std::size_t count = frames.size();
  if (!writing || !format.width || index < int(count) || rows.size() != FrameSize()) return MovieBadCall;
  if (index >= MostFrames) return MovieFull;
  Bytes jpeg;
  if (IsJpeg()) {
    jpeg = EncodeJpeg(rows.data(), format.width, Height(), PixelLayout::PaddedBGR, quality);
    rows = jpeg;
  }
  if (rows.empty()) return MovieNotWritten;

  std::uint64_t before = file.Size();
  int result = MovieDone;
  while (!result && int(frames.size()) < index) result = AppendFrame({});
  if (!result) result = AppendFrame(rows);
  if (result) {
    frames.resize(count);
    file.CutTo(before);
  }
  return result;
}

int AviMovie::AppendFrame(std::span<const unsigned char> bytes) {
  std::uint64_t at = file.Size() + 8, index = 8 + sizeof(IndexEntry) * (frames.size() + 1);
  if (at + bytes.size() + 1 + index > RiffFile::MostBytes) return MovieFull;
  frames.push_back({Dword(at), Dword(bytes.size())});
  return AppendChunk(FrameName(), bytes);
}

// Chunks begin at even places.
int AviMovie::AppendChunk(Dword name, std::span<const unsigned char> bytes) {
  Dword head[] = {name, Dword(bytes.size())};
  if (int result = file.Append(head, sizeof head)) return result;
  if (int result = file.Append(bytes.data(), bytes.size())) return result;
  return file.Append("", bytes.size() % 2);
}

int AviMovie::AppendIndex() {
  std::vector<IndexEntry> index;
  for (const Frame& frame : frames)
    index.push_back({FrameName(), frame.size ? KeyFrame : 0, frame.at - 8 - FramesStart, frame.size});
  return AppendChunk(FourCC("idx1"),
                     {reinterpret_cast<const unsigned char*>(index.data()), index.size() * sizeof(IndexEntry)});
}

// What follows the frames is the index.
int AviMovie::WriteHeaders(std::uint64_t framesEnd) {
  Dword largest = 0;
  for (const Frame& frame : frames) largest = std::max(largest, frame.size);
  Headers all;
  all.riffSize = Dword(std::max(file.Size(), framesEnd) - 8);
  all.framesSize = Dword(framesEnd - FramesStart);
  all.format = format;
  all.main.microsecondsPerFrame = Dword(std::uint64_t(1000000) * stream->scale / stream->rate);
  all.main.flags = file.Size() > framesEnd ? HasIndex : 0;
  all.main.streams = 1;
  all.stream.length = Dword(frames.size());
  all.main.frames = all.stream.length;
  all.stream.bufferSize = largest;
  all.main.bufferSize = all.stream.bufferSize;
  all.main.width = Dword(format.width);
  all.main.height = Dword(format.height);
  all.stream.type = stream->type;
  all.stream.handler = stream->handler;
  all.stream.flags = stream->flags;
  all.stream.scale = stream->scale;
  all.stream.rate = stream->rate;
  all.stream.quality = 0xFFFFFFFF;
  all.stream.right = std::int16_t(format.width);
  all.stream.bottom = std::int16_t(format.height);
  return file.Write(0, &all, sizeof all);
}

// When the disk has no room for the index, the frames still make a movie.
int AviMovie::Close() {
  int indexed = MovieDone, headed = MovieDone;
  if (writing && format.width) {
    std::uint64_t framesEnd = file.Size();
    if ((indexed = AppendIndex())) file.CutTo(framesEnd);
    headed = WriteHeaders(framesEnd);
  }
  writing = false;
  return std::max({indexed, headed, file.Close()});
}
}  // namespace qor
