#pragma once
// Sketch that may move in its plane.
#include "system/component.h"

class QORISlidingSketch : public QORBaseUnknown {
  QOR_INTERFACE(QORISlidingSketch, QORBaseUnknown, "f3e9709e-f0c6-11d2-b7f5-0008c73f25e8", "MecModInterfaces")
  virtual void EndSliding() = 0;
  virtual void BeginSliding() = 0;
};
QOR_HANDLE(QORISlidingSketch)
