#pragma once
// Wire edge.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfWireRedge : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfWireRedge, QORIMfBRep, "854e12df-fdbb-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfWireRedge)
