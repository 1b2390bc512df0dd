#include "PartKernel/elements/QORMfGeomElemGeometryAccess.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORMfGeomElemGeometryAccess, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomElemGeometryAccess, QORIMfGeometryAccess)

// --- Nodes ---

namespace {
enum class Nodes { None, Traced, OneByOne };

// An element with a scope of its own is followed through the naming graph. One that shows the scope of another feature
// has nodes from several scopes.
Nodes Enumeration(const QORISpecObject_var& feature, const QORBrpScope* own, const QORBrpScope* shown,
                  const QORBrpGraph& graph) {
  if (!own) return shown == QORMfBRepUtils::GetScope(feature) ? Nodes::Traced : Nodes::OneByOne;
  if (own != shown) return Nodes::None;
  if (feature->IsSubTypeOf("HSXOperation")) return Nodes::OneByOne;
  QORISpecObject_var reference = QORMfBRepUtils::GetReferenceFeature(feature);
  QORIGeometricalElement_var element = reference;
  bool standsForOther = element && !(reference == feature) && !graph.FindScope(QORMfGetDiezele(reference)) &&
                        element->GetScope() != shown;
  return standsForOther ? Nodes::OneByOne : Nodes::Traced;
}
}  // namespace

int QORMfGeomElemGeometryAccess::GetNodes(const Element& viewer, QORListPtrQORBrpScope& scopes,
                                          QORListPtrQORBrpObject& nodes) {
  QORIGeometricalElement_var self = GetImpl();
  QORBrpScope *from = self->GetScope(), *to = viewer ? QORMfBRepUtils::GetScope(viewer) : from;
  if (!from || !to) return 0;
  Nodes how = Enumeration(GetImpl(), QORMfGeometricalElement::GetScope(), from, *from->GetGraph());
  if (how == Nodes::None) return 0;
  if (how == Nodes::Traced) {
    QORBrpTraceInScope(from, to, nodes);
    scopes.Append(to);
    return nodes.Size();
  }

  auto enter = [&](QORBrpObject* node) {
    nodes.Append(node);
    scopes.Append(to);
  };
  for (int i = 1; i <= from->Size(); ++i) {
    QORBrpObject* node = from->GetNode(i);
    if (to == from || to->Has(node)) {
      enter(node);
      continue;
    }
    for (int j = 1; j <= to->Size(); ++j)
      if (to->GetNode(j)->IsDescendantOf(node)) enter(to->GetNode(j));
  }
  return nodes.Size();
}

// --- Selections ---

int QORMfGeomElemGeometryAccess::GetBReps(const Element& viewer, Objects& found) {
  QORListPtrQORBrpScope scopes;
  QORListPtrQORBrpObject nodes;
  GetNodes(viewer, scopes, nodes);
  if (scopes.Size() != 1 && scopes.Size() != nodes.Size()) qor::Raise(new QORMfErrInternalError("nbScopes != nbNodes"));
  for (int i = 1; i <= nodes.Size(); ++i) {
    QORBrpScope* scope = scopes[scopes.Size() == 1 ? 1 : i];
    QORMfBRepAccessElementType type = QORMfBRepResolve::GetBRepAccessElementType(nodes[i], scope);
    if (type == ElementType::NoElement) continue;  // geometry without a body
    if (auto access = QORMfBRepUtils::GetNodeBRepAccess(nodes[i], scope, type)) found.Append(access);
  }
  return found.Size();
}

int QORMfGeomElemGeometryAccess::GetBReps(const Keyword& keyword, const Object& reference1, const Object& reference2,
                                          const Element& viewer, Objects& found) {
  QORISpecObject_var self = GetImpl();
  QORBrpScope* scope = viewer ? QORMfBRepUtils::GetScope(viewer) : QORIGeometricalElement_var(self)->GetScope();
  if (scope) QORMfBRepResolve::ResolveBRep(self, keyword, reference1, reference2, scope, found, ReportType::AnyDescent);
  return found.Size();
}

// --- Cells ---

int QORMfGeomElemGeometryAccess::GetCells(const Element& viewer, Objects& found) {
  QORListPtrQORBrpScope scopes;
  QORListPtrQORBrpObject nodes;
  GetNodes(viewer, scopes, nodes);
  for (QORBrpObject* node : nodes)
    for (int i = 1; i <= node->GetNbAssociatedObjects(); ++i)
      if (QORCell_var cell = node->GetAssociatedObject(i)) found.Append(cell);
  return found.Size();
}

int QORMfGeomElemGeometryAccess::GetCells(const Keyword& keyword, const Object& reference1, const Object& reference2,
                                          const Element& viewer, Objects& found) {
  Objects selections;
  GetBReps(keyword, reference1, reference2, viewer, selections);
  for (QORIBRepAccess_var selection : selections)
    if (selection) found.Append(selection->GetSelectingCell());
  return found.Size();
}
