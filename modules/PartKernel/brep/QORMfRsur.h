#pragma once
// A face as it appears in the result that it was selected on.
#include "PartKernel/brep/BRepFace.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfRsur.h"

class QORMfRsur : public qor::Answers<BRepFace<QORIMfRsur>, QORIMfBRepFeature> {
  QOR_CLASS(QORMfRsur, QORMfBRep)
  QORISpecObject_var GetFunctionalBRep(unsigned long flags) override;
  QORISpecObject_var GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) override;
};
