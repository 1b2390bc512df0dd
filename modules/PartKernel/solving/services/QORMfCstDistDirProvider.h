#pragma once
// The vector between two elements and its angle to a direction: a distance along a direction is the distance between
// the elements, shortened by the cosine of that angle.
#include "NumKit/QORMathVector.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"

class QORMathLine;
class QORMathPoint;
struct DirectedElement;

class QORMfCstDistDirProvider {
 public:
  // Null when the kinds tell no vector. The elements must be of their kinds; the second may be empty.
  static QORMathVector GetVectorFromGeometry(const QORBaseUnknown_var& element1, QORFeatureType kind1,
                                             const QORBaseUnknown_var& element2, QORFeatureType kind2);
  static double GetDirectedAngle(const QORMathVector& vector, const QORBaseUnknown_var& direction);  // in degrees

 private:
  static QORMathVector VectorBetween(const DirectedElement& element1, const DirectedElement& element2);
  static QORMathVector ProjectPointOnLine(const QORMathPoint& point, const QORMathLine& line);  // from the point
};
