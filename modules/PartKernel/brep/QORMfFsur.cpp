#include "PartKernel/brep/QORMfFsur.h"

#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfRsur.h"

QOR_REGISTER_BREP(QORMfFsur, "FeatureFSUR")
QOR_ANSWERS(QORMfFsur, QORIMfFsur)
QOR_ANSWERS(QORMfFsur, QORIOrientation)

QORISpecObject_var QORMfFsur::GetFunctionalBRep(unsigned long flags) {
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateFsurFromBRep(GetImpl());
  return GetImpl();
}

QORISpecObject_var QORMfFsur::GetRelimitedBRep(const QORISpecObject_var& support, unsigned long) {
  return NeedFactory()->CreateRsurFromBRep(GetImpl(), support);
}
