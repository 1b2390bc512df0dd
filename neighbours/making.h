#pragma once
// Makes sketches and shapes where people work: at the end of the part's current body. Nothing is built yet: that is
// what an update does. Lengths are millimetres, angles radians.
//
// Faces and edges for these calls come from the container of an updated part, which answers QORIMfBRepFactory. By
// CreateFsurOnKeyword(pad, "Top", container) it gives the upper face of a pad, by CreateRedgeBetweenFaces(pad, "Top",
// nullptr, pad, "ExtrudedFrom", line, container) the edge there that a line of its sketch made.
// PartKernel/selection/face_keywords.h lists the keywords.
#include "features/QORISpecObject.h"

class QORMathPoint2D;
QOR_DECLARE(QORISketch)

namespace neighbours {
// What holds the feature behind which a person goes on: also that of a shape's own sketch.
QORISpecObject_var ToolAtWork(const QORISpecObject_var& part);

// The sketch lies on a plane or a flat face, or free in space, and begins in the middle of the face that was picked.
QORISketch_var MakeSketch(const QORISpecObject_var& part, const QORBaseUnknown_var& support = nullptr,
                          const QORBaseUnknown_var& picked = nullptr);

// About which a revolution of the sketch turns. It is no part of the outline.
QORISpecObject_var MakeAxis(const QORISpecObject_var& sketch, const QORMathPoint2D& from, const QORMathPoint2D& to);

// From the start-up "Pad", "Pocket" or "Revolution". The sketch goes below the shape, unless another one has it.
QORISpecObject_var MakeSwept(const char* startUp, const QORISpecObject_var& sketch);

// From the start-up "Chamfer" or "Fillet". The edges are B-Rep features, which go below the shape.
QORISpecObject_var MakeDressUp(const QORISpecObject_var& part, const char* startUp,
                               const QORListValQORISpecObject_var& edges);

// "Add", "Remove" or "Intersect": the current body takes the other one in.
QORISpecObject_var MakeCombination(const QORISpecObject_var& body, const char* operation);
void TakeIn(const QORISpecObject_var& operation, const QORISpecObject_var& body);  // in the place of the former one

// Their parameters: "FirstLength" and "FirstAngle" to where the normal of the sketch points, "SecondLength" and
// "SecondAngle" the other way, "Length" of a chamfer, "Radius" of a fillet. On a face the normal points out of the
// material, so a pocket goes into it by "SecondLength".
double GetParameter(const QORISpecObject_var& shape, const char* name);
void SetParameter(const QORISpecObject_var& shape, const char* name, double value);
}  // namespace neighbours
