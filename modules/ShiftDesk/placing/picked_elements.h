#pragma once
// What two agents hold of points, lines and planes, and the motion that lays the first onto the second.
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

struct PickedElement {
  QORPoint_var point;  // one of the three, or none
  QORLine_var line;
  QORPlane_var plane;

  PickedElement() = default;
  explicit PickedElement(const QORBaseUnknown_var& picked);

  const char* Kind() const { return point ? "point" : line ? "line" : plane ? "plane" : nullptr; }
};

// Null when one of them is missing; the elements stay as they are turned.
QORMathVector TranslationOnto(const PickedElement& first, const PickedElement& second);
// Turns first where that is needed.
QORMathTransformation MotionOnto(const PickedElement& first, const PickedElement& second);
