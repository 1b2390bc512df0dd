#include "ReelCore/QORMMediaMovieCoreLib.h"

#include <algorithm>
#include <utility>

#include "ReelCore/pixels.h"
#include "movies/vfw.h"
#include "panels/QORDialog.h"

using Codec = QORMMediaMovieCodec;
using qor::FourCC;

namespace {
constexpr const char* FormatLabel = "Microsoft AVI";
constexpr std::uint32_t LastOldVersion = 0x0109FFFF;
constexpr unsigned ChooseKeyFramesAndDataRate = 3;
constexpr qor::BitmapHeader AnySize;  // 24 bits, uncompressed

constexpr qor::CompressOptions DefaultOptions{
    .type = FourCC("vids"),
    .handler = FourCC("DIB "),
    .keyFrameEvery = 0xFFFFFFFF,
    .quality = 0xFFFFFFFF,
    .flags = qor::CompressOptions::Valid | qor::CompressOptions::KeyFrames | qor::CompressOptions::Interleave,
    .interleaveEvery = 1};

qor::AviFile* AsFile(const void* movie) { return static_cast<qor::AviFile*>(const_cast<void*>(movie)); }

qor::AviStream* AsStream(void* track) { return static_cast<qor::AviStream*>(track); }

std::pair<int, int> SizeOf(void* track) {  // 0 without a track
  qor::StreamInfo info;
  if (track) AVIStreamInfoW(AsStream(track), &info);
  return {info.frame.right - info.frame.left, info.frame.bottom - info.frame.top};
}

qor::StreamInfo Describe(const FrameGrabParameters& parameters) {
  qor::StreamInfo info{.type = FourCC("vids"), .flags = 14, .scale = 1};
  if (float rate = parameters.GetRate(); rate >= 1 && rate <= 1e6) info.rate = std::uint32_t(rate);  // 0 is refused
  parameters.GetSize(info.frame.right, info.frame.bottom);
  info.suggestedBufferSize = 3u * info.frame.right * info.frame.bottom;
  return info;
}
}  // namespace

QORMMediaMovieCoreLib::QORMMediaMovieCoreLib() {
  if (std::uint32_t version = qor::VideoLibraryVersion(); version > LastOldVersion)
    CreateListOfAvailableMovieFormats();
  else
    SetError(LibraryTooOld, int(version >> 16));
}

// The lists stay where they are: callers of other core libraries hold them.
void QORMMediaMovieCoreLib::CreateListOfAvailableMovieFormats() {
  MakeLists();
  _listOfFormats->RemoveAll();
  _listOfSuffixes->RemoveAll();
  AppendFormat(FormatLabel, AviSuffix);
  Codec::CreateListOfAvailableMovieFormats();
}

// ---- errors

void QORMMediaMovieCoreLib::CleanMovieLib() {
  ReleaseMovie();
  AVISaveOptionsFree(std::exchange(_pOpts, nullptr));
  if (IsUsable()) SetError(0, 0);
}

int QORMMediaMovieCoreLib::Fail(Error code, int result) {
  CleanMovieLib();
  return Codec::Fail(code, result);
}

const char* QORMMediaMovieCoreLib::GetLastErrorMsg() {
  static std::string text;
  if (!returnCode) return " ";
  text = "VFW :" + std::to_string(errorCode) + " (RC:" + std::to_string(returnCode) + ")";
  return text.c_str();
}

// ---- movies

int QORMMediaMovieCoreLib::OpenFile(const QORUnicodeString& path, int mode, Error failure) {
  ReleaseMovie();
  SetError(0, 0);
  AVIFileInit();
  if (int result = AVIFileOpenW(&file, path.Characters().c_str(), mode)) {
    AVIFileExit();
    return Fail(failure, result);
  }
  Begin(file, VideoForWindows);
  return QORMovieSuccess;
}

int QORMMediaMovieCoreLib::ReleaseMovie() {
  int result = qor::MovieDone;
  if (file) {
    for (auto* stream : {std::exchange(rawStream, nullptr), std::exchange(compressedStream, nullptr)})
      if (stream) AVIStreamRelease(stream);
    result = AVIFileRelease(std::exchange(file, nullptr));
    AVIFileExit();
  }
  return std::max(result, Codec::ReleaseMovie());
}

void* QORMMediaMovieCoreLib::CreateMovieFile(const QORString& path, int formatIndex) {
  if (!IsUsable()) return nullptr;
  bool own = IsOwnKind(GetMovieFromIndex(formatIndex));
  currentFormat = own ? formatIndex : 1;
  if (own) return Codec::CreateMovieFile(path, formatIndex);
  OpenFile(WithSuffix(path, AviSuffix), qor::AviCreate | qor::AviWrite, NotCreated);
  return GetCurrentMovie();
}

int QORMMediaMovieCoreLib::OpenMovie(const QORString& path) {
  if (errorCode) return QORMovieFailure;
  if (IsOwnKind(GetMovieFromIndex(currentFormat))) return Codec::OpenMovie(path);
  return OpenFile(path.Characters(), qor::AviRead, NotOpened);
}

const char* QORMMediaMovieCoreLib::GetMovieComment() {
  return !errorCode && IsOwnKind() ? Codec::GetMovieComment() : nullptr;
}

const char* QORMMediaMovieCoreLib::GetMovieTitle() {
  return !errorCode && IsOwnKind() ? Codec::GetMovieTitle() : nullptr;
}

const char* QORMMediaMovieCoreLib::GetMovieFormat() {
  if (errorCode) return nullptr;
  return IsOwnKind() ? Codec::GetMovieFormat() : FormatLabel;
}

// ---- the track

// Each stream is kept at once, so that a failure releases it with the movie.
int QORMMediaMovieCoreLib::AddImageTrack(FrameGrabParameters* parameters) {
  if (errorCode || IsOwnKind()) return Codec::AddImageTrack(parameters);
  if (!parameters) return QORMovieFailure;
  if (!movie) return Fail(NoStream, 0);
  qor::StreamInfo info = Describe(*parameters);
  qor::AviStream* created = nullptr;  // a second one is refused, and must not take the place of the first
  if (int result = AVIFileCreateStreamW(AsFile(movie), &created, &info)) return Fail(NoStream, result);
  rawStream = created;
  if (int result = AVIMakeCompressedStream(&compressedStream, rawStream, _pOpts ? _pOpts : &DefaultOptions))
    return Fail(NoCompressedStream, result);
  qor::BitmapHeader format{.width = info.frame.right, .height = info.frame.bottom};
  if (int result = AVIStreamSetFormat(compressedStream, 0, &format)) return Fail(FormatNotSet, result);
  imageTrack = compressedStream;
  return QORMovieSuccess;
}

void QORMMediaMovieCoreLib::SetCurrentImageTrack(void* track) {
  if (!errorCode) imageTrack = track;
}

void* QORMMediaMovieCoreLib::GetCurrentImageTrack(const void* given) {
  if (!given || IsOwnKind()) return imageTrack;
  qor::AviStream* stream = nullptr;
  if (int result = AVIFileGetStream(AsFile(given), &stream, 0, 0)) {
    SetError(NotTransferred, result);
    return nullptr;
  }
  AVIStreamRelease(stream);  // its file keeps it
  return stream;
}

// An open movie goes on as it began.
int QORMMediaMovieCoreLib::SetOptionsDialog(QORDialog* dialog) {
  if (!IsUsable() || IsOwnKind(GetMovieFromIndex(currentFormat))) return QORMovieFailure;
  SetError(0, 0);
  qor::CompressorVariables variables{.type = FourCC("vidc")};
  ICCompressorChoose(dialog, ChooseKeyFramesAndDataRate, &AnySize, nullptr, &variables, "Choose Compressor");
  if (!_pOpts) _pOpts = new qor::CompressOptions;
  *_pOpts = {.handler = variables.handler};
  return QORMovieSuccess;
}

int QORMMediaMovieCoreLib::GetImageWidth(const void* given) {
  if (errorCode) return 0;
  return IsOwnKind() ? Codec::GetImageWidth(given) : SizeOf(GetCurrentImageTrack(given)).first;
}

int QORMMediaMovieCoreLib::GetImageHeight(const void* given) {
  if (errorCode) return 0;
  return IsOwnKind() ? Codec::GetImageHeight(given) : SizeOf(GetCurrentImageTrack(given)).second;
}

// ---- frames

int QORMMediaMovieCoreLib::AddImageFrame(const unsigned char* pixels, int w, int h, int bytesPerPixel, int frameIndex,
                                         int count) {
  if (IsOwnKind()) return Codec::AddImageFrame(pixels, w, h, bytesPerPixel, frameIndex, count);
  reel::Frame frame = reel::MakeFrame(pixels, w, h, bytesPerPixel);
  if (errorCode || !imageTrack || !frame) return QORMovieFailure;
  auto [width, height] = SizeOf(imageTrack);
  frame = reel::Fit(std::move(frame), width, height);
  std::span bytes = rows.Of(*frame);
  if (bytes.empty()) return QORMovieFailure;
  int result = AVIStreamWrite(AsStream(imageTrack), frameIndex, 1, bytes.data(), bytes.size(), 0);
  return result ? Fail(NotTransferred, result) : QORMovieSuccess;
}

unsigned char* QORMMediaMovieCoreLib::GetImageFrame(const void* given, int index, int mode) {
  if (errorCode || IsOwnKind()) return Codec::GetImageFrame(given, index, mode);
  qor::AviStream* stream = AsStream(GetCurrentImageTrack(given));
  if (!stream || index < 0 || index >= AVIStreamStart(stream) + AVIStreamLength(stream)) return nullptr;
  qor::AviFrameReader* reader = AVIStreamGetFrameOpen(stream, &AnySize);
  unsigned char* pixels = nullptr;
  if (const qor::BitmapHeader* frame = AVIStreamGetFrame(reader, index))
    pixels = BGR2RGBA(reinterpret_cast<const unsigned char*>(frame + 1), frame->width, frame->height);
  AVIStreamGetFrameClose(reader);
  return pixels;
}
