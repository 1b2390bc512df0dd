#pragma once
// Prepares a part or its document for the people who work with it.
#include "system/component.h"

class QORIMmuInit : public QORBaseUnknown {
  QOR_INTERFACE(QORIMmuInit, QORBaseUnknown, "a0570dc6-b76a-5447-87e4-dff91b5fda6e", "RidadudovaZavuzazUI")
  virtual int Init() = 0;
};
QOR_HANDLE(QORIMmuInit)
