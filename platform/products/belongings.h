#pragma once
// What belongs to something within a component, as a hyperlink does to one of its shapes.
#include "products/model.h"

namespace products {
// The component was moved out of the assembly, and is this copy now. Whatever belongs to its shapes hears of it, as
// they may be out of reach there.
void LeadBelongings(Feature& assembly, Feature& copy);
}  // namespace products
