#pragma once
// What shows the bodies of a container. Nothing here implements or calls it: it stands for other applications, which
// rely on its identifier and on the number of its operations.
#include "system/component.h"

class QORIVisuBodyContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuBodyContainer, QORBaseUnknown, "72b5fa74-bb5b-11d2-bdb1-0004ac961c60", "MecModInterfaces")
  virtual void Reserved1() = 0;
  virtual void Reserved2() = 0;
  virtual void Reserved3() = 0;
};
QOR_HANDLE(QORIVisuBodyContainer)
