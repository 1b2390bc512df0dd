#pragma once
#include "NumKit/QORMathPoint.h"
#include "geometry/QORCrvParam.h"
#include "geometry/QORSurParam.h"
#include "geometry/operators/QORGeoOperator.h"

// The shortest way between two objects, which are called 1 and 2: points, curves, surfaces, bodies or cells.
class QORDistanceMin : public QORGeoOperator {
 public:
  QORDistanceMin(const QORGeometry_var& first, const QORGeometry_var& second) : sides{{first}, {second}} {}

  void setLimits(int which, const QORCrvLimits& limits) { sides[which - 1].limits = limits; }  // of a curve, before Run

  double distance() {
    Run();
    return nearest;
  }

  QORMathPoint point(int which) { return Reached(which).point; }

  double curveParameter(int which) { return Reached(which).onCurve; }

  QORSurParam surfaceParameter(int which) { return Reached(which).onSurface; }

 protected:
  struct Side {
    QORGeometry_var geometry;
    QORCrvLimits limits{};
    QORMathPoint point{};
    double onCurve = 0;
    QORSurParam onSurface{};
    QORCell_var cell{};
  };

  const Side& Reached(int which) {
    Run();
    return sides[which - 1];
  }

 private:
  void perform() override;

  Side sides[2];
  double nearest = 0;
};

double DistanceTo(const QORMathPoint& point, const QORGeometry_var& geometry);  // infinite when that is gone

QORDistanceMin* CreateDistanceMin(const QORGeoFactory_var& factory, const QORGeometry_var& first,
                                  const QORGeometry_var& second, int = 1, int = 0);
QORDistanceMin* QORDynCreateDistanceMin(const QORGeoFactory_var& factory, const QORGeometry_var& first,
                                        const QORGeometry_var& second, int = 1);
