#include "neighbours/shapes/resolve_edges.h"

#include "features/QORISpecObject.h"
#include "geometry/QORCell.h"
#include "neighbours/build_step.h"

QORListValQORCell_var neighbours::ResolveEdges(const QORIMfBRep_var& selection,
                                               const QORIGeometricalElement_var& result) {
  QORListPtrQORCell cells;
  UseSelected(selection, [&] { cells = selection->ListCells(result); });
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
