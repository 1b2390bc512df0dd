#include "FrameGrab/dialogs/MovieRecorder.h"

#include "panels/QORDlgDialog.h"

MovieRecorder::MovieRecorder(QORDlgDialog& window, QORViewer* viewer, MovieSettings& settings, const Texts& texts)
    : MovieMaker(window, viewer, settings), texts(texts), title(FindText(texts.catalog, "Title", texts.title)) {}

void MovieRecorder::CreateButtons(QORDialog* parent) {
  record = new QORDlgPushButton(parent, "Record");
  pause = new QORDlgPushButton(parent, "Pause");
  stop = new QORDlgPushButton(parent, "Stop");
}

void MovieRecorder::Begin() {
  auto hear = [this](QORDlgPushButton* button, void (MovieRecorder::*act)()) {
    window.Hear(button, button->GetActivateNotification(),
                [this, act](QORCommand*, QORNotification*, void*) { (this->*act)(); });
  };
  hear(record, &MovieRecorder::cb_Options);
  hear(pause, &MovieRecorder::cb_Pause);
  hear(stop, &MovieRecorder::cb_Stop);
  window.Hear(&window, window.GetWindowCloseNotification(),
              [this](QORCommand*, QORNotification* told, void*) { cb_Dismiss(told); });
  StopMode();
  if (!IsVideoManager()) DisableVideoMode();
}

void MovieRecorder::Subscribe(QORViewer* given) {
  Unsubscribe();
  SetViewer(given);
  if (viewer)
    subscription = qor::Subscribe(
        &window, viewer.Get(), QORViewer::VIEWER_UPDATE,
        [this](const char*, void*, QORNotification*, void*, long) { Capture(); }, nullptr);
}

void MovieRecorder::Unsubscribe() {
  if (subscription && viewer) RemoveCallback(&window, viewer.Get(), subscription);
  subscription = 0;
}

// ---- states

// The buttons that can be pressed. The toolbar also has indicators, of which one tells the state.
void MovieRecorder::ShowState(int canRecord, int canPause, int canStop, const char* indicator) {
  auto allow = [](QORDialog* button, bool on) {
    button->SetSensitivity(on ? QORDialog::Sensitive : QORDialog::Insensitive);
  };
  allow(record, canRecord);
  allow(pause, canPause);
  allow(stop, canStop);
  for (const char* name : {"RecordingOn", "RecordingOff", "RecordingPause"})
    if (QORDialog* one = indicator ? window.Find(name) : nullptr) {
      bool on = std::string_view(name) == indicator;
      allow(one, on);
      one->SetVisibility(on ? QORDialog::Shown : QORDialog::Hidden);
    }
}

void MovieRecorder::PauseMode() {
  ShowState(1, 0, 1, "RecordingPause");
  SetMessage(title + ": " + SendMessageW("Pause"));
  SetRightMessage(SendMessageW("Pause"));
}

void MovieRecorder::StopMode() {
  ShowState(1, 0, 0, "RecordingOff");
  SetMessage(texts.idle);
  if (!viewer) DisableVideoMode();
}

// ---- buttons

void MovieRecorder::cb_Options() { paused ? cb_Record() : OpenSettings(); }

int MovieRecorder::GetConfigParameters() {
  int accepted = MovieMaker::GetConfigParameters();
  StopMode();
  return accepted;
}

std::pair<int, int> MovieRecorder::GetFrameSize() {
  float width, height;
  viewer->GetGraphicSize(&width, &height);
  return {int(width), int(height)};
}

void MovieRecorder::cb_Record() {
  if (!paused) {
    if (!viewer) return;
    auto [width, height] = GetFrameSize();
    if (!StartMovie(width, height)) return;
    Started();
  }
  paused = 0;
  recording = 1;
  RecordMode();
}

void MovieRecorder::cb_Pause() {
  recording = 0;
  paused = 1;
  PauseMode();
}

void MovieRecorder::cb_Stop() {
  recording = 0;
  paused = 0;
  bool finished = EndMovie();
  StopMode();
  Ended();
  frameCounter = 1;
  if (!finished && !errorStop) ShowNotRecorded();
}

// The father hears of it too.
void MovieRecorder::cb_Dismiss(QORNotification* told) {
  Detach();
  if (!EndMovie()) ShowNotRecorded();
  window.RemoveAnalyseNotificationCB(&window, window.GetWindowCloseNotification());
  window.SendNotification(&window, told);
  window.RequestDelayedDestruction();
}
