#pragma once
// Vertex between wire edges.
#include "PartKernel/interfaces/QORIFVertexAccess.h"

QOR_DECLARE(QORIMfWireFvertex)
QOR_DECLARE(QORIPrtContainer)

class QORIWireFVertex : public virtual QORIFVertexAccess {
  QOR_INTERFACE(QORIWireFVertex, QORIFVertexAccess, "854e1018-3fe2-0000-0280-020cc6000000", "RidadudovaZavuzaz")
  virtual QORIMfWireFvertex_var FeaturizeWireFvertex(const QORIPrtContainer_var& container) = 0;
};
QOR_HANDLE(QORIWireFVertex)
