#pragma once
// Any edge selection.
#include "PartKernel/interfaces/QORIBRepAccess.h"

class QORIREdgeAccess : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORIREdgeAccess, QORIBRepAccess, "854e132b-7dbf-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIREdgeAccess)
