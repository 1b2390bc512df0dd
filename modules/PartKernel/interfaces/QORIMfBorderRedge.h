#pragma once
// Border edge.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfBorderRedge : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfBorderRedge, QORIMfBRep, "854e1218-d5e1-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfBorderRedge)
