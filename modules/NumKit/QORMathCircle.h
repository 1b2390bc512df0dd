#pragma once
// A circle with a parameter: P(t) = centre + radius * (cos a * U + sin a * V), a = scale * t + shift.
#include "NumKit/QORMathCurve.h"
#include "NumKit/QORMathPoint.h"

class QORMathLine;

class QORMathCircle : public QORMathCurve {
 public:
  QORMathCircle() = default;  // the unit circle in the plane z = 0
  // Directions that are null or not orthogonal leave directions, centre and radius null.
  QORMathCircle(const QORMathPoint& centre, const QORMathVector& u, const QORMathVector& v, double radius, double scale,
                double shift);

  const char* IsA() const override { return "QORMathCircle"; }

  void GetDirections(QORMathVector& first, QORMathVector& second) const {
    first = u;
    second = v;
  }

  void GetCenter(QORMathPoint& out) const { out = centre; }

  double GetRadius() const { return radius; }

  double GetScale() const { return scale; }

  double GetShift() const { return shift; }

  void SetScale(double value) { scale = value; }

  void SetShift(double value) { shift = value; }

  void ReverseDirection() { v = -v; }

  double ConvertParamToAngle(double t) const { return scale * t + shift; }

  QORMathPoint EvalPoint(double t) const { return PointAt(ConvertParamToAngle(t)); }

  void EvalPoint(double t, QORMathPoint& out) const { out = EvalPoint(t); }

  // False for a point on the axis of the circle, which is equally far from all its points.
  bool Project(const QORMathPoint& p, double& t) const;
  bool Project(const QORMathPoint& p, QORMathPoint& projection) const;

  // Whether p lies on the arc: the number of parameters found. Where the arc closes, both its ends answer.
  int GetParam(const QORMathPoint& p, double* t, double tolerance, double tmin, double tmax) const;

  // The number of points, at most 2, where both come closer than the tolerance within their ranges.
  int Intersect(const QORMathLine& line, double lineMin, double lineMax, double thisMin, double thisMax,
                double tolerance, double* lineParams, double* thisParams) const;
  int Intersect(const QORMathCircle& other, double otherMin, double otherMax, double thisMin, double thisMax,
                double tolerance, double* otherParams, double* thisParams) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

 private:
  QORMathPoint PointAt(double angle) const;
  double ParamFrom(double min, const QORMathPoint& p) const;  // the first one from min on that looks at p

  QORMathVector u{1, 0, 0}, v{0, 1, 0};
  QORMathPoint centre;
  double radius = 1, scale = 1, shift = 0;
};

int Intersect(const QORMathLine&, const QORMathCircle&, double lineMin, double lineMax, double circleMin,
              double circleMax, double tolerance, double* lineParams, double* circleParams);
int Intersect(const QORMathCircle& c1, const QORMathCircle& c2, double c1Min, double c1Max, double c2Min, double c2Max,
              double tolerance, double* c1Params, double* c2Params);
