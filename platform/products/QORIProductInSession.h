#pragma once
// Takes what QORIProduct::AttachContent answered.
#include "system/component.h"

class QORIProductInSession : public QORBaseUnknown {
  QOR_INTERFACE(QORIProductInSession, QORBaseUnknown, "598bd69c-00e2-5bc7-ab5d-afa433306115", "QORProductStructure1")
  virtual int SetContentInSession(int attached, int loaded, int flag) = 0;  // 0
};
QOR_HANDLE(QORIProductInSession)
