#pragma once
// Moves a camera back until it sees all that the current viewer shows.
#include "system/component.h"

class QORIReframeCamera : public QORBaseUnknown {
  QOR_INTERFACE(QORIReframeCamera, QORBaseUnknown, "399a7c54-d521-4cfb-98da-d2889b45966d", "Visualization")
  virtual void ReframeCamera(int on) = 0;  // 0: no longer
};
QOR_HANDLE(QORIReframeCamera)
