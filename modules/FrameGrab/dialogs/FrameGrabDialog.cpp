#include "FrameGrab/dialogs/FrameGrabDialog.h"

#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"

int FrameGrabDialog::_nInstance = 0;

FrameGrabDialog::FrameGrabDialog(QORDialog* parent, const QORString& name, QORViewer* viewer, unsigned long)
    : QORDlgToolBar(parent, name),
      MovieRecorder(*this, viewer, FrameGrabConfigureDialog::GetSettings(), {"FrameGrabDialog", "RodIrorodiv", ""}) {
  ++_nInstance;
  CreateButtons(this);
  for (const char* indicator : {"RecordingOn", "RecordingOff", "RecordingPause"}) new QORDlgPushButton(this, indicator);
  AttachViewer(viewer);
  Begin();
}

const char* FrameGrabDialog::GetResourceFilename(int level) {
  return level == 0 ? "FrameGrabDialog" : QORDlgToolBar::GetResourceFilename(level - 1);
}

void FrameGrabDialog::GetDefaultMovieName(QORUnicodeString& name) {
  name = FindText("FrameGrabDialog", "DefaultMovieName", "Movie");
}

void FrameGrabDialog::AttachViewer(QORViewer* given) {
  Subscribe(given);
  SetSensitivity(given ? Sensitive : Insensitive);
}

void FrameGrabDialog::DetachViewer() {
  Unsubscribe();
  SetSensitivity(Insensitive);
}

void FrameGrabDialog::Capture() {
  if (!recording || !viewer) return;
  auto [width, height] = GetFrameSize();
  std::unique_ptr<QORPixelImage> image(viewer->GetSupport()->GrabPixelImage(0, 0, float(width), float(height)));
  if (!image || !AddFrame(*image)) return;
  SetMessage(SendMessageW("Recording") + ":" + movieName + " / " + std::to_string(frameCounter++));
}
