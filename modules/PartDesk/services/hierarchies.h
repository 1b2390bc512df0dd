#pragma once
// The hierarchy that displays follow, as QORIVisuHierarchy tells it.
#include "features/QORISpecObject.h"
#include "system/lists.h"

QORISpecObject_var GetVisuFather(const QORBaseUnknown_var& object);  // the first one; empty for none
QORListValQORISpecObject_var ListVisuChildren(const QORBaseUnknown_var& object);

// A sketch shows its constraints by itself, while somebody works in it or in the shape made from it.
bool IsInSketch(QORISpecObject_var feature);
