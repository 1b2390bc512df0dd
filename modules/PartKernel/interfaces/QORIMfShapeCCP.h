#pragma once
// Lets a feature choose where its paste goes.
#include "system/component.h"

class QORPathElement;

class QORIMfShapeCCP : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfShapeCCP, QORBaseUnknown, "b8c6f7a8-ca37-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void ChooseDestination(QORPathElement* selection, QORBaseUnknown_var& destination) = 0;
};
QOR_HANDLE(QORIMfShapeCCP)
