#include "PartKernel/brep/QORMfRedge.h"

#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORIRSur.h"

QOR_REGISTER_BREP(QORMfRedge, "FeatureREDGE")
QOR_ANSWERS(QORMfRedge, QORIMfRedge)
QOR_ANSWERS(QORMfRedge, QORIMfBRepFeature)

static int IsOfType(QORBaseUnknown* feature, const GUID* asked, const GUID& expected, QORMfBRepType type) {
  if (*asked != expected) return 0;
  QORIMfBRep_var brep = feature;
  return brep && brep->IsBRepType(type);
}

extern "C" int QORMfRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId) {
  return IsOfType(feature, interfaceId, QORIMfRedge::ClassId(), BRepType::Relimited);
}

extern "C" int QORMfBorderRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId) {
  return IsOfType(feature, interfaceId, QORIMfBorderRedge::ClassId(), BRepType::Border);
}

extern "C" int QORMfWireRedgePreCond(QORBaseUnknown* feature, const GUID* interfaceId) {
  return IsOfType(feature, interfaceId, QORIMfWireRedge::ClassId(), BRepType::Wire);
}

QORListPtrQORIRSur QORMfRedge::ListRSurs(const QORIGeometricalElement_var& element, int side) {
  return ListPickedFaces(element, side);
}

QORISpecObject_var QORMfRedge::GetFunctionalBRep(unsigned long) {
  if (!IsBRepType(BRepType::Relimited)) return nullptr;
  return NeedFactory()->CreateFedgeFromBRep(GetImpl());
}

QORISpecObject_var QORMfRedge::GetRelimitedBRep(const QORISpecObject_var& support, unsigned long flags) {
  if (!IsBRepType(BRepType::Relimited)) return nullptr;
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateRedgeFromBRep(GetImpl(), support);
  return GetImpl();
}

// The only one that takes the flags as a whole.
QORISpecObject_var QORMfRedge::GetBorderBRep(const QORISpecObject_var& support, unsigned long flags) {
  if (!IsBRepType(BRepType::Border)) return nullptr;
  if (flags == MfDuplicateFeature) return NeedFactory()->CreateBorderRedgeFromBRep(GetImpl(), support);
  return GetImpl();
}

QORISpecObject_var QORMfRedge::GetWireBRep(const QORISpecObject_var& support, unsigned long flags) {
  if (!IsBRepType(BRepType::Wire)) return nullptr;
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateWireRedgeFromBRep(GetImpl(), support);
  return GetImpl();
}

QORISpecObject_var QORMfRedge::GetIntersectionBRep(const QORISpecObject_var& support, unsigned long flags) {
  if (!IsBRepType(BRepType::Relimited)) return nullptr;
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateIntersectionRedgeFromBRep(GetImpl(), support);
  return GetImpl();
}
