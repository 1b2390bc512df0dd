#pragma once
#include <optional>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSurParam.h"
#include "geometry/operators/QORGeoOperator.h"

// A point projected on a surface, along a direction or square to the surface.
class QORProjection : public QORGeoOperator {
 public:
  struct Solution {
    QORMathPoint point;
    QORSurParam parameter;
    double distance;
  };

  QORProjection(const QORPoint_var& point, const QORSurface_var& surface, const QORMathDirection* direction);

  // The nearest first.
  const QORListVal<Solution>& solutions() {
    Run();
    return found;
  }

 protected:
  void perform() override;

 private:
  QORPoint_var point;
  QORSurface_var surface;
  std::optional<QORMathDirection> direction;
  QORListVal<Solution> found;
};

QORProjection* QORDynCreateProjection(const QORGeoFactory_var& factory, const QORPoint_var& point,
                                      const QORSurface_var& surface, const QORMathDirection* direction = nullptr,
                                      int = 0);
