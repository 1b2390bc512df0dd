#pragma once
// Which constraints hold just the elements that people selected.
#include "features/QORISpecObject.h"
#include "system/lists.h"

// Those of the given ones that hold these elements and nothing else. The first two may stand in either order. What only
// measures holds nothing; what is deactivated comes last. Elements may be empty from the end.
QORListValQORBaseUnknown_var FindTies(const QORListValQORISpecObject_var& constraints,
                                      const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                      const QORBaseUnknown_var& element3);
