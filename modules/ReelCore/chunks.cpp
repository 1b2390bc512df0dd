#include "ReelCore/chunks.h"

#include <iostream>

#include "scene/images/QORPixelImage.h"

namespace reel {
using qor::FourCC;

chunkstream::chunkstream() = default;
chunkstream::~chunkstream() = default;

int chunkstream::Close() {
  int closed = file.Close();
  return result ? result : closed;
}

void chunkstream::Write(const void* bytes, std::size_t count) {
  if (!result) result = file.Append(bytes, count);
}

void chunkstream::Patch(std::uint64_t at, Dword value) {
  if (!result) result = file.Write(at, &value, sizeof value);
}

chunk* chunkstream::Enter(std::unique_ptr<chunk> made, Link link, std::string label) {
  made->stream = this;
  made->anchor = last;
  made->label = std::move(label);
  if (last) (link == AsSibling ? last->next : last->child) = made.get();
  last = chunks.emplace_back(std::move(made)).get();
  last->Tell("new");
  return last;
}

void chunkstream::BackTo(const Mark& mark) {
  for (; chunks.size() > mark.chunks; chunks.pop_back()) {
    chunk* gone = chunks.back().get();
    last = gone->anchor;
    if (last) (last->next == gone ? last->next : last->child) = nullptr;
  }
  file.CutTo(mark.position);
  result = qor::MovieDone;
}

// ---- all chunks

void chunk::Tell(const char* step) const { std::cout << step << " chunk: " << label << '\n'; }

void chunk::write() {
  Tell("write");
  state = Written;
  std::uint64_t start = stream->Position();
  sizePosition = start + 4;
  WriteOwn();
  totalSize = stream->Position() - start;
  WriteInside();
}

// A level has a chunk for each frame, so only the way down is a recursion.
std::uint64_t chunk::done(bool viaLink) {
  std::uint64_t all = 0;
  for (chunk* one = this; one; one = viaLink ? one->next : nullptr) {
    if (one->state == Done) return all + one->totalSize;
    one->Tell("done");
    one->state = Done;
    if (one->child) one->totalSize += one->child->done(true);
    stream->Patch(one->sizePosition, Dword(one->totalSize - 8));
    all += one->totalSize;
  }
  return all;
}

int chunk::CountChildren() const {
  int count = 0;
  for (const chunk* one = child; one; one = one->next) ++count;
  return count;
}

// ---- frames

void dataChunk::WriteOwn() {
  stream->Write({name, 0});
  stream->Write(bytes.data(), bytes.size());
  bytes = {};
}

void strfChunk::WriteOwn() {
  qor::BitmapHeader header{.width = width, .height = height, .imageSize = Dword(qor::PaddedRowSize(width) * height)};
  stream->Write({FourCC("strf"), 0});
  stream->Write(&header, sizeof header);
}

chunk* rgb24::MakeFormatChunk() { return stream->Make<strfChunk>(chunkstream::AsSibling, "rgb24 strf", width, height); }

// The image has four bytes for a pixel.
bool rgb24::WriteFrame(const QORPixelImage& image, int number) {
  std::span bytes = rows.Of(image);
  if (bytes.empty()) return false;
  auto link = dynamic_cast<dataChunk*>(stream->GetLast()) ? chunkstream::AsSibling : chunkstream::AsChild;
  stream->Make<dataChunk>(link, "rgb24 frame#" + std::to_string(number), FourCC("00db"), bytes)->write();
  return true;
}

// ---- headers

hdrlListChunk::hdrlListChunk(int width, int height, int rate, codec& frameCodec)
    : listChunk(FourCC("hdrl")), width(width), height(height), rate(rate), frameCodec(frameCodec) {}

void hdrlListChunk::MakeChildren() {
  avih = stream->Make<avihChunk>(chunkstream::AsChild, "avih", *this);
  strl = stream->Make<listChunk>(chunkstream::AsSibling, "strl list", FourCC("strl"));
  strh = stream->Make<strhChunk>(chunkstream::AsChild, "strh", *this);
  format = frameCodec.MakeFormatChunk();
  extra = frameCodec.MakeExtraChunk();
  stream->SetLast(this);
}

void hdrlListChunk::WriteInside() {
  for (chunk* one : std::initializer_list<chunk*>{avih, strl, strh, format, extra})
    if (one) one->write();
}

void hdrlListChunk::PatchFrameCount(int count) {
  avih->PatchFrameCount(count);
  strh->PatchFrameCount(count);
}

// Where a value of a header stands in the file. Values count from 0.
static std::uint64_t Place(std::uint64_t sizePosition, int number) { return sizePosition + 4 + 4 * number; }

void avihChunk::WriteOwn() {
  stream->Write({FourCC("avih"), 0});
  stream->Write(
      {1000000 / headers.rate, 0, 0, 0, /* frames */ 0, 0, /* streams */ 1, 0, headers.width, headers.height});
  stream->Write({/* scale */ 1, headers.rate, /* start */ 0, /* length */ 0});
}

// Players take a length as a number of frames, whatever the rate.
void avihChunk::PatchFrameCount(Dword count) {
  for (int number : {4, 13}) stream->Patch(Place(sizePosition, number), count);
}

void strhChunk::WriteOwn() {
  stream->Write({FourCC("strh"), 0, FourCC("vids"), headers.frameCodec.GetHandler(), 0, 0, 0});
  stream->Write({/* scale */ 1, headers.rate, /* start */ 0, /* length */ 0, 0, /* quality */ 0xFFFFFFFF, 0});
}

void strhChunk::PatchFrameCount(Dword count) { stream->Patch(Place(sizePosition, 8), count); }
}  // namespace reel
