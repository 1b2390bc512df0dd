#include "FrameGrab/dialogs/FrameGrabDialog2.h"

#include "FrameGrab/dialogs/FrameGrabConfigureDialog2.h"
#include "ReelCore/paths.h"
#include "panels/QORDlgSeparator.h"
#include "system/catalogs.h"
#include "system/files.h"

using Settings = FrameGrabConfigureDialog2;

int FrameGrabDialog2::_nInstance = 0;

static QORUnicodeString Blanks(int count) { return std::string(std::max(count, 0), ' '); }

FrameGrabDialog2::FrameGrabDialog2(QORDialog* parent, const QORString& name, QORViewer* viewer, unsigned long)
    : QORDlgDialog(parent, name),
      MovieRecorder(*this, viewer, Settings::GetSettings(), {"FrameGrabDialog2", "Video Recorder", " "}),
      grabber(std::make_unique<QORMMediaXGrab>(QORApplication::MainApplication(), viewer)) {
  ++_nInstance;
  CreateControls();
  AttachViewer(viewer);
  Begin();

  // What the settings would propose. They are opened anew for each movie.
  auto* proposed = new Settings(GetParent(), "VideoConfigureDialog", manager.get(), grabber.get());
  constexpr int width = 60;
  SetAllMessage(settings._videoFileName + Blanks(width - settings._videoFileName.GetLengthInChar()),
                proposed->GetCurrentMovieFormat(), Blanks(41));
  proposed->Release();
}

FrameGrabDialog2::~FrameGrabDialog2() {
  HideGrabArea();
  --_nInstance;
}

const char* FrameGrabDialog2::GetResourceFilename(int level) {
  return level == 0 ? "FrameGrabDialog2" : QORDlgDialog::GetResourceFilename(level - 1);
}

void FrameGrabDialog2::GetDefaultMovieName(QORUnicodeString& name) {
  name = FindText("FrameGrabDialog2", "DefaultMovieName", "Movie");
}

// ---- controls

void FrameGrabDialog2::CreateControls() {
  auto* icons = new QORDlgFrame(this, "IconBoxFrame");
  CreateButtons(icons);
  auto label = [](QORDialog* parent, const char* frame, const char* name, int width) {
    auto* info = new QORDlgLabel(new QORDlgFrame(parent, frame), name);
    info->SetTitle(Blanks(width));
    return info;
  };
  leftInfo = label(icons, "LeftFrame", "LeftInfo", 50);
  new QORDlgSeparator(icons, "LeftSep");
  auto* status = new QORDlgFrame(this, "StatusFrame");
  centerInfo = label(status, "centerFrame", "CenterInfo", 30);
  new QORDlgSeparator(status, "CenterSep");
  rightInfo = label(status, "RightFrame", "RightInfo", 40);
  for (QORDialog* row : {icons, status}) {
    int column = 0;
    for (QORDialog* widget : row->GetWidgets()) widget->SetCell({0, column++});
  }
}

void FrameGrabDialog2::ShowText(QORDlgLabel* label, const QORUnicodeString& text) {
  if (!text.IsEmpty()) label->SetTitle(text);
}

void FrameGrabDialog2::SetAllMessage(const QORUnicodeString& left, const QORUnicodeString& center,
                                     const QORUnicodeString& right) {
  SetLeftMessage(left);
  SetCenterMessage(center);
  SetRightMessage(right);
}

// ---- settings

VideoSettingsDialog* FrameGrabDialog2::MakeSettings(const QORString& name) {
  return new Settings(GetParent(), name, manager.get(), grabber.get());
}

int FrameGrabDialog2::GetConfigParameters() {
  captureOnUpdate = Settings::IsEventUpdateViewer();
  timerPeriod = Settings::GetTimerRecording();
  int accepted = MovieRecorder::GetConfigParameters();
  if (accepted) SetAllMessage(movieName, static_cast<Settings*>(settingsDialog.Get())->GetCurrentMovieFormat(), "  ");
  return accepted;
}

// ---- what brings the frames

void FrameGrabDialog2::AttachViewer(QORViewer* given) {
  if (!captureOnUpdate) return;
  Subscribe(given);
  grabber->SetCurrentViewer(given);
}

void FrameGrabDialog2::DetachViewer() {
  if (captureOnUpdate) Unsubscribe();
}

void FrameGrabDialog2::AttachTimer() {
  Unsubscribe();
  lastTick = 0;
  timer.Start(timerPeriod, [this] { CaptureOnTimer(); });
}

void FrameGrabDialog2::Detach() {
  DetachViewer();
  timer.Stop();
}

// The first tick only begins to measure.
int FrameGrabDialog2::GetDuration() {
  constexpr int latest = 50;
  unsigned now = unsigned(GetTimeInMilliSeconds());
  bool inTime = lastTick && int(now - lastTick) - timerPeriod <= latest;
  lastTick = now;
  return inTime;
}

void FrameGrabDialog2::CaptureOnTimer() {
  if (GetDuration()) CaptureFrame();
}

// ---- the movie

std::pair<int, int> FrameGrabDialog2::GetFrameSize() {
  int width, height;
  if (grabber->GetXGrabAreaSize(width, height)) return {width, height};
  return MovieRecorder::GetFrameSize();
}

void FrameGrabDialog2::Started() {
  captureOnUpdate ? AttachViewer(viewer) : AttachTimer();
  ShowGrabArea();
}

void FrameGrabDialog2::CaptureFrame() {
  if (!recording || !viewer) return;
  std::unique_ptr<QORPixelImage> image(grabber->GetImageGrabFromLastSelection());
  if (!image) return ErrorOnVideoCapture();
  ShowGrabArea();
  if (!AddFrame(*image)) return;
  QORUnicodeString number = std::to_string(frameCounter++);
  SetMessage(SendMessageW("Recording") + "..." + number);
  SetLeftMessage(movieName);
  SetRightMessage(QORMsgCatalog::BuildMessage(texts.catalog, "RecordingMsg", &number, 1));
}

void FrameGrabDialog2::Ended() {
  Detach();
  HideGrabArea();
  if (errorStop) return;
  QORUnicodeString file = movieFile;
  if (QORString suffix = GetExtensionFromFile(file); suffix == ".jpg")  // a series, of which this is the last
    file = GetFileWithoutExtension(file, '.') + "_" + std::to_string(frameCounter - 2) + suffix.Characters();
  const QORUnicodeString told[] = {std::to_string(frameCounter - 1), std::to_string(std::max(qor::FileSize(file), 0L)),
                                   " "};
  SetRightMessage(QORMsgCatalog::BuildMessage(texts.catalog, "EndRecordMsg", told, 3));
}

// A movie that failed is deleted, and its number is free again.
void FrameGrabDialog2::ErrorOnVideoCapture() {
  Settings::DecreaseCountFilename();
  MovieRecorder::ErrorOnVideoCapture();
  if (QORFileAccess(movieFile, QORFileExists) == 0) QORDeleteFile(movieFile);
}

// ---- the mark around what is grabbed

void FrameGrabDialog2::ShowGrabArea() {
  GrabMode mode = grabber->GetGrabMode();
  if (mode == GrabWindow || mode == GrabArea) grabAreaShown = grabber->SetXGrabAreaVisible();
}

void FrameGrabDialog2::HideGrabArea() {
  if (std::exchange(grabAreaShown, 0)) grabber->SetXGrabAreaHiden();
}
