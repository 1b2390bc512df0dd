#pragma once
// Values of both libraries side by side, and random ones.
#include <eigen3/Eigen/Dense>
#include <random>

#include "NumKit/QORMathTransformation.h"
#include "NumKit/tests/errors.h"

inline Eigen::Vector3d E(const QORMathVector& v) { return {v.GetX(), v.GetY(), v.GetZ()}; }

inline Eigen::Vector3d E(const QORMathPoint& p) { return E(p - QORMathO); }

inline Eigen::Matrix3d E(const QORMath3x3Matrix& m) {
  Eigen::Matrix3d out;
  out << E(m.GetFirstColumn()), E(m.GetSecondColumn()), E(m.GetThirdColumn());
  return out;
}

inline QORMath3x3Matrix Q(const Eigen::Matrix3d& m) {
  return {m(0, 0), m(0, 1), m(0, 2), m(1, 0), m(1, 1), m(1, 2), m(2, 0), m(2, 1), m(2, 2)};
}

struct Random {
  std::mt19937 engine{7};

  double Number(double size = 1) { return std::uniform_real_distribution<>(-size, size)(engine); }

  QORMathVector Vector(double size = 1) { return {Number(size), Number(size), Number(size)}; }

  QORMathPoint Point(double size = 1) { return QORMathO + Vector(size); }

  QORMath3x3Matrix Matrix() { return {Vector(), Vector(), Vector()}; }

  QORMath3x3Matrix Rotation() { return {Vector(), Number(3)}; }

  QORMathTransformation Motion() { return {Rotation(), Vector(10)}; }
};
