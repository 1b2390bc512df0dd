#pragma once
// Adds the constraints of a geometrical element to its 3D display.
#include "system/component.h"

class QORCstShapeVisu;

class QORI3DCstVisuAppender : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DCstVisuAppender, QORBaseUnknown, "f57a58a6-be9b-5f54-b6bd-5de405bfca7b", "RidadudovaZavuzazUI")
  virtual QORCstShapeVisu* GetCstVisu() = 0;  // made at the first call, the element keeps it
};
QOR_HANDLE(QORI3DCstVisuAppender)
