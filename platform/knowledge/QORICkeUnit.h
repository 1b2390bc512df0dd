#pragma once
// A unit of a magnitude. MKS: metres, radians, kilograms and what is made of them.
#include "system/component.h"
#include "system/text.h"

class QORICkeUnit : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeUnit, QORBaseUnknown, "56b8a634-3b75-501d-8cad-456a3439ddd3", "KnowledgeItf")
  virtual QORUnicodeString Symbol() = 0;
  virtual double FromMKS(double value) = 0;
  virtual double ToMKS(double value) = 0;
};
QOR_HANDLE(QORICkeUnit)
