#pragma once
// What one action took along, and whom it leaves incomplete, is told together once that is over. After a failure all is
// there again.
#include "features/QORISpecObject.h"

namespace neighbours {
void NoteLoss(const QORISpecObject_var& constraint, bool isAlong);  // with its component
void NoteJointsOf(const QORISpecObject_var& component);             // that goes

// Constraints or joints, from wherever the component is shown.
QORListValQORBaseUnknown_var ListLeadingTo(const QORISpecObject_var& component, const char* kind);
}  // namespace neighbours
