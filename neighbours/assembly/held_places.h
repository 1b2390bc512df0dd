#pragma once
// On each component of an assembly: where it was when all constraints held last. People may lay it aside today and
// update tomorrow.
#include <optional>

#include "products/model.h"

namespace neighbours {
void NoteHeldPlaces(products::Feature& reference);  // as all constraints hold now

// How the component comes back from where somebody laid it aside; empty when it lies where it was held.
std::optional<QORMathTransformation> FindWayBack(products::Feature& component);
}  // namespace neighbours
