#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"

#include "FrameGrab/dialogs/FrameGrabDialog.h"
#include "ReelCore/paths.h"

FrameGrabConfigureDialog::FrameGrabConfigureDialog(QORDialog* parent, const QORString& name, FrameGrabManager* manager,
                                                   unsigned long)
    : VideoSettingsDialog(parent, name, manager, GetSettings()) {
  QORUnicodeString movieName;
  FrameGrabDialog::GetDefaultMovieName(movieName);
  SetDefaults(movieName, GetCurrentDirectoryW(QORGetCurrentDirectory()));
  auto* video = new QORDlgFrame(this, "Video");
  BuildVideoType(video);
  BuildVideoIdent(video);
  BuildMovieSetup(video);
  Begin();
}

const char* FrameGrabConfigureDialog::GetResourceFilename(int level) {
  return level == 0 ? "FrameGrabConfigureDialog" : VideoSettingsDialog::GetResourceFilename(level - 1);
}
