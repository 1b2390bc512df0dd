#pragma once
// A line of the plane: the parameter t stands for the point origin + scale t direction.
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"

class QORMathLine2D {
 public:
  constexpr QORMathLine2D() = default;
  QORMathLine2D(const QORMathPoint2D& origin, const QORMathDirection2D& direction);  // scale 1
  // The length becomes the scale; a null one raises an error.
  QORMathLine2D(const QORMathPoint2D& origin, const QORMathVector2D& vector);
  QORMathLine2D(const QORMathPoint2D& from, const QORMathPoint2D& to);

  QORMathPoint2D GetOrigin() const { return origin; }

  void GetOrigin(QORMathPoint2D& out) const { out = origin; }

  QORMathDirection2D GetDirection() const { return QORMathDirection2D(direction); }

  void GetDirection(QORMathVector2D& out) const { out = direction; }

  double GetScale() const { return scale; }

  double GetLength() const { return scale; }

  QORMathPoint2D EvalPoint(double t) const { return origin + scale * t * direction; }

  void EvalPoint(double t, QORMathPoint2D& out) const { out = EvalPoint(t); }

  void SetOrigin(const QORMathPoint2D& point) { origin = point; }

  void SetDirection(const QORMathDirection2D& unit) { direction = 1 * unit; }

  int SetDirection(const QORMathVector2D& vector);  // raises an error when it is null
  int SetScale(double value);                       // a negative one turns the line round; 0: refused, nearly null
  int SetLength(double value);                      // as SetScale, but raises an error

  // 1: one point, with its parameters on the other line and on this one; 2: the same line; 0: parallel ones.
  int Intersect(const QORMathLine2D& other, double& onOther, double& onThis) const;

  double DistanceTo(const QORMathPoint2D& point) const { return std::abs((origin - point) ^ direction); }

  void Project(const QORMathPoint2D& point, double& t) const { t = (point - origin) * direction / scale; }

  void Dump(std::ostream* stream = nullptr) const;

 private:
  QORMathVector2D direction{1, 0};
  QORMathPoint2D origin;
  double scale = 1;
};

int Intersect(const QORMathLine2D& first, const QORMathLine2D& second, double& onFirst, double& onSecond);

inline double Distance(const QORMathPoint2D& point, const QORMathLine2D& line) { return line.DistanceTo(point); }

inline void Projection(const QORMathPoint2D& point, const QORMathLine2D& line, double& t) { line.Project(point, t); }

QORMathPoint2D Projection(const QORMathPoint2D& point, const QORMathLine2D& line);
