#pragma once
#include "features/QORISpecObject.h"

// The faces, edges and vertices that a shape brought into the result of another one, the one that is drawn.
QORListValQORBaseUnknown_var ListContributedCells(const QORBaseUnknown_var& shape, const QORISpecObject_var& drawn);
