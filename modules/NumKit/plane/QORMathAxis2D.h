#pragma once
// An orthonormal axis system of the plane, right- or left-handed.
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2D.h"

class QORMathAxis2D {
 public:
  constexpr QORMathAxis2D() = default;
  // The first direction is kept, the second one turned to its side; parallel ones leave both null.
  QORMathAxis2D(const QORMathPoint2D& origin, const QORMathVector2D& first, const QORMathVector2D& second);

  QORMathPoint2D GetOrigin() const { return origin; }

  QORMathDirection2D GetFirstDirection() const { return QORMathDirection2D(first); }

  QORMathDirection2D GetSecondDirection() const { return QORMathDirection2D(second); }

  void GetOrigin(QORMathPoint2D& out) const { out = origin; }

  void GetFirstDirection(QORMathVector2D& out) const { out = first; }

  void GetSecondDirection(QORMathVector2D& out) const { out = second; }

  void GetDirections(QORMathVector2D& one, QORMathVector2D& two) const {
    one = first;
    two = second;
  }

  void SetOrigin(const QORMathPoint2D& point) { origin = point; }

  int SetDirections(const QORMathVector2D& one, const QORMathVector2D& two);  // 0: parallel, nothing changed
  void Dump(std::ostream* stream = nullptr) const;

 private:
  QORMathVector2D first{1, 0}, second{0, 1};
  QORMathPoint2D origin;
};
