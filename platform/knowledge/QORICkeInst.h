#pragma once
// A value read from a parameter; it does not follow later changes.
#include "knowledge/QORCke.h"
#include "system/component.h"
#include "system/text.h"

class QORICkeInst : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeInst, QORBaseUnknown, "ae04f1bc-f802-5869-9870-f899c0c71c17", "KnowledgeItf")
  virtual double AsReal() = 0;  // metres, radians, kilograms
  virtual long AsInteger() = 0;
  virtual QORCke::Boolean AsBoolean() = 0;
  virtual QORUnicodeString AsText() = 0;
  virtual QORBaseUnknown_var AsObject() = 0;
};
QOR_HANDLE(QORICkeInst)
