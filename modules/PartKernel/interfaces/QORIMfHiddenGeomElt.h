#pragma once
// A hidden element standing for a visible one.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfHiddenGeomElt : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfHiddenGeomElt, QORBaseUnknown, "03df50d4-e2c7-11d3-be01-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int GetVisibleElement(QORISpecObject_var& element) = 0;
};
QOR_HANDLE(QORIMfHiddenGeomElt)
