#include "PartKernel/brep/QORMfFedge.h"

#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfRedge.h"

QOR_REGISTER_BREP(QORMfFedge, "FeatureFEDGE")
QOR_ANSWERS(QORMfFedge, QORIMfFedge)

QORISpecObject_var QORMfFedge::GetFunctionalBRep(unsigned long flags) {
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateFedgeFromBRep(GetImpl());
  return GetImpl();
}

QORISpecObject_var QORMfFedge::GetRelimitedBRep(const QORISpecObject_var& support, unsigned long) {
  return NeedFactory()->CreateRedgeFromBRep(GetImpl(), support);
}
