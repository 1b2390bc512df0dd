#include "PartKernel/selection/selector_answers.h"
#include "PartKernel/errors/mf_assert.h"

#include "PartKernel/errors/QORMfErrors.h"
#include "naming/QORBrpGraph.h"

QORBrpGraph* GraphOf(QORBrpScope* scope) {
  QORBrpGraph* graph = scope ? scope->GetGraph() : nullptr;
  if (!graph) MfRefuse("scope not in graph");
  return graph;
}

QORListValQORBaseUnknown_var FindCells(QORReportSelect* selector, QORBrpScope* scope) {
  std::unique_ptr<QORListValQORBaseUnknown_var> cells(selector->GetBrep(scope, scope->GetGraph()));
  if (!cells) return {};
  TraceResolved("cells", *cells);
  return *cells;
}

QORListValQORBaseUnknown_var AskForCells(QORReportSelect* selector, QORBrpScope* scope) {
  GraphOf(scope);
  QORListValQORBaseUnknown_var cells;
  Ask("cells", selector, scope, [&] { cells = FindCells(selector, scope); });
  return cells;
}

void SelectedNodes::Find(QORReportSelect* selector, QORBrpScope* scope) {
  QORRawCollint* groups = nullptr;
  nodes.reset(selector->GetRsurNodes(scope, groups));
  cards.reset(groups);
}

SelectedNodes AskForNodes(QORReportSelect* selector, QORBrpScope* scope) {
  SelectedNodes found;
  Ask("nodes", selector, scope, [&] { found.Find(selector, scope); });
  if (found.nodes) TraceResolved("nodes", *found.nodes);
  return found;
}

const QORRawCollint& SelectedNodes::Cards() const {
  if (!cards) MfRefuse("CardList doesn t exist");
  if (!cards->Size()) MfRefuse("invalid CardList");
  return *cards;
}

int SelectedNodes::CountElements() const {
  int count = Cards()[1], nodesOfEach = Cards().Size();
  bool isEdge = nodesOfEach == 2;
  for (int other : *cards)
    if (other != count)
      MfRefuse(isEdge ? "CardList(1)!=CardList1(2) for this edge label"
                      : "CardList(i)!=CardList1(i+1) for this vertex label");
  if (!count && nodesOfEach > 1) MfRefuse(isEdge ? "no edge found for this label" : "no vertex found for this label");
  if (nodes->Size() != count * nodesOfEach) MfRefuse("invalid CardList");
  return count;
}

QORListPtrQORBrpObject SelectedNodes::Around(int element) const {
  QORListPtrQORBrpObject around;
  for (int i = element; i <= nodes->Size(); i += (*cards)[1]) around.Append((*nodes)[i]);
  return around;
}
