#pragma once
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"

namespace neighbours {
// The edges that a selection stands for in the result of a feature; of a face all around it. Raises an error when they
// are gone.
QORListValQORCell_var ResolveEdges(const QORIMfBRep_var& selection, const QORIGeometricalElement_var& result);
}  // namespace neighbours
