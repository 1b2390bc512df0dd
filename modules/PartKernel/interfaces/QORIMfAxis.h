#pragma once
// Axis of a selected face.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfAxis : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfAxis, QORIMfBRep, "087b5138-1668-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetSubElementSupport() = 0;
};
QOR_HANDLE(QORIMfAxis)
