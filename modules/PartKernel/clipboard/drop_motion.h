#pragma once
// How a shape would lie where it is dropped: whoever knows its sketch tells, and the preview of the drag asks.
#include <functional>
#include <optional>

#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

// What a drop does to the form of a shape with that middle. Empty without a sketch, and where no plane is pointed at.
using DropMotion = std::function<std::optional<QORMathTransformation>(
    const QORISpecObject_var& shape, const QORMathPoint& middle, const QORPathElement& pointed)>;
DropMotion& GetDropMotion();

// The middle of what people took, which is to stay under the mouse: of several holes of one shape that is one of them,
// else all of the form, whose middle is given.
using TakenMiddle = std::function<QORMathPoint(const QORISpecObject_var& shape, const QORMathPoint& middle)>;
TakenMiddle& GetTakenMiddle();
