#pragma once
// Upgrades old bodies.
#include "system/component.h"

class QORIUpgrade : public QORBaseUnknown {
  QOR_INTERFACE(QORIUpgrade, QORBaseUnknown, "fdabfdfc-fd70-11d2-944f-0004ac961c60", "MecModInterfaces")
  virtual int Upgrade() = 0;
};
QOR_HANDLE(QORIUpgrade)
