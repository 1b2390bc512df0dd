#include "ReelCore/QORMMediaMovieServices.h"

#include "scene/images/QORPixelImage.h"

QORMMediaMovieServices::QORMMediaMovieServices()
    : core(new (std::nothrow) QORMMediaMovieCoreLib), errorState(core ? 0 : NoCoreLib) {}

// ---- errors

// The text is taken at once: the core library forgets its error with the next movie.
int QORMMediaMovieServices::Report(bool done) {
  if (done) return QORMovieSuccess;
  if (core) {
    errorState = core->GetLastErrorNumber();
    const char* text = core->GetLastErrorMsg();
    errorText = text ? text : "Video Library failure";
  }
  return QORMovieFailure;
}

QORUnicodeString QORMMediaMovieServices::GetLastErrorMsg() const {
  if (errorState == NoCoreLib) return "Video Library : Initialization Failed ";
  return errorState ? errorText : " ";
}

// ---- formats

QORListValQORUnicodeString* QORMMediaMovieServices::GetAvailableFormats() const {
  return core ? core->_listOfFormats : nullptr;
}

QORListValQORUnicodeString* QORMMediaMovieServices::GetAvailableSuffixes() const {
  return core ? core->_listOfSuffixes : nullptr;
}

void QORMMediaMovieServices::GetAvailableVideoFormats(QORListValQORUnicodeString*& formats,
                                                      QORListValQORUnicodeString*& suffixes) const {
  formats = GetAvailableFormats();
  suffixes = GetAvailableSuffixes();
}

void QORMMediaMovieServices::SetMovieFormat(int index) {
  if (core) core->SetMovieFormat(index);
}

HRESULT QORMMediaMovieServices::SetOptionsDialog(QORDialog* dialog) {
  return core && core->SetOptionsDialog(dialog) != QORMovieFailure ? S_OK : E_FAIL;
}

// ---- movies

// Frames count from 0 again, except in the series of stills that is being written: a recorder that resumes creates it
// anew, and must not overwrite what it has.
int QORMMediaMovieServices::CreateMovieFile(const QORString& path, int formatIndex) {
  if (!core) return QORMovieFailure;
  QORUnicodeString series = core->GetStillSeries();
  bool created = core->CreateMovieFile(path, formatIndex);
  if (series.IsEmpty() || series != core->GetStillSeries()) frameCounter = 0;
  return Report(created);
}

int QORMMediaMovieServices::OpenMovieFile(const QORString& path) {
  bool opened = core && core->OpenMovie(path) == QORMovieSuccess;
  if (opened) frameCounter = 0;
  return Report(opened);
}

int QORMMediaMovieServices::CloseMovieFile(const void* movie) {
  return Report(core && core->CloseMovie(movie) == QORMovieSuccess);
}

void* QORMMediaMovieServices::GetCurrentMovie() { return core ? core->GetCurrentMovie() : nullptr; }

double QORMMediaMovieServices::GetMovieRate(const void* movie) { return core ? core->GetImageRate(movie) : -1.0; }

int QORMMediaMovieServices::GetMovieWidth(const void* movie) { return core ? core->GetImageWidth(movie) : 0; }

int QORMMediaMovieServices::GetMovieHeight(const void* movie) { return core ? core->GetImageHeight(movie) : 0; }

// ---- frames

int QORMMediaMovieServices::AddImageTrack(FrameGrabParameters* parameters) {
  FrameGrabParameters defaults;
  return Report(core && core->AddImageTrack(parameters ? parameters : &defaults) == QORMovieSuccess);
}

QORM_PARAMS* QORMMediaMovieServices::SetImageTrackParams(int width, int height, double rate,
                                                         QORMovieImagePacking packing, QORMovieImageCompScheme scheme,
                                                         QORMovieImageOrientation orientation) {
  return new QORM_PARAMS{width, height, rate, packing, scheme, orientation, 0};
}

int QORMMediaMovieServices::AddImageFrame(const QORPixelImage* image) {
  if (!core || !image) return QORMovieFailure;
  return Report(core->AddImageFrame(image->GetPixels(), image->GetWidth(), image->GetHeight(),
                                    image->GetBytesPerPixel(), frameCounter++, 1) == QORMovieSuccess);
}

int QORMMediaMovieServices::GetImageFrame(QORPixelImage*& image, const void* movie, int index, int mode) {
  std::unique_ptr<unsigned char[]> pixels(core ? core->GetImageFrame(movie, index, mode) : nullptr);
  image = nullptr;
  if (pixels)
    image = QORPixelImage(GetMovieWidth(movie), GetMovieHeight(movie), QORPixelImage::RGBA, pixels.get()).Duplicate();
  return Report(image);
}
