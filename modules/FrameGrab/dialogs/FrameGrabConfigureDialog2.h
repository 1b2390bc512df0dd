#pragma once
// The settings of movies that may show a part of the screen too, for the recorder: also what is taken, and when.
#include "FrameGrab/dialogs/VideoSettingsDialog.h"
#include "ReelCore/QORMMediaXGrab.h"

class QOR2DBagRep;
class QORDlgRadioButton;
class QORNavigation2DViewer;

class FrameGrabConfigureDialog2 : public VideoSettingsDialog, public KeptMovieSettings<FrameGrabConfigureDialog2> {
 public:
  FrameGrabConfigureDialog2(QORDialog* parent, const QORString& name, FrameGrabManager* manager,
                            QORMMediaXGrab* grabber, unsigned long style = 0);
  const char* GetResourceFilename(int level) override;

  QORUnicodeString GetCurrentMovieFormat() const { return GetFormat(GetCurrentIndexMovie()); }

  GrabMode GetCaptureMode() const { return grabber ? grabber->GetGrabMode() : mode; }

  // A frame comes with each drawing of the viewer, or with each tick of a timer.
  static int IsEventUpdateViewer() { return _eventCaptureMode == EachDrawing; }

  static int IsEventTimer() { return _eventCaptureMode == EachTick; }

  static int GetTimerRecording() { return _cTimerRecording; }

  static void SetTimerRecording(int milliseconds) { _cTimerRecording = milliseconds; }

  // The number of the next movie that is named by its number.
  static int GetCountFilename() { return GetSettings()._currentCountFilename; }

  static void SetCountFilename(int number) { GetSettings()._currentCountFilename = number; }

  static void IncreaseCountFilename() { ++GetSettings()._currentCountFilename; }

  static void DecreaseCountFilename() {  // the first is 0
    if (GetCountFilename() > 0) --GetSettings()._currentCountFilename;
  }

 private:
  struct Region;
  static const Region regions[];

  enum { EachDrawing, EachTick };

  void BuildOptions(QORDialog* parent);
  void BuildRegion(QORDialog* parent);
  void SetViewerWithCurrentCaptureMode(int again);  // shows what would be taken
  void Reframe();

  void cb_captureEventTimer(QORCommand*, QORNotification*, void*);
  void cb_ChangeTimerRecording(QORCommand*, QORNotification*, void*);
  void cb_CaptureCursor(QORCommand* button, QORNotification*, void*);
  void cb_PostCompression(QORCommand* button, QORNotification*, void*);
  void cb_Region(QORCommand* radio, QORNotification*, void* region);
  void cb_DoGrab(QORCommand*, QORNotification*, void*);

  static int _oldIncludeCursorState, _oldPostCompressCursorState, _cTimerRecording, _eventCaptureMode;

  QORMMediaXGrab* const grabber;
  GrabMode mode = GrabViewer;
  QORDlgCheckButton* timerButton;
  QORDlgSpinner* timerSpinner;
  QORDlgPushButton* selectButton;
  QORNavigation2DViewer* preview;
  QOR2DBagRep* pictures;  // what the preview shows; it holds them
};
