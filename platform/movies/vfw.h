#pragma once
// The Video for Windows functions, for files with one stream of pictures, uncompressed or Motion JPEG. Those that
// answer an int give a MovieResult, 0 when done, unless they say otherwise.
//
// Whoever gets a file or a stream releases it. Streams live as long as their file, which is finished and closed with
// the last release of either; that release tells whether all was written.
#include <functional>
#include <string>

#include "movies/records.h"

class QORBaseUnknown;

namespace qor {
struct AviFile;
struct AviStream;
struct AviFrameReader;

enum AviMode { AviRead = 0, AviWrite = 1, AviCreate = 0x1000 };

struct CompressOptions {
  enum Flags { Interleave = 1, KeyFrames = 4, Valid = 8 };

  std::uint32_t type = 0, handler = 0;  // no handler: uncompressed
  std::uint32_t keyFrameEvery = 0;      // both compressors make key frames only
  std::uint32_t quality = 0;            // 100 to 10000; else the usual one
  std::uint32_t bytesPerSecond = 0, flags = 0, unused[4] = {}, interleaveEvery = 0;
};

static_assert(sizeof(CompressOptions) == 44);

struct CompressorVariables {
  std::uint32_t size = 64, type = 0, handler = 0, unused[13] = {};
};

static_assert(sizeof(CompressorVariables) == 64);

std::uint32_t VideoLibraryVersion();  // main number and revision in the two upper bytes

// Lets the user choose among the names, beginning with the one chosen; false when he cancels. Entered by the library of
// panels. Without one, every choice counts as cancelled.
using CompressorChooser =
    std::function<bool(QORBaseUnknown* owner, const char* title, const std::vector<std::string>& names, int& chosen)>;
void SetCompressorChooser(CompressorChooser);
}  // namespace qor

// Files open only between these two, which nest.
void AVIFileInit();
void AVIFileExit();

int AVIFileOpenW(qor::AviFile** file, const char16_t* path, int mode);  // AviRead, or AviCreate | AviWrite
int AVIFileRelease(qor::AviFile*);
int AVIFileCreateStreamW(qor::AviFile*, qor::AviStream** stream, const qor::StreamInfo*);
int AVIFileGetStream(qor::AviFile*, qor::AviStream** stream, std::uint32_t type, int number);  // type 0: any

// The options are copied.
int AVIMakeCompressedStream(qor::AviStream** compressed, qor::AviStream* source, const qor::CompressOptions*);
void AVISaveOptionsFree(qor::CompressOptions*);  // made with new; null too
// Of what is given to AVIStreamWrite: 24 bits without compression, from the bottom up.
int AVIStreamSetFormat(qor::AviStream*, int position, const qor::BitmapHeader*);
// One sample, behind those written so far; in places that are left out, the frame before stays.
int AVIStreamWrite(qor::AviStream*, int position, int samples, const void* bytes, std::size_t size, int flags);
int AVIStreamRelease(qor::AviStream*);

int AVIStreamInfoW(qor::AviStream*, qor::StreamInfo*);
int AVIStreamStart(qor::AviStream*);   // the position of the first frame; -1 without a stream
int AVIStreamLength(qor::AviStream*);  // the number of frames; -1 without a stream

// Null unless 24 bits without compression are wanted, in the size of the stream or in none.
qor::AviFrameReader* AVIStreamGetFrameOpen(qor::AviStream*, const qor::BitmapHeader* wanted);
// The pixels follow the header; both last until the next call. Null when the frame is missing or damaged.
const qor::BitmapHeader* AVIStreamGetFrame(qor::AviFrameReader*, int position);
int AVIStreamGetFrameClose(qor::AviFrameReader*);

// Leaves the chosen compressor as the handler of the variables. Neither compressor has a key frame interval or a data
// rate, which the flags would offer, and there is no preview.
int ICCompressorChoose(QORBaseUnknown* owner, unsigned flags, const qor::BitmapHeader* input, const void* preview,
                       qor::CompressorVariables*, const char* title);
