#pragma once
// What people draw on a chamfer goes along with its edge, however long that is, and with the shape that the edge is of.
#include "features/QORISpecObject.h"
#include "geometry/QORBodyOperations.h"

namespace neighbours {
// From where the flat faces of a chamfer or fillet count, while that is built. Those of earlier documents stay as they
// were.
qor::PlaneOfSource PlanesOfDressUp(const QORISpecObject_var& dressUp);
}  // namespace neighbours
