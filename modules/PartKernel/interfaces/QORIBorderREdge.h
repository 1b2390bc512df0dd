#pragma once
// Edge of one face.
#include "PartKernel/interfaces/QORIREdgeAccess.h"

QOR_DECLARE(QORIMfBorderRedge)
QOR_DECLARE(QORIPrtContainer)

class QORIBorderREdge : public virtual QORIREdgeAccess {
  QOR_INTERFACE(QORIBorderREdge, QORIREdgeAccess, "854e0f81-7a89-0000-0280-020cc6000000", "RidadudovaZavuzaz")
  virtual QORIMfBorderRedge_var CreateBorderRedgeFeature(const QORIPrtContainer_var& container,
                                                         const QORISpecObject_var& support) = 0;
};
QOR_HANDLE(QORIBorderREdge)
