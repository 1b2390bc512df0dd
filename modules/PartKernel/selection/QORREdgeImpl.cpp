#include "PartKernel/selection/QORREdgeImpl.h"

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QOREdge.h"

QOR_REGISTER(QORREdgeImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORREdgeImpl, QORIREdge)

QORREdgeImpl::QORREdgeImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                           const QORListPtrQORBrpObject& nodes)
    : Answers(cell, selector, scope, nodes, ElementType::Edge) {}

void QORREdgeImpl::SetParts(const QORListPtrQORBrpObject& now) {
  parts = now;
  selector.reset();
}

QORListValQORISpecObject_var QORREdgeImpl::ListModificationFeatures() {
  QORListValQORISpecObject_var features;
  QORListValQORBaseUnknown_var faces = ResolveAccesses();
  if (faces.Size() > 1) QORMfBRepUtils::ListLastFeaturesOfFaces(faces[1], faces[2], features);
  return features;
}

QORListPtrQOREdge QORREdgeImpl::ListEdgeCells() { return ListAs<QOREdge>(ResolveCells()); }

QORIRSur_var QORREdgeImpl::GetSideRSur(int side) {
  if (side != 1 && side != 2) qor::Raise(new QORMfErrOutOfRange("Value", side, 1, 2));
  QORListValQORBaseUnknown_var faces = ResolveAccesses();
  return faces.Size() >= side ? faces[side] : NULL_var;
}

QORMfSharpnessType QORREdgeImpl::IsSharp(const QORIGeometricalElement_var& element) {
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  return scope ? IsSharp(scope) : 2;
}

QORMfSharpnessType QORREdgeImpl::IsSharp(QORBrpScope* scope) {
  LentSelector selector(*this, SelectorFor(scope, SelectorMode::Usual));
  return QORMfBRepResolve::IsSharp(selector, scope);
}

QORMfSharpnessType QORREdgeImpl::IsSharp() { return IsSharp(NeedScope()); }

bool QORREdgeImpl::HasTwoFeatures() {
  QORISpecObject_var feature1, feature2;
  GetTwoFeatures(feature1, feature2);
  return feature1 && feature2;
}

void QORREdgeImpl::GetTwoFeatures(QORISpecObject_var& feature1, QORISpecObject_var& feature2) {
  QORIRSur_var face1 = GetSideRSur(1), face2 = GetSideRSur(2);
  if (!face1 || !face2) return;
  QORISpecObject_var initial1 = face1->GetInitialFeature(), initial2 = face2->GetInitialFeature();
  if (!initial1 || !initial2 || initial1 == initial2) return;
  QORIGeometricalElement_var picked = GetSelectingFeature();
  if (!face1->IsInScopeOf(picked) || !face2->IsInScopeOf(picked)) return;
  feature1 = initial1;
  feature2 = initial2;
}
