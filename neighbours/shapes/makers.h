#pragma once
// From which features the faces of a solid come.
#include <set>

#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCell.h"

namespace neighbours {
// The numbers of all that made the faces at an edge or corner, or what these were made from.
std::set<int> MakersBeside(const QORCell_var& cell, const QORIGeometricalElement_var& solid);
// The body as it is after the shape; nothing when one of both has changed since that was built.
QORIGeometricalElement_var SolidAfter(const QORISpecObject_var& shape);
// Whether what the shape made meets that face.
bool Reaches(const QORISpecObject_var& shape, const QORIMfBRep_var& face);
}  // namespace neighbours
