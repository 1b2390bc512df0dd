#include "movies/vfw.h"

#include <algorithm>
#include <cstring>
#include <memory>

#include "movies/AviMovie.h"
#include "system/text.h"

namespace qor {
struct AviStream {
  AviFile* file;
  std::uint32_t compressor = Uncompressed;
  int quality = 0;
};

struct AviFile {
  AviMovie movie;
  AviStream raw{this}, compressed{this};
  int references = 1;
};

struct AviFrameReader {
  AviFile* file;
  Bytes frame;
};

namespace {
const struct Compressor {
  std::uint32_t handler;
  const char* name;
} compressors[] = {{Uncompressed, "Uncompressed"}, {MotionJpeg, "Motion JPEG"}};

int users = 0;

CompressorChooser& Chooser() {
  static CompressorChooser chooser;
  return chooser;
}

int PlaceOfCompressor(std::uint32_t handler) {  // -1 for one that we do not have
  auto found = std::ranges::find(compressors, handler ? handler : Uncompressed, &Compressor::handler);
  return found == std::end(compressors) ? -1 : int(found - compressors);
}

bool IsPlain(const BitmapHeader* format) { return format && format->bits == 24 && format->compression == 0; }

int Give(AviStream& stream, AviStream** given) {
  ++stream.file->references;
  *given = &stream;
  return MovieDone;
}
}  // namespace

std::uint32_t VideoLibraryVersion() { return 0x010A0000; }

void SetCompressorChooser(CompressorChooser chooser) { Chooser() = std::move(chooser); }
}  // namespace qor

using namespace qor;

// ---- files

void AVIFileInit() { ++users; }

void AVIFileExit() { users = std::max(users - 1, 0); }

int AVIFileOpenW(AviFile** file, const char16_t* path, int mode) {
  *file = nullptr;
  if (!users || !path) return MovieBadCall;
  if (mode != AviRead && mode != (AviCreate | AviWrite)) return MovieUnsupported;
  auto opened = std::make_unique<AviFile>();
  QORUnicodeString name(path);
  if (int result = mode == AviRead ? opened->movie.Open(name) : opened->movie.Create(name)) return result;
  *file = opened.release();
  return MovieDone;
}

int AVIFileRelease(AviFile* file) {
  if (!file) return MovieBadCall;
  if (--file->references) return MovieDone;
  return std::unique_ptr<AviFile>(file)->movie.Close();
}

int AVIFileCreateStreamW(AviFile* file, AviStream** stream, const StreamInfo* info) {
  *stream = nullptr;
  if (!file || !info) return MovieBadCall;
  if (int result = file->movie.AddStream(*info)) return result;
  return Give(file->raw, stream);
}

int AVIFileGetStream(AviFile* file, AviStream** stream, std::uint32_t type, int number) {
  *stream = nullptr;
  if (!file) return MovieBadCall;
  if (!file->movie.HasStream() || (type && type != VideoStream) || number != 0) return MovieNoData;
  return Give(file->raw, stream);
}

// ---- streams

int AVIMakeCompressedStream(AviStream** compressed, AviStream* source, const CompressOptions* options) {
  *compressed = nullptr;
  if (!source || !options) return MovieBadCall;
  int place = PlaceOfCompressor(options->handler);
  if (place < 0) return MovieUnsupported;
  AviStream& stream = source->file->compressed;
  stream.compressor = compressors[place].handler;
  stream.quality = int(options->quality / 100);
  return Give(stream, compressed);
}

void AVISaveOptionsFree(CompressOptions* options) { delete options; }

int AVIStreamSetFormat(AviStream* stream, int position, const BitmapHeader* format) {
  if (!stream || position != 0) return MovieBadCall;
  if (!IsPlain(format)) return MovieUnsupported;
  return stream->file->movie.SetFormat(format->width, format->height, stream->compressor);
}

int AVIStreamWrite(AviStream* stream, int position, int samples, const void* bytes, std::size_t size, int) {
  if (!stream || samples != 1 || !bytes) return MovieBadCall;
  return stream->file->movie.WriteFrame(position, {static_cast<const unsigned char*>(bytes), size}, stream->quality);
}

int AVIStreamRelease(AviStream* stream) { return AVIFileRelease(stream ? stream->file : nullptr); }

int AVIStreamInfoW(AviStream* stream, StreamInfo* info) {
  if (!stream || !info) return MovieBadCall;
  *info = stream->file->movie.GetInfo();
  return MovieDone;
}

int AVIStreamStart(AviStream* stream) { return stream ? 0 : -1; }

int AVIStreamLength(AviStream* stream) { return stream ? int(stream->file->movie.GetInfo().length) : -1; }

// ---- frames

AviFrameReader* AVIStreamGetFrameOpen(AviStream* stream, const BitmapHeader* wanted) {
  if (!stream || !IsPlain(wanted)) return nullptr;
  auto frame = stream->file->movie.GetInfo().frame;
  if ((wanted->width || wanted->height) && (wanted->width != frame.right || wanted->height != frame.bottom))
    return nullptr;
  ++stream->file->references;
  return new AviFrameReader{stream->file, {}};
}

const BitmapHeader* AVIStreamGetFrame(AviFrameReader* reader, int position) {
  Bytes rows;
  if (!reader || reader->file->movie.ReadFrame(position, rows)) return nullptr;
  auto frame = reader->file->movie.GetInfo().frame;
  reader->frame.resize(sizeof(BitmapHeader) + rows.size());
  std::memcpy(&reader->frame[sizeof(BitmapHeader)], rows.data(), rows.size());
  return new (reader->frame.data())
      BitmapHeader{.width = frame.right, .height = frame.bottom, .imageSize = std::uint32_t(rows.size())};
}

int AVIStreamGetFrameClose(AviFrameReader* reader) {
  return reader ? AVIFileRelease(std::unique_ptr<AviFrameReader>(reader)->file) : MovieBadCall;
}

// ---- compressors

int ICCompressorChoose(QORBaseUnknown* owner, unsigned, const BitmapHeader* input, const void*,
                       CompressorVariables* variables, const char* title) {
  if (!variables) return MovieBadCall;
  if (input && !IsPlain(input)) return MovieUnsupported;
  std::vector<std::string> names;
  for (const Compressor& compressor : compressors) names.push_back(compressor.name);
  int chosen = std::max(PlaceOfCompressor(variables->handler), 0);
  if (!Chooser() || !Chooser()(owner, title, names, chosen)) return MovieCancelled;
  variables->handler = compressors[chosen].handler;
  return MovieDone;
}
