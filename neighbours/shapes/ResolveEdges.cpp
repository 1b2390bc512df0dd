#include "neighbours/shapes/ResolveEdges.h"

#include <memory>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportSelect.h"
#include "neighbours/BuildStep.h"

QORListValQORCell_var neighbours::ResolveEdges(const QORISpecObject_var& selection, const QORBody_var& body) {
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(selection));
  QORBrpGraph* graph = QORMfFindBrpGraph(QORIPrtContainer_var(selection->GetFeatContainer())->GetBRepContainer());
  if (!selector || !graph) Refuse("A selected edge cannot be read.");
  std::unique_ptr<QORListValQORBaseUnknown_var> found(selector->GetBrep(graph->FindScopeAssociatedTo(body), graph));
  QORListValQORCell_var edges;
  for (const QORCell_var cell : *found)
    if (cell->GetDimension() == 1) edges.Append(cell);
  return edges;
}
