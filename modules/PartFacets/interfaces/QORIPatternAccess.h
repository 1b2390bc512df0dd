#pragma once
// Leads from an object to its pattern. Nothing here implements or calls it: it stands for other applications, which
// rely on its identifier and on the number of its operations.
#include "system/component.h"

QOR_DECLARE(QORILinkableObject)

class QORIPatternAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIPatternAccess, QORBaseUnknown, "961e32e2-af80-11d2-8ae8-0008c719428c", "MecModInterfaces")
  virtual int Reserved1(QORILinkableObject_var& object) = 0;
  virtual int Reserved2() = 0;
};
QOR_HANDLE(QORIPatternAccess)
