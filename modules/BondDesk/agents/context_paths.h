#pragma once
// A part can be a copy that is used in several assemblies, its contexts, and edited in one of them. What people pick
// there must belong to a context of the copy, and is imported as seen from that context.
#include "features/paths/QORPathElement.h"

// Whether the selected element may be used in the edited part. The level is the number of the context in which it was
// found, 0 when none had to be searched.
unsigned char IsValidElemForCtx(const QORPathElement* edited, const QORPathElement* selected, int& level);

// Appends the selected path as the context of that level sees it; otherwise E_FAIL, and nothing is appended.
HRESULT TranslatePathFromInstanceToRefCtx(const QORPathElement* edited, const QORPathElement* selected, int level,
                                          QORPathElement* output);
