#pragma once
// The workbenches in which an object is worked on.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

using QORListValQORString = QORListVal<QORString>;

class QORIWorkbenchAssociate : public QORBaseUnknown {
  QOR_INTERFACE(QORIWorkbenchAssociate, QORBaseUnknown, "eba04be2-764a-5b66-acca-831206d4d99b", "RidadudovaZavuzazUI")
  virtual int ListWorkbenches(QORListValQORString& names) = 0;  // appends them
};
QOR_HANDLE(QORIWorkbenchAssociate)
