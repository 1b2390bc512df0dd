#pragma once
// The recorder as a toolbar: the movie gets a frame whenever the viewer is drawn.
#include "FrameGrab/dialogs/MovieRecorder.h"
#include "panels/QORDlgToolBar.h"

class FrameGrabDialog : public QORDlgToolBar, private MovieRecorder {
 public:
  FrameGrabDialog(QORDialog* parent, const QORString& name, QORViewer* viewer, unsigned long style = 0);

  ~FrameGrabDialog() override { --_nInstance; }

  const char* GetResourceFilename(int level) override;

  static int GetNInstance() { return _nInstance; }

  void AttachViewer(QORViewer* viewer);  // from now on this one is recorded; null: none
  void DetachViewer();
  static void GetDefaultMovieName(QORUnicodeString& name);

 private:
  void Capture() override;

  static int _nInstance;
};
