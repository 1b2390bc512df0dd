#pragma once
// The settings of movies that show a viewer, for the toolbar and the turntable.
#include "FrameGrab/dialogs/VideoSettingsDialog.h"

class FrameGrabConfigureDialog : public VideoSettingsDialog, public KeptMovieSettings<FrameGrabConfigureDialog> {
 public:
  FrameGrabConfigureDialog(QORDialog* parent, const QORString& name, FrameGrabManager* manager,
                           unsigned long style = 0);
  const char* GetResourceFilename(int level) override;
};
