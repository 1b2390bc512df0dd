// What a selector stands for in a scope.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/merged_faces.h"
#include "PartKernel/selection/selector_answers.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpGraph.h"

// --- Selections ---

void QORMfBRepResolve::ResolveBRep(QORReportSelect* selector, QORBrpScope* scope, Objects& accesses) {
  MfAssert(selector, "Selector != NULL");
  GraphOf(scope);
  SelectedNodes found = AskForNodes(selector, scope);
  if (!found.nodes) return;
  int count = found.CountElements();
  if (found.Cards().Size() == 1) {
    for (int i = 1; i <= count; ++i)
      if (QORBrpObject* node = (*found.nodes)[i]) {
        QORMfBRepAccessElementType type = GetBRepAccessElementType(node, selector);
        QORBrpObject* part = NamedPart(selector, node);
        accesses.Append(part == node ? QORMfBRepUtils::GetNodeBRepAccess(node, scope, type)
                                     : QORMfBRepUtils::GetBRepAccessFromNodes(node->GetAssociatedObject(1), nullptr,
                                                                              {part}, scope, type));
      }
    return;
  }

  Objects cells = AskForCells(selector, scope);
  if (cells.Size() != count)
    MfRefuse(found.Cards().Size() == 2 ? "invalid CardList for this edge" : "invalid CardList for this vertex");
  for (int i = 1; i <= count; ++i) {
    Nodes around = found.Around(i);
    QORCell_var cell = cells[i];
    if (cell && !around.Locate(nullptr))
      accesses.Append(QORMfBRepUtils::GetBRepAccessFromNodes(cell, nullptr, around, scope,
                                                             GetBRepAccessElementType(cell, selector)));
  }
}

// --- Nodes ---

void QORMfBRepResolve::ResolveBrpObject(QORReportSelect* selector, QORBrpScope* scope, int selection, Nodes& nodes) {
  constexpr int allOnce = -1;
  MfAssert(selector, "Selector != NULL");
  MfAssert(scope, "scope != NULL");
  SelectedNodes found = AskForNodes(selector, scope);
  if (!found.nodes) return;
  const QORRawCollint& cards = found.Cards();

  int first = 1, last = found.nodes->Size();
  if (cards.Size() > 1 && selection != 0 && selection != allOnce) {
    if (selection < 0 || selection > cards.Size())
      qor::Raise(cards.Size() == 2 ? new QORMfErrOutOfRange("numSur", selection, 1, 2)
                                   : new QORMfErrOutOfRange("nCard", selection, 0, cards.Size()));
    for (int group = 1; group < selection; ++group) first += cards[group];
    last = std::min(last, first + cards[selection] - 1);
  }
  for (int i = first; i <= last; ++i) {
    QORBrpObject* node = (*found.nodes)[i];
    if (node && !(selection == allOnce && nodes.Locate(node))) nodes.Append(node);
  }
}

void QORMfBRepResolve::ResolveBrpObject(QORReportSelect* selector, QORBrpScope* scope, Nodes& nodes) {
  ResolveBrpObject(selector, scope, 0, nodes);
}

void QORMfBRepResolve::ResolveUniqueBrpObject(QORReportSelect* selector, QORBrpScope* scope, Nodes& nodes) {
  ResolveBrpObject(selector, scope, -1, nodes);
}

void QORMfBRepResolve::ResolveNodes(QORReportSelect* selector, QORBrpScope* scope, int selection, Objects& accesses) {
  Nodes nodes;
  ResolveBrpObject(selector, scope, selection, nodes);
  for (QORBrpObject* node : nodes)
    accesses.Append(QORMfBRepUtils::GetNodeBRepAccess(node, scope, GetBRepAccessElementType(node, scope)));
}

void QORMfBRepResolve::ResolveNodes(QORReportSelect* selector, QORBrpScope* scope, Objects& accesses) {
  ResolveNodes(selector, scope, 0, accesses);
}

int QORMfBRepResolve::GetCard(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  SelectedNodes found = AskForNodes(selector, scope);
  if (!found.nodes) return 0;
  if (!found.cards) MfRefuse("CardList doesn t exist");
  return found.cards->Size();
}

// --- Cells ---

void QORMfBRepResolve::Resolve(QORReportSelect* selector, QORBrpScope* scope, Objects& cells) {
  MfAssert(selector, "Selector");
  for (const QORBaseUnknown_var& cell : AskForCells(selector, scope))
    if (cell) cells.Append(cell);
}

// What the selector gave, appended as it is.
template <class List>
static void AppendAll(const char* caption, const std::unique_ptr<List>& given, List& list) {
  if (!given) return;
  TraceResolved(caption, *given);
  list.Append(*given);
}

void QORMfBRepResolve::Resolve(QORReportSelect* selector, QORBrpScope* scope, Objects& cells, Nodes& nodes,
                               QORRawCollint& cards, QORRawCollint& orientations) {
  MfAssert(selector, "Selector");
  QORBrpGraph* graph = GraphOf(scope);
  std::unique_ptr<Objects> foundCells;
  std::unique_ptr<QORRawCollint> foundOrientations;
  SelectedNodes found;
  Ask("cells+orients+nodes", selector, scope, [&] {
    foundCells.reset(selector->GetBrep(scope, graph));
    foundOrientations.reset(selector->GetOrientations(nullptr));  // of the cells just found
    found.Find(selector, scope);
  });
  AppendAll("cells", foundCells, cells);
  AppendAll("orients", foundOrientations, orientations);
  AppendAll("nodes", found.nodes, nodes);
  if (found.cards) cards.Append(*found.cards);
}

int QORMfBRepResolve::IsSolvable(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  GraphOf(scope);
  return IsAnswered("cells", selector, scope, [&] { FindCells(selector, scope); });
}

// --- Intersections of two shapes ---

namespace {
struct Intersection {
  Intersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2, QORBrpScope* scope) {
    QORMfBRepResolve::ResolveGNIntersection(shape1, shape2, scope, nodes1, nodes2);
  }

  QORMfBRepResolve::Nodes nodes1, nodes2;
};
}  // namespace

void QORMfBRepResolve::ResolveIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                           QORBrpScope* scope, Objects& cells) {
  Intersection found(shape1, shape2, scope);
  GetCellsIntersection(found.nodes1, found.nodes2, cells);
}

void QORMfBRepResolve::ResolveNodesIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                                QORBrpScope* scope, int selection, Objects& accesses) {
  Intersection found(shape1, shape2, scope);
  GetNodesIntersection(found.nodes1, found.nodes2, scope, selection, accesses);
}

void QORMfBRepResolve::ResolveNodesIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                                QORBrpScope* scope, Objects& accesses) {
  ResolveNodesIntersection(shape1, shape2, scope, 0, accesses);
}

void QORMfBRepResolve::ResolveBRepIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                               QORBrpScope* scope, Objects& accesses) {
  Intersection found(shape1, shape2, scope);
  GetBRepsIntersection(found.nodes1, found.nodes2, scope, accesses);
}

int QORMfBRepResolve::IsSolvableIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                             QORBrpScope* scope) {
  Objects cells;
  ResolveIntersection(shape1, shape2, scope, cells);  // what cannot be solved is an error
  return 1;
}
