#pragma once
// An infinite line with a parameter: P(t) = origin + t * scale * direction.
#include "NumKit/QORMathCurve.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"

class QORMathBox;

class QORMathLine : public QORMathCurve {
 public:
  QORMathLine() = default;                                     // the x axis
  QORMathLine(const QORMathPoint& p, const QORMathVector& v);  // P(1) = p + v. Raises NulValue

  QORMathLine(const QORMathPoint& p, const QORMathPoint& q) : QORMathLine(p, q - p) {}

  const char* IsA() const override { return "QORMathLine"; }

  QORMathPoint GetOrigin() const { return origin; }

  void GetOrigin(QORMathPoint& out) const { out = origin; }

  QORMathDirection GetDirection() const { return direction; }

  void GetDirection(QORMathVector& out) const { out = direction; }

  double GetScale() const { return scale; }

  double GetLength() const { return scale; }

  QORMathPoint EvalPoint(double t) const { return origin + t * scale * direction; }

  void EvalPoint(double t, QORMathPoint& out) const { out = EvalPoint(t); }

  void SetOrigin(const QORMathPoint& value) { origin = value; }

  void SetDirection(const QORMathDirection& value) { direction = value; }  // keeps the scale

  // These three raise NulValue, else they answer true.
  bool SetDirection(const QORMathVector& value);  // its length becomes the scale
  bool SetScale(double value);                    // a negative one reverses the direction

  bool SetLength(double value) { return SetScale(value); }

  void ReverseDirection();  // runs from P(1) to P(0)

  void Project(const QORMathPoint& p, QORMathPoint& projection) const {
    projection = origin + (p - origin) * direction * direction;
  }

  void Project(const QORMathPoint& p, double& t) const { t = (p - origin) * direction / scale; }

  // Parameter of the point of the range nearest to p; answers whether p is there, 1 or 0.
  int GetParam(const QORMathPoint& p, double* t, double tolerance, double tmin, double tmax) const;

  double DistanceTo(const QORMathPoint& p) const { return (direction ^ (origin - p)).Norm(); }

  // Parameters of the closest points. The diagnostic is 1, for parallel lines 0, for the same line 2.
  double DistanceTo(const QORMathLine& other, double& tOther, double& tThis, int& diagnostic) const;
  // 1 when the lines come closer than the tolerance within both ranges, else 0, as for parallel lines.
  int Intersect(const QORMathLine& other, double otherMin, double otherMax, double thisMin, double thisMax,
                double tolerance, double& tOther, double& tThis) const;
  int Cross(const QORMathBox&) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  // The same points for the same parameters.
  friend bool operator==(const QORMathLine& a, const QORMathLine& b) {
    return a.origin == b.origin && a.EvalPoint(1) == b.EvalPoint(1);
  }

 private:
  QORMathVector direction{1, 0, 0};
  QORMathPoint origin;
  double scale = 1;
};

double Distance(const QORMathPoint&, const QORMathLine&);
double Distance(const QORMathLine& l1, const QORMathLine& l2, double& t1, double& t2, long& diagnostic);
QORMathPoint Projection(const QORMathPoint&, const QORMathLine&);
void Projection(const QORMathPoint&, const QORMathLine&, double& t);
int Intersect(const QORMathLine& l1, const QORMathLine& l2, double l1Min, double l1Max, double l2Min, double l2Max,
              double tolerance, double& t1, double& t2);
