#include "PartKernel/brep/QORMfBRepUtils.h"

#include <memory>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/brep/sketch_elements.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "geometry/QORFace.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"

QORISpecObject_var QORMfBRepUtils::GetResultFeature(const QORISpecObject_var& feature) {
  if (!feature || QORISlaveGeometry_var(feature)) return feature;
  QORBaseUnknown_var result;
  if (QORIShapeInOutAccess_var access = feature) access->GetResultOUTFeature(result);
  if (QORIShapeFeatureBody_var shape = feature; shape && !result) result = shape->GetResultOUT();
  return result ? QORISpecObject_var(result) : feature;
}

QORBrpScope* QORMfBRepUtils::GetScope(const QORISpecObject_var& feature) {
  QORIGeometricalElement_var element = GetResultFeature(feature);
  return element ? element->GetScope() : nullptr;
}

QORBrpScope* QORMfBRepUtils::GetFeatureScope(const QORISpecObject_var& feature, QORBrpGraph* graph) {
  MfAssert(feature, "!!iFeature");
  if (QORIGeometricalElement_var element = feature) return element->GetScope();
  if (!QORIMfBRep_var(feature)) return nullptr;
  if (!graph) graph = QORMfGraphOfPart(feature->GetFeatContainer());
  return graph ? graph->FindScope(QORMfGetDiezele(feature)) : nullptr;
}

QORBody_var QORMfBRepUtils::GetBodyOfScope(const QORBrpScope* scope) {
  auto refuse = [](const char* text) { qor::Raise(new QORMfErrInternalError(text)); };
  if (!scope) refuse("scope NULL");
  int count = scope->GetNbAssociatedObjects();
  if (!count) refuse("no Solid Associated to scope");
  if (count > 1) refuse("too many Solid Associated to scope");
  QORBody_var body = scope->GetAssociatedObject(1);
  if (!body) refuse("invalid Solid Associated to scope");
  return body;
}

QORBody_var QORMfBRepUtils::GetElementBody(const QORIGeometricalElement_var& element) {
  MfAssert(element, "!!ScopeAccess");
  QORBrpScope* scope = element->GetScope();
  return scope ? GetBodyOfScope(scope) : nullptr;
}

QORIPrtPart_var QORMfBRepUtils::GetPartOfScope(const QORBrpScope* scope) {
  MfAssert(scope, "scope != NULL");
  QORBrpGraph* graph = scope->GetGraph();
  MfAssert(graph, "graph != NULL");
  QORINamingContext_var context = graph->GetNamingContext();
  MfAssert(context, "!!namingContext");
  QORILinkableObject_var linkable = context;
  MfAssert(linkable, "!!contaslink");
  QORIContainerOfDocument_var document = linkable->GetDocument();
  MfAssert(document, "!!contofdoc");
  QORIContainer* found = nullptr;
  MfAssert(document->GetSpecContainer(found) == S_OK, "S_OK==contofdoc->GetSpecContainer(specont)");
  QORIPrtContainer_var container = qor::Take(found);
  MfAssert(container, "!!prtcont");
  return container->GetPart();
}

QORBrpScope* QORMfBRepUtils::FindScopeOfBody(const QORISpecObject_var& feature, const QORBody_var& body) {
  QORIMfBRep_var brep = feature;
  QORIGeometricalElement_var support = brep ? brep->GetSupport() : nullptr;
  QORBrpScope* scope = support ? support->GetScope() : nullptr;
  if (!scope) return nullptr;
  for (int i = 1; i <= scope->GetNbAssociatedObjects(); ++i)
    if (scope->GetAssociatedObject(i) == body) return scope;
  return scope->GetGraph()->FindScopeAssociatedTo(body);
}

// --- Who stands for whom ---

QORIGeometricalElement_var QORMfBRepUtils::GetSupportElement(const QORISpecObject_var& brepFeature) {
  MfAssert(brepFeature, "!!brepSupport");
  QORIGeometricalElement_var father = brepFeature->GetFather();
  QORBrpScope* scope = father ? father->GetScope() : nullptr;
  QORBrpGraph* graph = scope ? scope->GetGraph() : nullptr;
  QORBrpScope* own = graph ? GetFeatureScope(brepFeature, graph) : nullptr;
  return own && QORMfBRepResolve::ScopeWithSameNodes(own, scope) ? father : nullptr;
}

static QORISpecObject_var VisibleOwner(const QORISpecObject_var& feature) {
  QORIMfHiddenGeomElt_var hidden = feature;
  QORISpecObject_var visible = feature;
  if (hidden) hidden->GetVisibleElement(visible);
  return visible;
}

QORISpecObject_var QORMfBRepUtils::GetReferenceFeature(const QORISpecObject_var& feature) {
  QORISlaveGeometry_var slave = feature;
  if (slave) return slave->IsSlave() ? VisibleOwner(slave->IsSlaveTo()) : feature;
  if (QORIMfBRep_var(feature)) return GetSupportElement(feature);
  return VisibleOwner(feature);
}

// --- Which features have a scope of their own ---

// Results of folded sheets are features, which count once something uses them as a result.
static bool IsUsedAsFoldedResult(const QORISpecObject_var& feature) {
  QORListValQORISpecAttribute_var users = qor::LinksTo(feature, QORIMechanicalFeature::ClassName());
  constexpr const char* results[] = {"ResultOUT_FplFD", "ResultOUT_FplFP", "ResultOUT_FplUMFD", "ResultOUT_FplUMFP"};
  return std::ranges::any_of(users, [&](const QORISpecAttribute_var& user) {
    return std::ranges::any_of(results, [&](const char* result) { return user->GetName() == result; });
  });
}

// What is drawn, and the origin and directions of the axis system, which are not.
static bool IsNamedInSketch(const QORISpecObject_var& feature) {
  return QORI2DGeomReport_var(feature) || QORI2DAxis_var(feature->GetFather());
}

static int AnswerElemWithScope(const QORISpecObject_var& feature) {
  enum { WithoutScope, OwnScope, ScopeOfOwner, NotUsed };

  auto isOneOf = [](const QORISpecObject_var& tested, std::initializer_list<const char*> types) {
    return tested && std::ranges::any_of(types, [&](const char* type) { return tested->IsSubTypeOf(type); });
  };
  if (!feature) return WithoutScope;
  if (QORISketch_var(feature)) return HasProfileElement(feature) ? OwnScope : WithoutScope;
  if (IsNamedInSketch(feature) || QORI2DImportedGeometrySet_var(feature)) return WithoutScope;
  if (isOneOf(feature, {"SolveManager", "Projection", "Contour", "HSXPositionTransfo", "AxisSystem"}))
    return WithoutScope;
  if (QORIMfHiddenGeomElt_var(feature)) return ScopeOfOwner;
  if (isOneOf(feature, {"FplRoot"})) return WithoutScope;
  if (isOneOf(feature->GetFather(), {"FplRoot", "FplSubRoot"}))
    return IsUsedAsFoldedResult(feature) ? OwnScope : NotUsed;
  return QORIGeometricalElement_var(feature) ? OwnScope : WithoutScope;
}

int QORMfBRepUtils::IsElemWithScope(const QORISpecObject_var& feature) {
  int answer = 0;
  QORError* error = qor::Guard([&] { answer = AnswerElemWithScope(feature); });
  if (error) QORMfBRepDump::DumpERR("QORMfBRepUtils::IsElemWithScope", error);
  Flush(error);
  return answer;
}

// --- Faces ---

QORFace_var QORMfBRepUtils::GetFaceOfFeature(const QORISpecObject_var& feature) {
  MfAssert(feature, "Sur != NULL_var");
  std::unique_ptr<Objects> faces;
  QORError* error = qor::Guard([&] { faces.reset(feature->GetImplementationValue(QORFace::ClassName())); });
  if (error && !error->IsAKindOf(QORReportConnexityError::ClassName())) qor::Raise(error);
  Flush(error);
  if (!faces || !faces->Size()) return nullptr;
  QORFace_var face = (*faces)[1];
  MfAssert(face, "Face != NULL_var");
  return face;
}

QORFace_var QORMfBRepUtils::GetFaceInScope(const QORISpecObject_var& feature, QORBrpScope* scope) {
  MfAssert(scope, "scope != NULL");
  MfAssert(feature, "Sur != NULL_var");
  QORIMfBRep_var brep = feature;
  if (!brep) return nullptr;
  QORListPtrQORCell cells = brep->ListFaces(scope, 0);
  QORFace_var face = cells.First();
  for (QORCell* cell : cells) cell->Release();
  return face;
}

QORFace_var QORMfBRepUtils::GetFaceInElement(const QORISpecObject_var& feature,
                                             const QORIGeometricalElement_var& element) {
  MfAssert(element, "scopeAccess != NULL_var");
  MfAssert(feature, "Sur != NULL_var");
  QORBrpScope* scope = element->GetScope();
  return scope ? GetFaceInScope(feature, scope) : GetFaceOfFeature(feature);
}

// Without a body it is looked for in that of the feature's support, which is then answered, too.
static QORFace_var FindFace(const QORISpecObject_var& feature, QORBody_var& body) {
  MfAssert(feature, "Sur != NULL_var");
  if (body) return QORMfBRepUtils::GetFaceInScope(feature, QORMfBRepUtils::FindScopeOfBody(feature, body));
  QORIMfBRep_var brep = feature;
  QORIGeometricalElement_var element = brep ? brep->GetSupportGeometricalElement(nullptr) : nullptr;
  if (!element) return nullptr;
  body = QORMfBRepUtils::GetElementBody(element);
  return QORMfBRepUtils::GetFaceInElement(feature, element);
}

int QORMfBRepUtils::GetSurfaceOrientation(const QORISpecObject_var& feature, const QORBody_var& given) {
  QORBody_var body = given;
  QORFace_var face = FindFace(feature, body);
  return face && body ? QORMfTopoServices::GetFaceOrientation(face, body) : 0;
}

QORMathPoint QORMfBRepUtils::GetSurfaceCenter(const QORISpecObject_var& feature, const QORBody_var& given) {
  QORBody_var body = given;
  QORFace_var face = FindFace(feature, body);
  QORMathPoint center;
  if (face) QORMfTopoServices::EstimateCenter(face, center);
  return center;
}
