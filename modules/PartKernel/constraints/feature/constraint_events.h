#pragma once
// Tells the container of a constraint, and the constraint's display, what became of it.
#include "PartKernel/interfaces/QORICst.h"

void TellConstraintModified(const QORICst_var& constraint);
void TellConstraintDeleted(const QORICst_var& constraint);
