#include "scene/representations/QOR4x4Matrix.h"

#include <cmath>

#include "NumKit/QORMathTransformation.h"

QOR4x4Matrix::QOR4x4Matrix(const QORMathVectorf& rotation, const QORMathPointf& center) {
  float angle = rotation.Norm();
  if (angle == 0) return;
  QORMathVectorf about = rotation / angle;
  for (QORMathVectorf& axis : axes) {
    QORMathVectorf along = axis * about * about;
    axis = along + std::cos(angle) * (axis - along) + std::sin(angle) * (about ^ axis);
  }
  origin = center - multiply(center - QORMathOf);
}

QOR4x4Matrix::QOR4x4Matrix(const float* rows)
    : axes{QORMathVectorf(rows), QORMathVectorf(rows + 4), QORMathVectorf(rows + 8)}, origin(rows + 12) {}

QOR4x4Matrix::QOR4x4Matrix(const QORMathTransformation& t)
    : axes{QORMathVectorf(t * QORMathVector(1, 0, 0)), QORMathVectorf(t * QORMathVector(0, 1, 0)),
           QORMathVectorf(t * QORMathVector(0, 0, 1))},
      origin(t * QORMathPoint()) {}

void QOR4x4Matrix::GetComponents(QORMathVectorf& x, QORMathVectorf& y, QORMathVectorf& z,
                                 QORMathVectorf& translation) const {
  x = axes[0];
  y = axes[1];
  z = axes[2];
  translation = origin - QORMathOf;
}
