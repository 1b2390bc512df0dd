#pragma once
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

namespace neighbours {
// The edges of the body that a feature stands for which keeps a selection. Raises an error when they are gone.
QORListValQORCell_var ResolveEdges(const QORISpecObject_var& selection, const QORBody_var& body);
}  // namespace neighbours
