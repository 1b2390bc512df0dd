#pragma once
#include "geometry/QORCurve.h"
#include "geometry/operators/QORGeoOperator.h"

// Lengths along a curve.
class QORMassProperties1D : public QORGeoOperator {
 public:
  explicit QORMassProperties1D(const QORCurve_var& curve) : curve(curve) {}

  double GetLengthFromParams(double from, double to);      // never negative
  double GetParamFromLength(double length, double start);  // a negative length leads towards lower parameters

 protected:
  void perform() override {}

 private:
  QORCurve_var curve;
};

QORMassProperties1D* QORDynCreateMassProperties1D(const QORCurve_var& curve);
