#pragma once
// Name and publication of an import's reference.
#include "system/component.h"

class QORUnicodeString;

class QORIMfImport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfImport, QORBaseUnknown, "e24754f2-e538-11d3-be02-0004ac9617e5", "RidadudovaZavuzaz")
  virtual HRESULT GetNameOfReference(QORUnicodeString& name) = 0;
  virtual HRESULT IsReferencePublished(char* published) = 0;  // writes one byte, 1 or 0
};
QOR_HANDLE(QORIMfImport)
