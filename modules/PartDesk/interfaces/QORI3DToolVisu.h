#pragma once
// The 3D display of a body.
#include "system/component.h"

class QORI3DToolVisu : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DToolVisu, QORBaseUnknown, "639a5e3b-664f-5a2c-9d8b-d5c78dd1b8e8", "RidadudovaZavuzazUI")
  virtual QORBaseUnknown_var GetCurrentSolid() = 0;  // the shape whose solid is shown, or none
};
QOR_HANDLE(QORI3DToolVisu)
