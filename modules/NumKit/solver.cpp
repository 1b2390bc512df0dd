// Real roots of cubic equations.
#include <algorithm>
#include <cmath>

#include "NumKit/QORMath3x3Matrix.h"

static bool Negligible(double value) { return std::abs(value) < QOREpsg; }

// Roots of x^2 + b x + c, the double one twice; answers their number.
static int Quadratic(double b, double c, double* roots) {
  double middle = -b / 2, delta = b * b - 4 * c;
  if (Negligible(delta / (std::abs(c) + b * b + 1))) delta = 0;
  if (delta < 0) return 0;
  roots[0] = middle - std::sqrt(delta) / 2;
  roots[1] = middle + std::sqrt(delta) / 2;
  return 2;
}

// x^3 + b x^2 + c x + d
struct Cubic {
  double b, c, d;

  double Improve(double x) const {  // a Newton step
    double value = ((x + b) * x + c) * x + d, slope = (3 * x + 2 * b) * x + c;
    return slope == 0 ? x : x - value / slope;
  }

  // The other two roots beside r. Their product has two expressions: each is exact where the other one is not.
  void Others(double r, double* roots) const {
    double sum = -b - r, product = 3 * r * r > std::abs(c) ? -d / r : c - r * sum;
    double width = std::sqrt(std::max(0., sum * sum - 4 * product));
    roots[0] = (sum - width) / 2;
    roots[1] = (sum + width) / 2;
  }

  int Solve(double* roots) const {
    double q = (3 * c - b * b) / 9, r = (9 * b * c - 2 * b * b * b - 27 * d) / 54, shift = b / 3;
    if (Negligible(q) && Negligible(r)) {
      std::fill_n(roots, 3, -shift);
      return 3;
    }
    if (Negligible(q)) {
      roots[0] = Improve(std::cbrt(2 * r) - shift);
      return 1;
    }
    if (Negligible(r)) {
      roots[0] = Improve(-shift);
      if (q > 0) return 1;
      roots[1] = roots[0] - std::sqrt(-3 * q);
      roots[2] = roots[0] + std::sqrt(-3 * q);
      return 3;
    }
    double delta = r * r + q * q * q;
    if (r * r * QOREpsg > std::abs(delta)) {
      roots[0] = Improve(2 * std::cbrt(r) - shift);
      roots[2] = -(b + roots[0]) / 2;
      roots[1] = roots[2];
      return 3;
    }
    if (delta > 0) {
      double root = std::sqrt(delta);
      roots[0] = Improve(std::cbrt(r + root) + std::cbrt(r - root) - shift);
      return 1;
    }
    roots[0] = Improve(2 * std::sqrt(-q) * std::cos(std::acos(r / std::sqrt(-q * q * q)) / 3) - shift);
    Others(roots[0], roots + 1);
    return 3;
  }
};

void Solver(double a, double b, double c, double d, long& count, double* roots) {
  if (Negligible(a)) {
    double delta = c * c - 4 * b * d, half = 1 / (2 * b), middle = -c * half;
    count = delta < 0 ? 0 : 2;
    if (count) {
      roots[0] = middle + std::sqrt(delta) * half;
      roots[1] = middle - std::sqrt(delta) * half;
    }
  } else if (Negligible(d)) {
    roots[0] = 0;
    count = 1 + Quadratic(b / a, c / a, roots + 1);
  } else {
    count = Cubic{b / a, c / a, d / a}.Solve(roots);
  }
}
