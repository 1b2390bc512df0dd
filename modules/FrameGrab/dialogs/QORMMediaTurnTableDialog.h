#pragma once
// Turns the view of a viewer step by step about an axis of the model, as if that stood on a turntable, and records it.
#include "FrameGrab/dialogs/MovieMaker.h"
#include "FrameGrab/dialogs/RepeatingTimer.h"
#include "NumKit/QORMathVectorf.h"

class QORDlgScrollBar;

class QORMMediaTurnTableDialog : public QORDlgDialog, private MovieMaker {
 public:
  QORMMediaTurnTableDialog(QORDialog* parent, const QORString& name, QORViewer* viewer, unsigned long style = 0);

  ~QORMMediaTurnTableDialog() override { --_nInstance; }

  static int GetNInstance() { return _nInstance; }

 private:
  void CreateControls();
  QORDlgPushButton* CreateButton(QORDialog* parent, const char* name, const char* icon,
                                 void (QORMMediaTurnTableDialog::*pressed)());
  QORDlgScrollBar* CreateBar(QORDialog* parent, const char* label, const char* title, const char* name, int from,
                             int to, int position, void (QORMMediaTurnTableDialog::*moved)());

  void cb_Destroy();
  void cb_StartCmd();
  void cb_StopCmd();
  void cb_RecordCmd();
  void cb_AxisRButton();
  void cb_SpeedRotation();
  void cb_SpeedRecording();

  void cb_VideoSettings() { OpenSettings(); }

  void Stop() override { cb_StopCmd(); }

  void DisableVideoMode() override { cb_Destroy(); }  // the viewer is gone, and nothing else turns here

  void TurnTableOn();
  void RecordingOn();
  void ShowState(int canStart, const char* recordIcon);
  void Rotate();
  void RecordArea();

  static constexpr int bottomRows = 2;  // of the viewer, which no frame shows

  static int _nInstance;

  QORDlgPushButton *startButton, *stopButton, *recordButton;
  QORDlgScrollBar *rotationBar, *recordingBar;
  RepeatingTimer turnTable, recording;
  double angle = 10;  // of a step, in degrees
  QORMathVectorf axis{1, 0, 0};
  int rotationPeriod = 100, recordingPeriod = 5000, savedRotationPeriod = 100;  // milliseconds
};
