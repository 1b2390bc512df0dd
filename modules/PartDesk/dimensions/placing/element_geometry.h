#pragma once
// What dimensions need to know of the elements that a constraint binds, all in the frame of the viewer.
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPointf.h"
#include "NumKit/QORMathVectorf.h"
#include "system/component.h"

namespace qor {
struct ElementGeometry {
  enum Kind { None, Circle, Ellipse, Point, Line, Plane, Surface, SketchCurve, Displayed };  // the last: where it shows

  Kind kind = None;
  QORMathPoint first, second, centre;
  QORMathDirection normal, direction;
  QORMathPlane plane;
  bool bounded = false, closed = false, onSketch = false;

  bool IsPoint() const { return kind == Point || kind == Displayed; }
};

ElementGeometry ReadElement(const QORBaseUnknown_var& element);
bool IsSketchDirection(const QORBaseUnknown_var& element);  // a direction of the axis system of a sketch

// Where two lines come closest: the parameter on the first and the distance. False: they are parallel.
bool FindClosestApproach(const QORMathPointf& p1, const QORMathVectorf& d1, const QORMathPointf& p2,
                         const QORMathVectorf& d2, float& parameter, float& distance);
}  // namespace qor
