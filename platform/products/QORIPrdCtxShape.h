#pragma once
// A content that took elements from an assembly lets go of them when the product drops that context.
#include "system/component.h"

class QORIPrdCtxShape : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrdCtxShape, QORBaseUnknown, "e0c4947d-fd84-5e6b-aca8-7129a4cb7705", "QORProductStructure1")
  virtual int RemoveContext() = 0;  // 0
};
QOR_HANDLE(QORIPrdCtxShape)
