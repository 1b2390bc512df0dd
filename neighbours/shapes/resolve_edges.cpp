#include "neighbours/shapes/resolve_edges.h"

#include "PartKernel/selection/lost_elements.h"
#include "geometry/QORCell.h"
#include "naming/QORReportErrors.h"
#include "neighbours/build_step.h"

QORListValQORCell_var neighbours::ResolveEdges(const QORIMfBRep_var& selection,
                                               const QORIGeometricalElement_var& result) {
  QORListPtrQORCell cells;
  QORError* error = qor::Guard([&] { cells = selection->ListCells(result); });
  bool isLost = error && error->IsAKindOf(QORReportConnexityError::ClassName());
  if (error && !isLost) qor::Raise(error);
  Flush(error);
  if (isLost) neighbours::Refuse(qor::TellLost(selection).c_str());
  QORListValQORCell_var edges;
  for (QORCell* owned : cells) {
    QORCell_var cell = qor::Take(owned);
    if (cell->GetDimension() == 1)
      edges.Append(cell);
    else
      edges.Append(cell->boundary());
  }
  return edges;
}
