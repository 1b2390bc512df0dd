#pragma once
// An edge as the feature that created it made it.
#include "PartKernel/brep/BRepEdge.h"
#include "PartKernel/interfaces/QORIMfFedge.h"

class QORMfFedge : public BRepEdge<QORIMfFedge> {
  QOR_CLASS(QORMfFedge, QORMfBRep)
  QORISpecObject_var GetFunctionalBRep(unsigned long flags) override;
  QORISpecObject_var GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) override;
};
