#pragma once
// Edge of no face.
#include "PartKernel/interfaces/QORIREdgeAccess.h"

QOR_DECLARE(QORIMfWireRedge)
QOR_DECLARE(QORIPrtContainer)

class QORIWireREdge : public virtual QORIREdgeAccess {
  QOR_INTERFACE(QORIWireREdge, QORIREdgeAccess, "854e10a6-6a4d-0000-0280-020cc6000000", "RidadudovaZavuzaz")
  virtual QORIMfWireRedge_var CreateWireRedgeFeature(const QORIPrtContainer_var& container,
                                                     const QORISpecObject_var& support) = 0;
};
QOR_HANDLE(QORIWireREdge)
