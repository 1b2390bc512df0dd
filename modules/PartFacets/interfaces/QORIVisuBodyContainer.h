#pragma once
// Reserved.
#include "system/component.h"

class QORIVisuBodyContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuBodyContainer, QORBaseUnknown, "72b5fa74-bb5b-11d2-bdb1-0004ac961c60", "MecModInterfaces")
  virtual void Reserved1() = 0;
  virtual void Reserved2() = 0;
  virtual void Reserved3() = 0;
};
QOR_HANDLE(QORIVisuBodyContainer)
