#pragma once
// Part with inputs from other parts.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfContextualPart : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfContextualPart, QORBaseUnknown, "c9583e6e-d6c2-11d2-99bd-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int PropagateSynchroMode(int* mode) = 0;
  virtual int ListImports(QORListValQORISpecObject_var& imports) = 0;
  virtual int ListRelatedParts(QORListValQORISpecObject_var& parts) = 0;
  virtual int ListConnectables(QORListValQORBaseUnknown_var& connectables) = 0;
};
QOR_HANDLE(QORIMfContextualPart)
