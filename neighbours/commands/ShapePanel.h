#pragma once
#include "neighbours/commands/shapes.h"

class QORCommand;

namespace neighbours {
// A small panel that makes a shape from what is selected, or edits one that is there.
QORCommand* NewShapePanel(const ShapeKind& kind, const QORISpecObject_var& edited = nullptr);
}  // namespace neighbours
