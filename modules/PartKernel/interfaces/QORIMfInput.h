#pragma once
// Input feature that links an import.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfInput : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfInput, QORBaseUnknown, "0b52361c-ee5b-11d2-bde3-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int ReactToSynchroMode(int* mode) = 0;
  virtual void SwapReference(const QORISpecObject_var& reference) = 0;
};
QOR_HANDLE(QORIMfInput)
