#pragma once
// Characteristic point of a selected face.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfExtremity : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfExtremity, QORIMfBRep, "5e3fc882-1669-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetSubElementSupport() = 0;
};
QOR_HANDLE(QORIMfExtremity)
