#pragma once
// Border vertex.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfBorderFvertex : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfBorderFvertex, QORIMfBRep, "854e11c5-35e2-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfBorderFvertex)
