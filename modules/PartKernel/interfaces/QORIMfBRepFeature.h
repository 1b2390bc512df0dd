#pragma once
// Relimited face or edge.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfBRepFeature : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfBRepFeature, QORIMfBRep, "7a9d317c-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfBRepFeature)
