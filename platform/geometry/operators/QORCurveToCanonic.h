#pragma once
#include "geometry/QORCrvParam.h"
#include "geometry/QORPoint.h"
#include "geometry/operators/QORGeoOperator.h"

// The line or circle that a piece of a curve is within the resolution of its container.
class QORCurveToCanonic : public QORGeoOperator {
 public:
  QORCurveToCanonic(const QORGeoFactory_var& factory, const QORCurve_var& curve, const QORCrvLimits& limits)
      : factory(factory), curve(curve), limits(limits) {}

  // A new object, empty when it is neither.
  QORCurve_var GetResult() {
    Run();
    return result;
  }

 protected:
  void perform() override;

 private:
  QORGeoFactory_var factory;
  QORCurve_var curve, result;
  QORCrvLimits limits;
};

// The piece lies between the two points, or between the limits when they are given.
QORCurveToCanonic* CreateCurveToCanonic(const QORGeoFactory_var& factory, const QORCurve_var& curve,
                                        const QORPoint_var& start, const QORPoint_var& end,
                                        const QORCrvLimits* limits = nullptr, int = 0);
