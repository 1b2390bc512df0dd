#include "ReelCore/QORMMediaMovieServices.h"

#include "scene/images/QORPixelImage.h"

using Services = QORMMediaMovieServices;

Services::QORMMediaMovieServices() : core(new (std::nothrow) QORMMediaMovieCoreLib), errorState(core ? 0 : NoCoreLib) {}

// ---- errors

// The text is taken at once: the core library forgets its error with the next movie.
int Services::Report(bool done) {
  if (done) return QORMovieSuccess;
  if (core) {
    errorState = core->GetLastErrorNumber();
    const char* text = core->GetLastErrorMsg();
    errorText = text ? text : "Video Library failure";
  }
  return QORMovieFailure;
}

QORUnicodeString Services::GetLastErrorMsg() const {
  if (errorState == NoCoreLib) return "Video Library : Initialization Failed ";
  return errorState ? errorText : " ";
}

// ---- formats

QORListValQORUnicodeString* Services::GetAvailableFormats() const { return core ? core->_listOfFormats : nullptr; }

QORListValQORUnicodeString* Services::GetAvailableSuffixes() const { return core ? core->_listOfSuffixes : nullptr; }

void Services::GetAvailableVideoFormats(QORListValQORUnicodeString*& formats,
                                        QORListValQORUnicodeString*& suffixes) const {
  formats = GetAvailableFormats();
  suffixes = GetAvailableSuffixes();
}

void Services::SetMovieFormat(int index) {
  if (core) core->SetMovieFormat(index);
}

HRESULT Services::SetOptionsDialog(QORDialog* dialog) {
  return core && core->SetOptionsDialog(dialog) != QORMovieFailure ? S_OK : E_FAIL;
}

// ---- movies

// Frames count from 0 again, except in the series of stills that is being written: a recorder that resumes creates it
// anew, and must not overwrite what it has.
int Services::CreateMovieFile(const QORString& path, int formatIndex) {
  if (!core) return QORMovieFailure;
  QORUnicodeString series = core->GetStillSeries();
  bool created = core->CreateMovieFile(path, formatIndex);
  if (series.IsEmpty() || series != core->GetStillSeries()) frameCounter = 0;
  return Report(created);
}

int Services::OpenMovieFile(const QORString& path) {
  bool opened = core && core->OpenMovie(path) == QORMovieSuccess;
  if (opened) frameCounter = 0;
  return Report(opened);
}

int Services::CloseMovieFile(const void* movie) { return Report(core && core->CloseMovie(movie) == QORMovieSuccess); }

void* Services::GetCurrentMovie() { return core ? core->GetCurrentMovie() : nullptr; }

double Services::GetMovieRate(const void* movie) { return core ? core->GetImageRate(movie) : -1.0; }

int Services::GetMovieWidth(const void* movie) { return core ? core->GetImageWidth(movie) : 0; }

int Services::GetMovieHeight(const void* movie) { return core ? core->GetImageHeight(movie) : 0; }

// ---- frames

int Services::AddImageTrack(FrameGrabParameters* parameters) {
  FrameGrabParameters defaults;
  return Report(core && core->AddImageTrack(parameters ? parameters : &defaults) == QORMovieSuccess);
}

QORM_PARAMS* Services::SetImageTrackParams(int width, int height, double rate, QORMovieImagePacking packing,
                                           QORMovieImageCompScheme scheme, QORMovieImageOrientation orientation) {
  return new QORM_PARAMS{width, height, rate, packing, scheme, orientation, 0};
}

int Services::AddImageFrame(const QORPixelImage* image) {
  if (!core || !image) return QORMovieFailure;
  return Report(core->AddImageFrame(image->GetPixels(), image->GetWidth(), image->GetHeight(),
                                    image->GetBytesPerPixel(), frameCounter++, 1) == QORMovieSuccess);
}

int Services::GetImageFrame(QORPixelImage*& image, const void* movie, int index, int mode) {
  std::unique_ptr<unsigned char[]> pixels(core ? core->GetImageFrame(movie, index, mode) : nullptr);
  image = nullptr;
  if (pixels)
    image = QORPixelImage(GetMovieWidth(movie), GetMovieHeight(movie), QORPixelImage::RGBA, pixels.get()).Duplicate();
  return Report(image);
}
