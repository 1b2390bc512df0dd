// Selections of several cells, edges where two shapes intersect, and the naming references of them all. A change from
// one of these to another begins with a new result.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"

using Resolve = QORMfBRepResolve;

void QORMfBRep::BeginAnew(unsigned long superBRepKind) {
  SetSuperBRepType(superBRepKind);
  DeleteScope();
  MarkForRebuild();  // also when it is all as before
  UpdateFromSupport(nullptr);
}

// --- Where two shapes intersect ---

void QORMfBRep::SetIntersectionShapes(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2) {
  Connect(MaIntersectionBRepShape1, shape1);
  Connect(MaIntersectionBRepShape2, shape2);
  BeginAnew(MfIntersectionBRep);
}

void QORMfBRep::GetIntersectionShapes(QORISpecObject_var& shape1, QORISpecObject_var& shape2) {
  QORISpecAttribute_var first = GetAttribute(MaIntersectionBRepShape1), second = GetAttribute(MaIntersectionBRepShape2);
  if (!first->TestValue() || !second->TestValue()) return;
  shape1 = first->GetSpecObject();
  shape2 = second->GetSpecObject();
}

void QORMfBRep::UnsetIntersectionShapes() {
  GetAttribute(MaIntersectionBRepShape1)->ClearValue();
  GetAttribute(MaIntersectionBRepShape2)->ClearValue();
  BeginAnew(MfSimpleBRep);
}

void QORMfBRep::SetIntersectionEdge(const QORBaseUnknown_var& selection) {
  QORIREdge_var edge = selection;
  MfAssert(edge, "!!REdge");
  if (!edge->HasTwoFeatures()) MfRefuse("pas une edge intersection");
  QORISpecObject_var shape1, shape2;
  edge->GetTwoFeatures(shape1, shape2);
  if (!shape1 || !shape2) MfRefuse("Une des shapes est nulle");
  SetIntersectionShapes(shape1, shape2);
}

// --- Several cells ---

void QORMfBRep::CreateSuperBRep(const QORIMfPropagation_var& propagation) {
  CreateSuperBRep(propagation, MfSBWithoutSecoursInit | MfSBWithMonoBody);
}

void QORMfBRep::CreateSuperBRep(const QORIMfPropagation_var& propagation, unsigned long kind) {
  SetSuperBRep(NeedFactory()->CreateSuperBRepFeature(GetImpl(), propagation, kind), kind);
}

void QORMfBRep::SetSuperBRep(const QORISpecObject_var& feature, unsigned long kind) {
  GetAttribute(MaSuperBRep)->SetSpecObject(feature);
  BeginAnew(kind);
}

QORIMfSuperBRepFeature_var QORMfBRep::GetSuperBRep() {
  QORISpecAttribute_var attribute = GetAttribute(MaSuperBRep);
  if (!attribute->TestValue()) MfRefuse("attribute SuperBRep is unset");
  QORISpecObject_var feature = attribute->GetSpecObject();
  if (!feature) MfRefuse("attribute SuperBRep not valuated");
  return feature;
}

QORIMfSuperBRepFeature_var QORMfBRep::NeedSuperBRep() {
  QORIMfSuperBRepFeature_var several = GetSuperBRep();
  MfAssert(several, "!!SuperBRepFeature");
  return several;
}

void QORMfBRep::UnsetSuperBRep() {
  if (!IsSuperBRepType(MfSuperBRep)) return;
  QORISpecObject_var several = GetSuperBRep();
  GetAttribute(MaSuperBRep)->ClearValue();
  if (QORIDescendants_var children = several ? GetImpl() : nullptr) children->RemoveChild(several);
  BeginAnew(MfSimpleBRep);
}

// --- References ---

QORNamingReference* QORMfBRep::GetBRepNamingReference() {
  QORINamingContext_var context = GetFeatContainer();
  return Resolve::GetBRepNamingReference(Resolve::GetNamingReference(UsedSelector(*this), context), context,
                                         GetBRepTypeName(), GetBodyMode(), GetBuildErrorMode(), GetSuperBRepType(),
                                         GetFeatureSupportMode());
}

QORNamingReference* QORMfBRep::GetNamingReference() {
  QORNamingReference* reference = nullptr;
  ByKindOfSelection([&] { reference = GetBRepNamingReference(); },
                    [&](auto several) { reference = several->GetNamingReference(GetBRepNamingReference()); },
                    [&](auto& shape1, auto& shape2) {
                      reference = Resolve::GetIntersectionNamingReference(GetBRepNamingReference(), shape1, shape2,
                                                                          GetFeatContainer());
                    });
  return reference;
}
