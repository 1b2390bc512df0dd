#include "NumKit/QORMathDirection.h"

void QORMathDirection::SetSphericalCoord(double, double theta, double phi) {
  QORMathVector::SetSphericalCoord(1, theta, phi);
}

void QORMathDirection::SetCylindricalCoord(double r, double theta, double height) {
  double length = std::sqrt(r * r + height * height);
  if (length >= QOREpsilon)
    QORMathVector::SetCylindricalCoord(r / length, theta, height / length);
  else
    QORMathVector::SetCylindricalCoord(1, theta, 0);
}
