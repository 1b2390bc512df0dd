#pragma once
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"

namespace neighbours {
// By the name of the attribute that holds it; a value of a constraint, and a parameter that a part has for its user, by
// its own. Empty when there is none.
QORICkeParm_var FindParameter(const QORISpecObject_var& owner, const std::string& name);
}  // namespace neighbours
