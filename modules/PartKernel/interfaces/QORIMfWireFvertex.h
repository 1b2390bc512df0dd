#pragma once
// Wire vertex.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfWireFvertex : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfWireFvertex, QORIMfBRep, "854e127b-6361-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfWireFvertex)
