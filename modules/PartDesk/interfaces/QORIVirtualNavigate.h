#pragma once
// The place of a feature in the chain that the tree shows for its body.
#include "system/component.h"
#include "system/lists.h"

class QORIVirtualNavigate : public QORBaseUnknown {
  QOR_INTERFACE(QORIVirtualNavigate, QORBaseUnknown, "f5c25262-ae58-5c97-ba90-0e09af00b0b8", "RidadudovaZavuzazUI")
  virtual void SetChainIndex(int index) = 0;  // from 1; 0: not placed
  virtual void SetChain(QORListValQORBaseUnknown_var chain) = 0;
};
QOR_HANDLE(QORIVirtualNavigate)
