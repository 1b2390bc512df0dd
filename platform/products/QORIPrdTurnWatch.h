#pragma once
// What stands on connectors and remembers how these looked to each other, as a constraint between axes does. It has a
// look before the component of one of them is turned.
#include "system/component.h"

class QORIPrdTurnWatch : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrdTurnWatch, QORBaseUnknown, "a5105f35-1a39-47e3-9457-a073747d344f", "QORProductStructure1")
  virtual void BeforeTurn(const QORBaseUnknown_var& connector) = 0;
};
QOR_HANDLE(QORIPrdTurnWatch)
