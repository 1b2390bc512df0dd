#include "ReelCore/QORMMediaMovieCodec.h"

#include <algorithm>
#include <utility>

#include "ReelCore/QORMMediaAVIGenerator.h"
#include "ReelCore/frames.h"
#include "ReelCore/paths.h"
#include "ReelCore/stills.h"
#include "movies/offers.h"
#include "movies/records.h"
#include "system/environment.h"

QORListValQORUnicodeString *QORMMediaMovieCodec::_listOfFormats = nullptr,
                           *QORMMediaMovieCodec::_listOfSuffixes = nullptr;
qor::CompressOptions* QORMMediaMovieCodec::_pOpts = nullptr;

static int livingCodecs = 0;

static const QORUnicodeString& NameOf(const void* movie) { return *static_cast<const QORUnicodeString*>(movie); }

QORMMediaMovieCodec::QORMMediaMovieCodec() { ++livingCodecs; }

QORMMediaMovieCodec::~QORMMediaMovieCodec() {
  QORMMediaMovieCodec::ReleaseMovie();
  if (--livingCodecs) return;
  delete std::exchange(_listOfFormats, nullptr);
  delete std::exchange(_listOfSuffixes, nullptr);
}

// ---- formats

void QORMMediaMovieCodec::MakeLists() {
  for (auto* list : {&_listOfFormats, &_listOfSuffixes})
    if (!*list) *list = new QORListValQORUnicodeString;
}

void QORMMediaMovieCodec::AppendFormat(const char* label, const char* suffix) {
  _listOfFormats->Append(label);
  _listOfSuffixes->Append(suffix);
}

// Ours come last, and once: others may have filled the shared lists already.
void QORMMediaMovieCodec::CreateListOfAvailableMovieFormats() {
  const char *ownAvi = "AVI Motion JPEG", *stills = "Still Image Capture";  // the first is not compressed at all
  MakeLists();
  for (const char* label : {ownAvi, stills})
    if (int position = _listOfFormats->RemoveValue(label)) _listOfSuffixes->RemovePosition(position);
  formatsBefore = _listOfFormats->Size();
  if (ZALVODR4() && !QORGetEnvValue("MMEDIAAVI")) AppendFormat(ownAvi, AviSuffix);
  AppendFormat(stills, reel::StillSuffix);
  formatsCount = _listOfFormats->Size();
  ownCount = formatsCount - formatsBefore;
}

int QORMMediaMovieCodec::GetMovieFromIndex(int index) const {
  if (index == formatsCount) return Stills;
  return ownCount > 1 && index == formatsBefore + ownCount - 1 ? OwnAvi : index;
}

// ---- movies

QORUnicodeString QORMMediaMovieCodec::WithSuffix(const QORString& path, const char* suffix) {
  return (GetExtensionFromFile(path).GetLength() < 2 ? path + suffix : path).Characters();
}

QORUnicodeString QORMMediaMovieCodec::GetStillSeries() const { return openKind == Stills ? *name : ""; }

void QORMMediaMovieCodec::Begin(void* handle, int kind) {
  movie = handle;
  openKind = kind;
}

int QORMMediaMovieCodec::ReleaseMovie() {
  int result = writer && !writer->CloseMovie() ? writer->GetResult() : qor::MovieDone;
  name.reset();
  writer.reset();
  stillTrack.reset();
  openKind.reset();
  movie = nullptr;
  imageTrack = nullptr;
  return result;
}

int QORMMediaMovieCodec::Fail(Error code, int result) {
  ReleaseMovie();
  SetError(code, result);
  return QORMovieFailure;
}

void* QORMMediaMovieCodec::CreateMovieFile(const QORString& path, int formatIndex) {
  int kind = GetMovieFromIndex(formatIndex);
  if (!IsOwnKind(kind)) return nullptr;
  ReleaseMovie();
  SetError(0, 0);
  name = std::make_unique<QORUnicodeString>(WithSuffix(path, kind == Stills ? reel::StillSuffix : AviSuffix));
  if (kind == OwnAvi) {
    writer = std::make_unique<QORMMediaAVIGenerator>();
    if (!writer->CreateMovie(*name, 0)) {
      Fail(NotCreated, writer->GetResult());
      return nullptr;
    }
  }
  Begin(name.get(), kind);
  return GetCurrentMovie();
}

// A series need not begin with frame 0.
int QORMMediaMovieCodec::OpenMovie(const QORString& path) {
  if (GetMovieFromIndex(currentFormat) != Stills) return QORMovieFailure;
  if (!reel::HasStills(path.Characters())) return Fail(NotOpened, qor::MovieNotOpened);
  ReleaseMovie();
  name = std::make_unique<QORUnicodeString>(path.Characters());
  Begin(name.get(), Stills);
  delete[] GetImageFrame(movie, 0, 1);
  return QORMovieSuccess;
}

int QORMMediaMovieCodec::CloseMovie(const void* given) {
  if (given && given != movie) return QORMovieFailure;  // closed already, or not ours
  int result = ReleaseMovie();
  if (errorCode) return QORMovieFailure;
  return result ? Fail(NotTransferred, result) : QORMovieSuccess;
}

// ---- the track

int QORMMediaMovieCodec::AddImageTrack(FrameGrabParameters* parameters) {
  if (errorCode) return QORMovieFailure;
  if (writer && parameters) writer->SetRate(parameters->GetRate());
  return QORMovieSuccess;
}

void QORMMediaMovieCodec::SetImageRate(double rate) {
  if (stillTrack) stillTrack->SetRate(float(rate));
  if (writer) writer->SetRate(rate);
}

double QORMMediaMovieCodec::GetImageRate(const void*) { return stillTrack ? stillTrack->GetRate() : -1.0; }

static std::pair<int, int> SizeOf(const FrameGrabParameters* track) {
  std::pair size(0, 0);
  if (track) track->GetSize(size.first, size.second);
  return size;
}

int QORMMediaMovieCodec::GetImageWidth(const void*) { return SizeOf(stillTrack.get()).first; }

int QORMMediaMovieCodec::GetImageHeight(const void*) { return SizeOf(stillTrack.get()).second; }

QORMovieImageOrientation QORMMediaMovieCodec::GetImageOrientation(const void*) {
  return stillTrack ? stillTrack->GetImageOrientation() : QORMovieImageOrientation{0};
}

// ---- frames

int QORMMediaMovieCodec::AddImageFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel,
                                       int frameIndex, int) {
  reel::Frame frame = reel::MakeFrame(pixels, width, height, bytesPerPixel);
  if (errorCode || !frame) return QORMovieFailure;
  if (writer) {
    if (writer->GetNBFrames()) frame = reel::Fit(std::move(frame), writer->GetWidth(), writer->GetHeight());
    writer->AddFrame(frame->GetPixels(), frame->GetWidth(), frame->GetHeight(), frame->GetBytesPerPixel());
    return writer->GetResult() ? Fail(NotTransferred, writer->GetResult()) : QORMovieSuccess;
  }
  if (!movie || GetKind() != Stills) return QORMovieFailure;
  std::string file = reel::StillToWrite(NameOf(movie).ToUtf8(), frameIndex);
  if (!WriteJPEGPixelImage(frame.get(), file.c_str(), -2, 0)) return Fail(NotTransferred, qor::MovieNotWritten);
  return QORMovieSuccess;
}

unsigned char* QORMMediaMovieCodec::GetImageFrame(const void* given, int index, int) {
  if (!given) given = movie;
  if (errorCode || !given || GetKind() != Stills) return nullptr;
  reel::Frame frame(QORPixelImage::CreateFromFile(reel::StillToRead(NameOf(given).ToUtf8(), index).c_str(), 1));
  if (!frame) return nullptr;
  frame->ChangeFormat(QORPixelImage::RGBA);
  if (!stillTrack) {
    stillTrack = std::make_unique<FrameGrabParameters>();
    stillTrack->SetSize(frame->GetWidth(), frame->GetHeight());
    stillTrack->SetMovieIdent(NameOf(given));
    stillTrack->SetImagePacking(QORMovieImagePacking{4});
    stillTrack->SetImageCompScheme(QORMovieImageCompScheme{6});
  }
  auto [width, height] = SizeOf(stillTrack.get());
  frame = reel::Fit(std::move(frame), width, height);
  std::size_t size = std::size_t(width) * height * QORPixelImage::RGBA;
  auto* pixels = new (std::nothrow) unsigned char[size];
  if (pixels) std::copy_n(frame->GetPixels(), size, pixels);
  return pixels;
}
