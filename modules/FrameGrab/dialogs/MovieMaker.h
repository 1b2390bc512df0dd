#pragma once
// What the recorders and the turntable have in common: the dialog with the settings of the next movie, the check of its
// file, the recording, and the boxes that tell what went wrong. Each of them is a window that has this in it.
#include <memory>

#include "FrameGrab/dialogs/VideoSettingsDialog.h"

class MovieMaker {
 public:
  MovieMaker(const MovieMaker&) = delete;

 protected:
  MovieMaker(QORDlgDialog& window, QORViewer* viewer, MovieSettings& settings);
  virtual ~MovieMaker() = default;  // ends a movie that is still open

  void SetViewer(QORViewer* given);

  // ---- settings

  void OpenSettings();
  virtual VideoSettingsDialog* MakeSettings(const QORString& name);
  void cb_CloseOptionsDialog();  // the user agreed
  void cb_CancelOptionsDialog();

  virtual void Accepted() {}

  virtual int GetConfigParameters();  // 0 when the movie may not be written where the user wants it
  QORUnicodeString GetMovieFileName();

  // ---- the movie

  bool StartMovie(int width, int height);
  bool AddFrame(QORPixelImage& image);  // false: this ended the movie
  bool EndMovie();                      // false when it could not be finished

  bool HasMovie() const { return manager->IsRecording(); }

  virtual void Stop() = 0;  // as if the user had pressed the button
  virtual void DisableVideoMode() = 0;
  virtual void ErrorOnVideoCapture();
  void ShowNotRecorded();

  static QORUnicodeString FindText(const char* catalog, const char* key, const char* otherwise);

  QORDlgDialog& window;
  qor::Weak<QORViewer> viewer;
  MovieSettings& settings;
  std::unique_ptr<FrameGrabManager> manager;
  qor::Weak<VideoSettingsDialog> settingsDialog;  // while it is open
  QORUnicodeString movieFile, movieName;          // the whole path; without the directory
  int rate = 1, formatIndex = -1;
  int frameWidth = 0, frameHeight = 0;
  int frameCounter = 1;  // the number of the next frame
  int errorStop = 0;     // a frame failed, which the user is told once

 private:
  void TakeFreeName();
  void ShowError(const char* name, const QORUnicodeString& text, const QORUnicodeString& title);
};
