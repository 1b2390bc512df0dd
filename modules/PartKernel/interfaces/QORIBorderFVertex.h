#pragma once
// Free end of a wire, or a lone point.
#include "PartKernel/interfaces/QORIFVertexAccess.h"

QOR_DECLARE(QORIMfBorderFvertex)
QOR_DECLARE(QORIPrtContainer)

class QORIBorderFVertex : public virtual QORIFVertexAccess {
  QOR_INTERFACE(QORIBorderFVertex, QORIFVertexAccess, "854e0dcb-a033-0000-0280-020cc6000000", "RidadudovaZavuzaz")
  virtual QORIMfBorderFvertex_var CreateBorderFvertexFeature(const QORIPrtContainer_var& container) = 0;
};
QOR_HANDLE(QORIBorderFVertex)
