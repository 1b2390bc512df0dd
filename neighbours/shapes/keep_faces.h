#pragma once
// What stands on a swept shape stays where it is when another sketch becomes its profile. It counts from the planes of
// the faces and finds these by their names, and both come from the sketch.
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"

namespace neighbours {
QORMathPlane PlaneOfFaces(const QORISpecObject_var& shape);  // in the profile's plane: all faces are placed by it
// Their outline moved as a whole in that way within the sketch, and what stands on them goes along.
void MoveFaces(const QORISpecObject_var& sketch, const QORMathTransformation& motion);
// Before the sketch becomes the profile. Walls that it draws in the same place are called as the former ones were.
void KeepFaces(const QORISpecObject_var& shape, const QORISpecObject_var& sketch);
}  // namespace neighbours
