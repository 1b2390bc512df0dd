#include "FrameGrab/recording/FrameGrabRecorder.h"

#include <memory>

#include "ReelCore/QORMMediaMovieServices.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(FrameGrabRecorder, DataExtension, "Multimedia", "QORViewer")
QOR_ANSWERS(FrameGrabRecorder, QORIMMediaVideoCompressor)

namespace {
// What all recorders share.
struct Studio {
  std::unique_ptr<QORMMediaMovieServices> services;  // made when needed; they live on while a movie is open
  std::unique_ptr<FrameGrabParameters> parameters;
  QORUnicodeString lastError = " ";
  const FrameGrabRecorder* recording = nullptr;  // whose movie is open
  HRESULT ending = S_OK;

  QORMMediaMovieServices& GetServices() {
    if (!services) services = std::make_unique<QORMMediaMovieServices>();
    return *services;
  }

  FrameGrabParameters& GetParameters() {
    if (!parameters) parameters = std::make_unique<FrameGrabParameters>();
    return *parameters;
  }
};

Studio& GetStudio() {
  static Studio studio;
  return studio;
}

int Within(int value, int least, int most, int otherwise) { return value < least || value > most ? otherwise : value; }
}  // namespace

FrameGrabRecorder::FrameGrabRecorder() { GetStudio().GetServices(); }

FrameGrabRecorder::~FrameGrabRecorder() {
  if (GetStudio().recording == this) Stop();
  if (!GetStudio().recording) GetStudio().services.reset();
}

HRESULT FrameGrabRecorder::GetFormats(QORListValQORUnicodeString*& labels) {
  labels = GetStudio().GetServices().GetAvailableFormats();
  return S_OK;
}

HRESULT FrameGrabRecorder::GetFormatsExtended(QORListValQORUnicodeString*& labels,
                                              QORListValQORUnicodeString*& suffixes) {
  GetStudio().GetServices().GetAvailableVideoFormats(labels, suffixes);
  return S_OK;
}

// Keeps why the services failed.
HRESULT FrameGrabRecorder::Fail() {
  GetStudio().lastError = GetStudio().GetServices().GetLastErrorMsg();
  return E_FAIL;
}

HRESULT FrameGrabRecorder::Start(const QORString& path, int format, int givenRate, int givenWidth, int givenHeight) {
  Studio& studio = GetStudio();
  if (studio.recording) {
    studio.lastError = "Another movie is being recorded";
    return E_FAIL;
  }
  int usualRate = givenRate, usualWidth = 0, usualHeight = 0;
  if (studio.parameters) {
    studio.parameters->GetSize(usualWidth, usualHeight);
    usualRate = int(studio.parameters->GetRate());
  } else if (auto* viewer = dynamic_cast<QORViewer*>(GetImpl())) {
    float w, h;
    viewer->GetGraphicSize(&w, &h);
    usualWidth = int(w);
    usualHeight = int(h);
  }
  rate = Within(givenRate > 0 ? givenRate : usualRate, 2, 100, 15);
  width = Within(givenWidth > 0 ? givenWidth : usualWidth, 1, 10000, 100);
  height = Within(givenHeight > 0 ? givenHeight : usualHeight, 1, 10000, 100);

  FrameGrabParameters& parameters = studio.GetParameters();
  parameters.SetSize(width, height);
  parameters.SetRate(float(rate));
  QORMMediaMovieServices& services = studio.GetServices();
  if (services.CreateMovieFile(path, format) == QORMovieFailure) return Fail();
  if (services.AddImageTrack(&parameters) == QORMovieFailure) return Fail();
  studio.recording = this;
  return S_OK;
}

HRESULT FrameGrabRecorder::AddFrame(QORPixelImage* image) {
  if (GetStudio().recording != this || !image) return E_FAIL;
  std::unique_ptr<QORPixelImage> converted;
  if (image->GetFormat() != QORPixelImage::RGBA) {
    converted.reset(image->Duplicate());
    converted->ChangeFormat(QORPixelImage::RGBA);
  }
  const QORPixelImage* frame = converted ? converted.get() : image;
  return GetStudio().services->AddImageFrame(frame) == QORMovieFailure ? Fail() : S_OK;
}

// A movie of another recorder goes on.
HRESULT FrameGrabRecorder::Stop() {
  Studio& studio = GetStudio();
  if (studio.recording && studio.recording != this) return S_OK;
  if (studio.recording) studio.ending = studio.services->CloseMovieFile(nullptr) == QORMovieFailure ? Fail() : S_OK;
  HRESULT ended = studio.recording ? studio.ending : S_OK;
  studio.recording = nullptr;
  studio.services.reset();
  studio.parameters.reset();
  return ended;
}

HRESULT FrameGrabRecorder::GetLastEnding() { return GetStudio().ending; }

// ---- parameters

HRESULT FrameGrabRecorder::SetDefaultVideoParameters(QORM_PARAMS* given) {
  FrameGrabParameters defaults;
  if (given && given->valid == 1) {
    int w, h;
    defaults.GetSize(w, h);
    defaults.SetSize(given->width ? given->width : w, given->height ? given->height : h);
    if (given->rate != 0) defaults.SetRate(float(given->rate));
    if (given->packing) defaults.SetImagePacking(given->packing);
    if (given->compScheme) defaults.SetImageCompScheme(given->compScheme);
    if (given->orientation) defaults.SetImageOrientation(given->orientation);
  }
  GetStudio().GetParameters() = defaults;
  return S_OK;
}

HRESULT FrameGrabRecorder::GetVideoParameters(FrameGrabParameters& parameters) {
  parameters = GetStudio().parameters ? *GetStudio().parameters : FrameGrabParameters();
  return S_OK;
}

HRESULT FrameGrabRecorder::SetVideoParameters(const FrameGrabParameters* parameters) {
  if (parameters) GetStudio().GetParameters() = *parameters;
  return S_OK;
}

QORUnicodeString FrameGrabRecorder::GetLastErrorMsg() const { return GetStudio().lastError; }

HRESULT FrameGrabRecorder::SetOptionsDialog(QORDialog* parent) {
  return GetStudio().services ? GetStudio().services->SetOptionsDialog(parent) : S_OK;
}

void FrameGrabRecorder::SetMovieFormat(int index) { GetStudio().GetServices().SetMovieFormat(index); }
