#pragma once
// Vectors of numbers, or of numbers that know their derivatives.
#include <algorithm>
#include <array>
#include <cmath>

namespace solver {
// A number and its derivatives by that many others.
template <int Count>
struct Sloped {
  double value = 0;
  std::array<double, Count> slopes{};

  Sloped(double value = 0) : value(value) {}

  // What becomes of this number when its argument runs through a function of that value and slope.
  Sloped Through(double result, double slope) const {
    Sloped r(result);
    for (int i = 0; i < Count; ++i) r.slopes[i] = slope * slopes[i];
    return r;
  }

  static Sloped Combine(double value, const Sloped& a, double slopeA, const Sloped& b, double slopeB) {
    Sloped r(value);
    for (int i = 0; i < Count; ++i) r.slopes[i] = slopeA * a.slopes[i] + slopeB * b.slopes[i];
    return r;
  }

  friend Sloped operator+(const Sloped& a, const Sloped& b) { return Combine(a.value + b.value, a, 1, b, 1); }

  friend Sloped operator-(const Sloped& a, const Sloped& b) { return Combine(a.value - b.value, a, 1, b, -1); }

  friend Sloped operator*(const Sloped& a, const Sloped& b) {
    return Combine(a.value * b.value, a, b.value, b, a.value);
  }

  friend Sloped operator/(const Sloped& a, const Sloped& b) {
    return Combine(a.value / b.value, a, 1 / b.value, b, -a.value / (b.value * b.value));
  }

  friend Sloped operator-(const Sloped& a) { return a.Through(-a.value, -1); }

  friend double ValueOf(const Sloped& x) { return x.value; }

  friend Sloped Root(const Sloped& x) { return x.Through(std::sqrt(x.value), 0.5 / std::sqrt(x.value)); }

  friend Sloped Angle(const Sloped& y, const Sloped& x) {
    double square = std::max(x.value * x.value + y.value * y.value, 1e-300);
    return Combine(std::atan2(y.value, x.value), y, x.value / square, x, -y.value / square);
  }
};

// By the motions of two bodies, six for each: a rotation, then a translation.
using Dual = Sloped<12>;

inline double ValueOf(double x) { return x; }

inline double Root(double x) { return std::sqrt(x); }

inline double Angle(double y, double x) { return std::atan2(y, x); }

template <class T>
struct Vector {
  T x{}, y{}, z{};
  Vector() = default;

  Vector(const T& x, const T& y, const T& z) : x(x), y(y), z(z) {}

  template <class U>
  explicit Vector(const Vector<U>& other) : x(other.x), y(other.y), z(other.z) {}

  friend Vector operator+(const Vector& a, const Vector& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }

  friend Vector operator-(const Vector& a, const Vector& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }

  friend Vector operator*(const T& k, const Vector& a) { return {k * a.x, k * a.y, k * a.z}; }

  friend T Dot(const Vector& a, const Vector& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

  friend Vector Cross(const Vector& a, const Vector& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
};

using Point = Vector<double>;

inline double Length(const Point& a) { return std::sqrt(Dot(a, a)); }

inline Point Unit(const Point& a) {
  double length = Length(a);
  return length > 0 ? 1 / length * a : Point(0, 0, 1);
}

inline Point ValueOf(const Vector<Dual>& a) { return {a.x.value, a.y.value, a.z.value}; }

inline Point ValueOf(const Point& a) { return a; }

// A rotation and a translation.
struct Motion {
  Point x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};  // rows of the rotation
  Point shift;

  Point Turn(const Point& v) const { return {Dot(x, v), Dot(y, v), Dot(z, v)}; }

  Point operator()(const Point& p) const { return Turn(p) + shift; }

  // The second one comes first.
  friend Motion operator*(const Motion& a, const Motion& b) {
    Motion columns{{b.x.x, b.y.x, b.z.x}, {b.x.y, b.y.y, b.z.y}, {b.x.z, b.y.z, b.z.z}, {}};
    return {columns.Turn(a.x), columns.Turn(a.y), columns.Turn(a.z), a(b.shift)};
  }

  Motion Back() const {
    Motion back{{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}, {}};
    back.shift = -1.0 * back.Turn(shift);
    return back;
  }

  // The vector by which Rotation makes this turn.
  Point GetRotation() const {
    double cosine = std::clamp((x.x + y.y + z.z - 1) / 2, -1.0, 1.0);
    Point across(z.y - y.z, x.z - z.x, y.x - x.y);  // the axis, twice as long as the sine
    if (cosine > -0.9) return std::atan2(Length(across) / 2, cosine) * Unit(across);
    // Close to half a turn, that is too short to tell the axis; the sum of the turn and its way back does.
    Point columns[] = {{x.x - cosine, (x.y + y.x) / 2, (x.z + z.x) / 2},
                       {(x.y + y.x) / 2, y.y - cosine, (y.z + z.y) / 2},
                       {(x.z + z.x) / 2, (y.z + z.y) / 2, z.z - cosine}};
    Point axis = Unit(*std::ranges::max_element(columns, {}, Length));
    return std::atan2(Dot(across, axis) / 2, cosine) * axis;
  }

  // By the length of the vector, in radians, about that axis through the centre.
  static Motion Rotation(const Point& rotation, const Point& centre) {
    double angle = Length(rotation), c = std::cos(angle), s = std::sin(angle);
    Point a = Unit(rotation);
    Motion turn{{c + a.x * a.x * (1 - c), a.x * a.y * (1 - c) - a.z * s, a.x * a.z * (1 - c) + a.y * s},
                {a.y * a.x * (1 - c) + a.z * s, c + a.y * a.y * (1 - c), a.y * a.z * (1 - c) - a.x * s},
                {a.z * a.x * (1 - c) - a.y * s, a.z * a.y * (1 - c) + a.x * s, c + a.z * a.z * (1 - c)},
                {}};
    turn.shift = centre - turn.Turn(centre);
    return turn;
  }
};
}  // namespace solver
