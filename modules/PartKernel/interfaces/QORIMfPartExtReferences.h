#pragma once
// Imports of the part made in assembly context.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfPartExtReferences : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPartExtReferences, QORBaseUnknown, "f456c352-c76b-11d3-bdfe-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void GetAllExternalReferences(QORListValQORISpecObject_var& references) = 0;
};
QOR_HANDLE(QORIMfPartExtReferences)
