#pragma once
// Tells the commands of a click on nothing, when markers leave the view: what was selected of them no longer is.
#include "commands/dialogs/QORCommand.h"

class QOR2DMarkerUnsel : public QORCommand {
  QOR_CLASS(QOR2DMarkerUnsel, QORCommand)
  QOR2DMarkerUnsel();
  ~QOR2DMarkerUnsel() override;
  static void SendActivate();  // from the one that was made last

  QORBaseUnknown* SendCommandSpecificObject(const char*, QORNotification*) override { return nullptr; }
};
