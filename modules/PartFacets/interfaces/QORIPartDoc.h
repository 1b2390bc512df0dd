#pragma once
// Layout of a part document.
#include "system/component.h"

class QORIPartDoc : public QORBaseUnknown {
  QOR_INTERFACE(QORIPartDoc, QORBaseUnknown, "4e0f45a4-6f7e-11d3-945d-0004ac961c60", "MecModInterfaces")
  virtual HRESULT GetStoredLevel(int& kind, int& count) = 0;
  virtual HRESULT IsCreatedNow() = 0;  // S_OK only for a new part
};
QOR_HANDLE(QORIPartDoc)
