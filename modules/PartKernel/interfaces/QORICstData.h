#pragma once
// What one constraint type is made of.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISpecObject)

class QORICstData : public QORBaseUnknown {
  QOR_INTERFACE(QORICstData, QORBaseUnknown, "8100815b-bffd-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetStartUp() = 0;
  virtual int GetNbElements() = 0;
  virtual QORListValQORUnicodeString ListAttributes(QORFeatureType kind1, QORFeatureType kind2) = 0;
  virtual QORListValQORUnicodeString ListValueMagnitudes() = 0;
  virtual QORListValQORUnicodeString ListValueNames() = 0;
  virtual QORCstElemValidity ValidElements(QORListValQORBaseUnknown_var elements, int dimension) = 0;
};
QOR_HANDLE(QORICstData)
