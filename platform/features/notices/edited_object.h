#pragma once
// What the user is editing: a sketch, a body, the whole part. Models that must hold still meanwhile ask for it; the
// library of editors enters who knows. Programs without editors edit nothing.
//
// Copies that remember where in an assembly they were taken from ask for the selection in the same way.
#include "system/component.h"
#include "system/lists.h"

namespace qor {
QORBaseUnknown_var GetEditedObject();
void EnterEditedObject(QORBaseUnknown_var (*give)());

// Mostly paths, in the order of selecting; without a selection the path to what is edited.
QORListValQORBaseUnknown_var GetSelection();
void EnterSelection(QORListValQORBaseUnknown_var (*give)());
}  // namespace qor
