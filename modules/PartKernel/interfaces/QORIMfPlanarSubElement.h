#pragma once
// Plane of a selected face.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfPlanarSubElement : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfPlanarSubElement, QORIMfBRep, "e2ef54c6-c00f-11d2-bdb3-0004ac961c60", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetSubElementSupport() = 0;
};
QOR_HANDLE(QORIMfPlanarSubElement)
