#pragma once
// What a person has selected, as inputs of shapes.
#include "neighbours/commands/shapes.h"

class QORCSO;
class QORPathElement;

namespace neighbours {
bool Suits(const ShapeKind& kind, QORPathElement& path);
bool HasInputs(const ShapeKind& kind, QORCSO& selection);
// Names of those selected objects that suit the kind, for its panel.
QORUnicodeString DescribeInputs(const ShapeKind& kind, QORCSO& selection);
bool IsSketchOnFace(const ShapeKind& kind, QORCSO& selection);
// Faces and edges become features, which belong to the shape afterwards. Raises an error when something is missing.
ShapeInputs TakeInputs(const ShapeKind& kind, QORCSO& selection, const QORISpecObject_var& part);
}  // namespace neighbours
