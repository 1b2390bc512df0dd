#pragma once
// Colours a face feature.
#include "system/component.h"

class QORIFaceColorFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIFaceColorFactory, QORBaseUnknown, "d93f3d7a-45ce-11d3-9459-0004ac961c60", "MecModInterfaces")
  virtual HRESULT SetColor(int red, int green, int blue) = 0;
};
QOR_HANDLE(QORIFaceColorFactory)
