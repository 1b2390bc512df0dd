#pragma once
// Saves a container to a block of bytes and restores it.
#include "features/QORStreamArea.h"
#include "system/component.h"

class QORIStream : public QORBaseUnknown {
  QOR_INTERFACE(QORIStream, QORBaseUnknown, "d2e680fd-f238-5958-b7e4-c564a39a1ff2", "QORObjectModelerBase")
  virtual HRESULT Stream(QORStreamArea*& area) = 0;  // a new area for the caller
  virtual HRESULT UnStream(QORStreamArea* area) = 0;
};
QOR_HANDLE(QORIStream)
