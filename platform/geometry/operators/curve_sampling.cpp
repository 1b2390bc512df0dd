#include "geometry/curve_sampling.h"

#include "geometry/QORCrvEvalLocal.h"
#include "geometry/errors.h"

namespace qor {
static CurveSample SampleAt(const QORCurve_var& curve, double parameter) {
  QORCrvEvalLocal local;
  curve->evaluate(EvalPoint | EvalFirstDerivative, parameter, local);
  return {parameter, local.point, local.firstDerivative};
}

static double SagOf(const CurveSample& from, const CurveSample& middle, const CurveSample& to) {
  QORMathVector ofCurve = (middle.point - from.point) - (to.point - from.point) * 0.5;
  QORMathVector ofDerivative = middle.derivative - (from.derivative + to.derivative) * 0.5;
  return std::max(ofCurve.Norm(), ofDerivative.Norm());
}

std::vector<CurveSample> SampleCurve(const QORCurve_var& curve, const QORCrvLimits& range, const Repartition& rule) {
  double width = range.high - range.low;
  if (!(width > 0 && rule.largestStep > 0 && rule.smallestStep > 0)) RaiseInput("No range to take samples from");
  int steps = int(std::ceil(width / rule.largestStep - 1e-9));
  std::vector<CurveSample> samples{SampleAt(curve, range.low)};
  for (int i = 1; i <= steps; ++i) {
    // A stretch is halved again and again, its first half first.
    std::vector<CurveSample> ends{SampleAt(curve, range.low + i * width / steps)};
    while (!ends.empty()) {
      double half = (ends.back().parameter - samples.back().parameter) / 2;
      CurveSample middle = SampleAt(curve, samples.back().parameter + half);
      if (half >= rule.smallestStep && SagOf(samples.back(), middle, ends.back()) > rule.sag) {
        ends.push_back(middle);
      } else {
        samples.push_back(ends.back());
        ends.pop_back();
      }
    }
  }
  return samples;
}
}  // namespace qor
