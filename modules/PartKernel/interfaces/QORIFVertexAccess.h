#pragma once
// Any vertex selection.
#include "PartKernel/interfaces/QORIBRepAccess.h"

class QORIFVertexAccess : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORIFVertexAccess, QORIBRepAccess, "854e1378-a332-0000-0280-020cc6000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIFVertexAccess)
