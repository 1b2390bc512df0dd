#pragma once
// Tells a pasted feature its target.
#include "system/component.h"

class QORPathElement;

class QORIMfCCP : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfCCP, QORBaseUnknown, "98362930-f33c-11d3-be04-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void OnPasted(QORPathElement* target) = 0;
};
QOR_HANDLE(QORIMfCCP)
