#pragma once
// Viewers that can show what is hidden hand their viewpoints through. No viewer does so at present.
#include "system/component.h"

class QORViewpoint;

class QORIHideShow : public QORBaseUnknown {
  QOR_INTERFACE(QORIHideShow, QORBaseUnknown, "eba4c2e6-f975-4f9e-bd68-c2cfe56956e6", "ApplicationFrame")
  virtual int IsHideShowMode() = 0;
  virtual void SetHideShowMode(int hidden) = 0;
  virtual int SwapSpace() = 0;
  virtual void AddViewpoint(QORViewpoint* viewpoint) = 0;
  virtual void RemoveViewpoint(QORViewpoint* viewpoint) = 0;
};
QOR_HANDLE(QORIHideShow)
