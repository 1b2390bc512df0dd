// Edges named as the meeting of two shapes: where cells of the one touch cells of the other.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORCell.h"

using Utils = QORMfBRepUtils;

// What became of a node of the shape lies in the scope under another one.
static bool ComesFrom(QORBrpObject* node, const QORIGeometricalElement_var& shape) {
  MfAssert(shape->GetScope(), "scope");  // without a result, ancestors anywhere would count
  QORIBRepAccess_var access = Utils::AsBRepAccess(node);
  QORListPtrQORIBRepAccess ancestors;
  if (access) ancestors = access->ListAncestorAccesses(shape, 0);
  for (QORIBRepAccess* ancestor : ancestors) ancestor->Release();
  return ancestors.Size() || QORMfBRepResolve::IsInScope(node, shape->GetScope());
}

void QORMfBRepResolve::ResolveGNIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                             QORBrpScope* scope, Nodes& nodes1, Nodes& nodes2) {
  QORIGeometricalElement_var element1 = shape1, element2 = shape2;
  MfAssert(element1, "!!scopeAccess1");
  MfAssert(element2, "!!scopeAccess2");
  MfAssert(scope, "scope");
  for (int i = 1; i <= scope->Size(); ++i) {
    QORBrpObject* node = scope->GetNode(i);
    bool from1 = ComesFrom(node, element1), from2 = ComesFrom(node, element2);
    if (from1 != from2) (from1 ? nodes1 : nodes2).Append(node);
  }
  nodes1.RemoveDuplicates();
  nodes2.RemoveDuplicates();
}

// Where cells of the two nodes meet, each cell of the first one with all of the second.
static QORListValQORCell_var Meetings(QORBrpObject* node1, QORBrpObject* node2) {
  QORListValQORCell_var meetings;
  for (int i = 1; i <= node1->GetNbAssociatedObjects(); ++i)
    for (int j = 1; j <= node2->GetNbAssociatedObjects(); ++j) {
      QORCell_var cell1 = node1->GetAssociatedObject(i), cell2 = node2->GetAssociatedObject(j);
      QORCell_var shared = cell1 && cell2 ? QORMfTopoServices::GetCellIntersection(cell1, cell2) : nullptr;
      if (shared) meetings.Append(shared);
    }
  return meetings;
}

template <class Work>
static int ForEachPair(QORMfBRepResolve::Nodes& nodes1, QORMfBRepResolve::Nodes& nodes2,
                       QORMfBRepResolve::Objects& found, Work&& work) {
  for (QORBrpObject* node1 : nodes1)
    for (QORBrpObject* node2 : nodes2) work(node1, node2);
  found.RemoveDuplicates();
  return found.Size();
}

int QORMfBRepResolve::GetCellsIntersection(QORBrpObject* node1, QORBrpObject* node2, Objects& cells) {
  QORListValQORCell_var meetings = Meetings(node1, node2);
  for (auto& cell : meetings) cells.Append(cell);
  return meetings.Size();
}

int QORMfBRepResolve::GetCellsIntersection(Nodes& nodes1, Nodes& nodes2, Objects& cells) {
  return ForEachPair(nodes1, nodes2, cells,
                     [&](auto* node1, auto* node2) { GetCellsIntersection(node1, node2, cells); });
}

int QORMfBRepResolve::GetBRepsIntersection(QORBrpObject* node1, QORBrpObject* node2, QORBrpScope* scope,
                                           Objects& accesses) {
  QORListValQORCell_var meetings = Meetings(node1, node2);
  if (!meetings.Size()) return 0;
  accesses.Append(Utils::GetBRepAccessFromNodes(meetings[1], nullptr, {node1, node2}, scope, ElementType::Edge));
  return 1;
}

int QORMfBRepResolve::GetBRepsIntersection(Nodes& nodes1, Nodes& nodes2, QORBrpScope* scope, Objects& accesses) {
  return ForEachPair(nodes1, nodes2, accesses,
                     [&](auto* node1, auto* node2) { GetBRepsIntersection(node1, node2, scope, accesses); });
}

// selection: 1 or 2 the face of that shape, 0 both
int QORMfBRepResolve::GetNodesIntersection(QORBrpObject* node1, QORBrpObject* node2, QORBrpScope* scope, int selection,
                                           Objects& accesses) {
  if (selection < 0 || selection > 2 || !Meetings(node1, node2).Size()) return 0;
  if (selection != 2) accesses.Append(Utils::GetNodeBRepAccess(node1, scope, ElementType::Face));
  if (selection != 1) accesses.Append(Utils::GetNodeBRepAccess(node2, scope, ElementType::Face));
  return 1;
}

int QORMfBRepResolve::GetNodesIntersection(Nodes& nodes1, Nodes& nodes2, QORBrpScope* scope, int selection,
                                           Objects& accesses) {
  return ForEachPair(nodes1, nodes2, accesses,
                     [&](auto* node1, auto* node2) { GetNodesIntersection(node1, node2, scope, selection, accesses); });
}
