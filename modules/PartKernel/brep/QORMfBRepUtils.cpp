#include "PartKernel/brep/QORMfBRepUtils.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/errors/MfAssert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORISpecObject.h"
#include "naming/QORBrpGraph.h"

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

static QORBrpGraph* GraphOfPart(const QORISpecObject_var& feature) {
  QORIPrtContainer_var features = feature->GetFeatContainer();
  QORIContainer_var brepContainer = features ? features->GetBRepContainer() : nullptr;
  return brepContainer ? QORMfFindBrpGraph(brepContainer) : nullptr;
}
QORBrpScope* QORMfBRepUtils::GetFeatureScope(const QORISpecObject_var& feature, QORBrpGraph* graph) {
  MfAssert(feature, "!!iFeature");
  if (QORIGeometricalElement_var element = feature) return element->GetScope();
  if (!QORIMfBRep_var(feature)) return nullptr;
  if (!graph) graph = GraphOfPart(feature);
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

QORIBRepAccess_var QORMfBRepUtils::GetNodeBRepAccess(QORBrpObject* node, QORBrpScope* scope,
                                                     QORMfBRepAccessElementType type) {
  if (type != 0 && type != 3 && type != 4 && type != 5) {
    std::string number = scope ? std::to_string(scope->GetBrpEle()) : "NULL";
    qor::Raise(new QORMfErrInternalError("Invalide BRep Element Type  (cell : NULL , scope : *" + number + ")"));
  }
  QORIBRepAccess_var access = node;
  if (access) access->Init(nullptr, nullptr, scope, type);
  return access;
}

// --- Who stands for whom ---

static bool HaveSameNodes(const QORBrpScope& scope1, const QORBrpScope& scope2) {
  if (scope1.GetNbNodes() != scope2.GetNbNodes()) return false;
  for (int i = 1; i <= scope1.GetNbNodes(); ++i)
    if (!scope2.Has(scope1.GetNode(i))) return false;
  return true;
}
QORIGeometricalElement_var QORMfBRepUtils::GetSupportElement(const QORISpecObject_var& brepFeature) {
  MfAssert(brepFeature, "!!brepSupport");
  QORIGeometricalElement_var father = brepFeature->GetFather();
  QORBrpScope* scope = father ? father->GetScope() : nullptr;
  QORBrpGraph* graph = scope ? scope->GetGraph() : nullptr;
  QORBrpScope* own = graph ? GetFeatureScope(brepFeature, graph) : nullptr;
  return own && HaveSameNodes(*own, *scope) ? father : nullptr;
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
