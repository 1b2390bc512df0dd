#pragma once
// Checks a tolerancing surface against its components when it is updated, and leads its reference after them.
#include "PartFacets/interfaces/QORITTRS.h"
#include "features/QORIBuild.h"

class QORMathRGE;

class QORTTRSBuild : public qor::Answers<qor::Object, QORIBuild> {
  QOR_CLASS(QORTTRSBuild, QORBaseUnknown)
  HRESULT Build() override;
  // 1: the components together are still of the surface's class. The caller deletes the association.
  int IsValid(QORMathRGE*& association);
  // Moves the geometry of the reference to where the association is.
  HRESULT MoveRGE(QORIRGE_var& mrge, QORMathRGE*& association);
};
