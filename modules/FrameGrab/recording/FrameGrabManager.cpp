#include "FrameGrab/recording/FrameGrabManager.h"

QOR_REGISTER(FrameGrabManager, Implementation, "Multimedia")

FrameGrabManager* FrameGrabManager::_instance = nullptr;
QORUnicodeString FrameGrabManager::_message;

FrameGrabManager::FrameGrabManager(QORViewer* viewer) : viewer(viewer) {
  if (_instance) return;
  _instance = this;
  ownRecorder = std::make_unique<FrameGrabRecorder>();
}

FrameGrabManager::~FrameGrabManager() {
  StopRecording();
  if (_instance == this) _instance = nullptr;
}

int FrameGrabManager::CreateScene(QORViewer* given) {
  viewer = given;
  return ++sceneCount;
}

// ---- recording

QORIMMediaVideoCompressor_var FrameGrabManager::GetCompressorPtr() const { return QORBaseUnknown_var(viewer.Get()); }

HRESULT FrameGrabManager::StartRecording(const QORUnicodeString& movie, int format, int rate, int width, int height) {
  if (recording) return E_FAIL;  // its movie goes on
  QORIMMediaVideoCompressor_var compressor = GetCompressorPtr();
  if (!compressor || GetNbFormats() == 0) return E_FAIL;
  held = viewer;
  SetMovieFormat(format);
  HRESULT started = compressor->Start(movie.ToUtf8().c_str(), format, rate, width, height);
  recording = started == S_OK;
  return started;
}

HRESULT FrameGrabManager::AddImageFrame(QORPixelImage* image) {
  QORIMMediaVideoCompressor_var compressor = QORBaseUnknown_var(held ? held->Get() : nullptr);
  return compressor ? compressor->AddFrame(image) : E_FAIL;
}

// After a failure the compressor is still held, so that it can tell why.
HRESULT FrameGrabManager::StopRecording() {
  if (!held) return E_FAIL;
  QORIMMediaVideoCompressor_var compressor = QORBaseUnknown_var(held->Get());
  HRESULT ended = S_OK;
  if (std::exchange(recording, 0))  // a viewer that goes finishes its movie
    ended = compressor ? compressor->Stop() : FrameGrabRecorder::GetLastEnding();
  if (ended == S_OK) held.reset();
  return ended;
}

HRESULT FrameGrabManager::SetOptionsDialog(QORDialog* parent) {
  QORIMMediaVideoCompressor_var compressor = GetCompressorPtr();
  if (!compressor) return E_FAIL;
  if (!recording) held = viewer;
  FrameGrabRecorder::SetMovieFormat(currentFormat);  // another manager may have set its own
  return compressor->SetOptionsDialog(parent);
}

QORUnicodeString FrameGrabManager::OnError(const QORUnicodeString& prefix) {
  QORIMMediaVideoCompressor_var compressor = QORBaseUnknown_var(held ? held->Get() : nullptr);
  return compressor ? prefix + compressor->GetLastErrorMsg() : prefix;
}

// ---- formats

QORListValQORUnicodeString* FrameGrabManager::GetListOfAvailableFormats(
    const QORIMMediaVideoCompressor_var& compressor) {
  QORListValQORUnicodeString* formats = nullptr;
  if (compressor) compressor->GetFormats(formats);
  return formats;
}

HRESULT FrameGrabManager::GetListOfFormatsAndSuffixes(QORListValQORUnicodeString*& formats,
                                                      QORListValQORUnicodeString*& suffixes) {
  QORIMMediaVideoCompressor_var compressor = GetCompressorPtr();
  return compressor ? compressor->GetFormatsExtended(formats, suffixes) : E_FAIL;
}

int FrameGrabManager::GetNbFormats() {
  if (!labels)
    if (auto* formats = GetListOfAvailableFormats(GetCompressorPtr()))
      labels = std::make_unique<QORListValQORUnicodeString>(*formats);
  return labels ? labels->Size() : 0;
}

HRESULT FrameGrabManager::GetVideoFormats(QORListValQORUnicodeString& toLabels,
                                          QORListValQORUnicodeString& toSuffixes) {
  int count = GetNbFormats();
  QORListValQORUnicodeString *formats = nullptr, *suffixes = nullptr;
  GetListOfFormatsAndSuffixes(formats, suffixes);
  if (count == 0 || !suffixes) return E_FAIL;
  for (int i = 1; i <= count; ++i) {
    toLabels.Append((*labels)[i]);
    toSuffixes.Append((*suffixes)[i]);
  }
  return S_OK;
}

HRESULT FrameGrabManager::SetMovieFormat(int index) {
  currentFormat = index;
  if (ownRecorder) FrameGrabRecorder::SetMovieFormat(index);
  return S_OK;
}

HRESULT FrameGrabManager::GetVideoParameters(FrameGrabParameters& parameters) {
  return ownRecorder ? ownRecorder->GetVideoParameters(parameters) : E_FAIL;
}

HRESULT FrameGrabManager::SetVideoParameters(FrameGrabParameters& parameters) {
  return ownRecorder ? ownRecorder->SetVideoParameters(&parameters) : E_FAIL;
}

// ---- messages

void FrameGrabManager::SetMessage(const QORUnicodeString& message) {
  _message = message;
  if (_instance) _instance->DispatchCallbacks(SendMessageW());
}

QORUnicodeString FrameGrabManager::GetMessageW() { return _message; }
