#pragma once
// A vector that every operation of its own keeps at unit length; out of nothing it becomes (1, 0, 0).
#include "NumKit/QORMathVector.h"

class QORMathDirection : public QORMathVector {
 public:
  constexpr QORMathDirection() : QORMathVector(1, 0, 0) {}

  constexpr QORMathDirection(double x, double y, double z) { SetCoord(x, y, z); }

  constexpr QORMathDirection(const QORMathVector& v) : QORMathVector(v) { Divide(); }

  constexpr void SetCoord(double x, double y, double z) {
    QORMathVector::SetCoord(x, y, z);
    if (QORMathVector::SquareNorm() != 1) Divide();
  }

  constexpr void SetCoord(const double* coords) { SetCoord(coords[0], coords[1], coords[2]); }

  constexpr void SetX(double value) { *this = QORMathVector(value, GetY(), GetZ()); }

  constexpr void SetY(double value) { *this = QORMathVector(GetX(), value, GetZ()); }

  constexpr void SetZ(double value) { *this = QORMathVector(GetX(), GetY(), value); }

  void SetSphericalCoord(double rho, double theta, double phi);  // the length rho says nothing about a direction
  void SetCylindricalCoord(double r, double theta, double height);

  constexpr double Norm() const { return 1; }

  constexpr double SquareNorm() const { return 1; }

  friend constexpr QORMathDirection operator-(const QORMathDirection& d) { return {-d.GetX(), -d.GetY(), -d.GetZ()}; }

 private:
  constexpr void Divide() {
    double square = QORMathVector::SquareNorm();
    QORMathVector& self = *this;
    self = square != 0 ? self * (1 / std::sqrt(square)) : QORMathVector(1, 0, 0);
  }
};

inline constexpr QORMathDirection QORMathI(1, 0, 0), QORMathJ(0, 1, 0), QORMathK(0, 0, 1);
