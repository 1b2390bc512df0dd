#pragma once
// The recorder as a dialog: frames come with each drawing of the viewer or with each tick of a timer, and show the
// viewer or a part of the screen. A status line tells how far it is.
#include "FrameGrab/dialogs/MovieRecorder.h"
#include "FrameGrab/dialogs/RepeatingTimer.h"
#include "ReelCore/QORMMediaXGrab.h"
#include "panels/QORDlgLabel.h"

class FrameGrabDialog2 : public QORDlgDialog, private MovieRecorder {
 public:
  FrameGrabDialog2(QORDialog* parent, const QORString& name, QORViewer* viewer, unsigned long style = 0);
  ~FrameGrabDialog2() override;
  const char* GetResourceFilename(int level) override;

  static int GetNInstance() { return _nInstance; }

  // Only while frames come with the drawings of a viewer.
  void AttachViewer(QORViewer* viewer);
  void DetachViewer();
  static void GetDefaultMovieName(QORUnicodeString& name);

 private:
  void CreateControls();
  VideoSettingsDialog* MakeSettings(const QORString& name) override;
  int GetConfigParameters() override;

  std::pair<int, int> GetFrameSize() override;
  void Started() override;
  void Ended() override;
  void Detach() override;

  void Capture() override { CaptureFrame(); }

  void AttachTimer();

  void DetachTimer() { timer.Stop(); }

  void CaptureOnTimer();
  int GetDuration();  // 1 when the tick came in time
  void CaptureFrame();
  void ErrorOnVideoCapture() override;

  void ShowGrabArea();
  void HideGrabArea();

  void SetLeftMessage(const QORUnicodeString& text) { ShowText(leftInfo, text); }

  void SetCenterMessage(const QORUnicodeString& text) { ShowText(centerInfo, text); }

  void SetRightMessage(const QORUnicodeString& text) override { ShowText(rightInfo, text); }

  void SetAllMessage(const QORUnicodeString& left, const QORUnicodeString& center, const QORUnicodeString& right);
  static void ShowText(QORDlgLabel* label, const QORUnicodeString& text);

  static int _nInstance;

  QORDlgLabel *leftInfo, *centerInfo, *rightInfo;
  std::unique_ptr<QORMMediaXGrab> grabber;
  RepeatingTimer timer;
  int captureOnUpdate = 1;
  int timerPeriod = 1000;
  unsigned lastTick = 0;  // when it was, as GetTimeInMilliSeconds tells it; 0: there was none
  int grabAreaShown = 0;
};
