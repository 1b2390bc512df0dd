#pragma once
// Points along a curve, close enough for a spline through them to follow it.
#include <vector>

#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"
#include "geometry/QORCurve.h"

namespace qor {
struct Repartition {
  double sag;                        // the most that curve and derivative may leave the chord between two samples
  double smallestStep, largestStep;  // of the parameter; the smallest one goes before the sag
};

struct CurveSample {
  double parameter;
  QORMathPoint point;
  QORMathVector derivative;
};

std::vector<CurveSample> SampleCurve(const QORCurve_var& curve, const QORCrvLimits& range, const Repartition&);
}  // namespace qor
