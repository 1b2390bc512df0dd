#pragma once
// What both forms of the recorder do: Record opens the settings and then begins, or goes on after a pause.
#include "FrameGrab/dialogs/MovieMaker.h"
#include "panels/QORDlgPushButton.h"

class MovieRecorder : public MovieMaker {
 protected:
  struct Texts {
    const char* catalog;  // of the status
    const char* title;    // unless the catalog has another
    const char* idle;     // the message while nothing happens
  };

  MovieRecorder(QORDlgDialog& window, QORViewer* viewer, MovieSettings& settings, const Texts& texts);

  void CreateButtons(QORDialog* parent);
  void Begin();  // once all controls are there
  void Subscribe(QORViewer* given);
  void Unsubscribe();

  void RecordMode() { ShowState(0, 1, 1, "RecordingOn"); }

  void PauseMode();
  void StopMode();

  void DisableVideoMode() override { ShowState(0, 0, 0, nullptr); }

  int IsVideoManager() const { return manager->GetNbFormats() > 0; }

  QORUnicodeString SendMessageW(const char* key) const { return FindText(texts.catalog, key, " "); }

  void SetMessage(const QORUnicodeString& text) { manager->SetMessage(text); }

  void cb_Options();
  void cb_Record();
  void cb_Pause();
  void cb_Stop();
  void cb_Dismiss(QORNotification* told);
  int GetConfigParameters() override;

  void Accepted() override { cb_Record(); }

  void Stop() override { cb_Stop(); }

  virtual void Capture() = 0;  // the viewer was drawn
  virtual std::pair<int, int> GetFrameSize();

  virtual void Started() {}

  virtual void Ended() {}  // the counter is still that of the next frame

  virtual void Detach() { Unsubscribe(); }  // from whatever brings the frames

  virtual void SetRightMessage(const QORUnicodeString&) {}

  const Texts texts;
  int recording = 0, paused = 0;

 private:
  void ShowState(int canRecord, int canPause, int canStop, const char* indicator);

  QORUnicodeString title;
  QORDlgPushButton *record = nullptr, *pause = nullptr, *stop = nullptr;
  long subscription = 0;
};
