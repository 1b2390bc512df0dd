#include "PartKernel/brep/QORMfRsur.h"

#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFsur.h"

QOR_REGISTER_BREP(QORMfRsur, "FeatureRSUR")
QOR_ANSWERS(QORMfRsur, QORIMfRsur)
QOR_ANSWERS(QORMfRsur, QORIMfBRepFeature)
QOR_ANSWERS(QORMfRsur, QORIOrientation)

QORISpecObject_var QORMfRsur::GetFunctionalBRep(unsigned long) { return NeedFactory()->CreateFsurFromBRep(GetImpl()); }

QORISpecObject_var QORMfRsur::GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) {
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateRsurFromBRep(GetImpl(), support);
  return GetImpl();
}
