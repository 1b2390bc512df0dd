#pragma once
// Which shape of a body is worked on once another one has joined it: people see a part up to there.
#include "features/QORISpecObject.h"

// The shape can be seen at once, and what could be seen when the former feature was the current one still can.
void ShowBeside(const QORISpecObject_var& former, const QORISpecObject_var& shape);
