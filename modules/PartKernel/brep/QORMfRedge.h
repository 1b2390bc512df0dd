#pragma once
// An edge as it appears in the result that it was selected on. A feature of this kind may carry a border or wire edge,
// too: it then becomes only a feature of that type.
#include "PartKernel/brep/BRepEdge.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfRedge.h"

class QORMfRedge : public qor::Answers<BRepEdge<QORIMfRedge>, QORIMfBRepFeature> {
  QOR_CLASS(QORMfRedge, QORMfBRep)
  // Those beside this very edge, also when it stays where two shapes intersect.
  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var& element, int side) override;
  using BRepEdge::ListRSurs;

  QORISpecObject_var GetFunctionalBRep(unsigned long flags) override;
  QORISpecObject_var GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var GetBorderBRep(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var GetWireBRep(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var GetIntersectionBRep(const QORISpecObject_var& support, unsigned long flags) override;
};

// Whether the identifier is that of the interface, and the feature of the type that goes with it.
extern "C" int QORMfRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId);
extern "C" int QORMfBorderRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId);
extern "C" int QORMfWireRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId);
