#pragma once
// A face as the feature that created it made it.
#include "PartKernel/brep/BRepFace.h"
#include "PartKernel/interfaces/QORIMfFsur.h"

class QORMfFsur : public BRepFace<QORIMfFsur> {
  QOR_CLASS(QORMfFsur, QORMfBRep)
  QORISpecObject_var GetFunctionalBRep(unsigned long flags) override;
  QORISpecObject_var GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) override;
};
