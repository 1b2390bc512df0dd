#include "NumKit/QORMathQuaternion.h"

#include <iostream>

#include "NumKit/QORMath3x3Matrix.h"

void QORMathQuaternion::Normalize() {
  double norm = Norm();
  *this = norm == 0 ? QORMathQuaternion() : QORMathQuaternion(w / norm, v / norm);
}

void QORMathQuaternion::QuaternionToRotMatrix(QORMath3x3Matrix& matrix) const {
  double norm = Norm(), s = w / norm, x = v.GetX() / norm, y = v.GetY() / norm, z = v.GetZ() / norm;
  matrix.SetMatrix({s * s + x * x - y * y - z * z, 2 * (x * y + s * z), 2 * (x * z - s * y)},
                   {2 * (x * y - s * z), s * s - x * x + y * y - z * z, 2 * (y * z + s * x)},
                   {2 * (x * z + s * y), 2 * (y * z - s * x), s * s - x * x - y * y + z * z});
}

void QORMathQuaternion::Rotate(const QORMathPoint& point, QORMathPoint& image) const {
  QORMathQuaternion conjugate = *this;
  QORMathQuaternion turned = *this * QORMathQuaternion(0, point - QORMathO) * conjugate.Conjugate();
  image = QORMathO + turned.v / SquareNorm();
}

void QORMathQuaternion::Print() const {
  std::cout << "Quaternion: \n[ " << w << ", (" << v.GetX() << ",  " << v.GetY() << ",  " << v.GetZ() << ") ];\n";
}
