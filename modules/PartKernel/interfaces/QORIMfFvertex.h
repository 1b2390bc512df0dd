#pragma once
// Functional vertex.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfFvertex : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfFvertex, QORIMfBRep, "59b118b6-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfFvertex)
