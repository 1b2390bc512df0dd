#pragma once
#include "NumKit/QORMathPoint.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "features/QORISpecObject.h"

namespace neighbours {
// As it comes into the shape of the sketch, or as it is now.
QORIGeometricalElement_var SolidBelow(const QORISpecObject_var& sketch);

// Where the faces of several shapes are one, the sketch goes along with the shape on whose part it is drawn.
// Answers whether that is another one than so far.
bool StandOnShapeBelow(const QORISpecObject_var& sketch);
// Dimensions have moved the drawing: the same after the update that does so, when a person wanted it.
void FollowShapeBelow(const QORISpecObject_var& sketch);

QORMathPoint PlaceOfDrawing(const QORISpecObject_var& sketch);  // its middle in space
}  // namespace neighbours
