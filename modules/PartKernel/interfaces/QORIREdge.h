#pragma once
// Edge between faces.
#include "PartKernel/interfaces/QORIREdgeAccess.h"

QOR_DECLARE(QOREdge)
QOR_DECLARE(QORIMfBRepFeature)
QOR_DECLARE(QORIMfFedge)
QOR_DECLARE(QORIPrtContainer)
QOR_DECLARE(QORIRSur)

class QORIREdge : public virtual QORIREdgeAccess {
  QOR_INTERFACE(QORIREdge, QORIREdgeAccess, "67c5fc46-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListPtrQOREdge ListEdgeCells() = 0;
  virtual QORIRSur_var GetSideRSur(int side) = 0;
  virtual QORIMfFedge_var FeaturizeFedge(const QORIPrtContainer_var& container, unsigned long flags) = 0;
  virtual QORIMfBRepFeature_var FeaturizeRedge(const QORIPrtContainer_var& container, const QORISpecObject_var& support,
                                               unsigned long flags) = 0;
  virtual QORMfSharpnessType IsSharp(const QORIGeometricalElement_var& element) = 0;
  virtual QORMfSharpnessType IsSharp(QORBrpScope* scope) = 0;
  virtual QORMfSharpnessType IsSharp() = 0;
  virtual bool HasTwoFeatures() = 0;
  virtual void GetTwoFeatures(QORISpecObject_var& feature1, QORISpecObject_var& feature2) = 0;
};
QOR_HANDLE(QORIREdge)
