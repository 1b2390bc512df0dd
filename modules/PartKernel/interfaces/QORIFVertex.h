#pragma once
// Vertex where faces meet.
#include "PartKernel/interfaces/QORIFVertexAccess.h"

QOR_DECLARE(QORIMfFvertex)
QOR_DECLARE(QORIPrtContainer)
QOR_DECLARE(QORVertex)

class QORIFVertex : public virtual QORIFVertexAccess {
  QOR_INTERFACE(QORIFVertex, QORIFVertexAccess, "2659148c-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListPtrQORVertex ListVertices() = 0;
  virtual QORListPtrQORIBRepAccess ListRSurs() = 0;
  virtual QORIMfFvertex_var FeaturizeIn(const QORIPrtContainer_var& container, unsigned long flags) = 0;
};
QOR_HANDLE(QORIFVertex)
