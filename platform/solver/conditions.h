#pragma once
// What constraints ask of two elements, as equations in lengths: zero when they hold.
#include <algorithm>

#include "solver/QORSolverConstraint.h"
#include "solver/QORSolverNodes.h"
#include "solver/vectors.h"

namespace solver {
// Which of two turns is shorter is chance where they differ by less than that angle: then a rule decides.
inline constexpr double Tied = 0.01;

template <class T>
struct Element {
  int kind = QORSolverTypePoint;
  Vector<T> point, direction;
  double size = 0;   // radius, or half-angle of a cone
  Vector<T> beside;  // some direction across that turns with it
};

inline bool HasDirection(int kind) { return kind != QORSolverTypePoint && kind != QORSolverTypeSphere; }

inline bool HasAxis(int kind) { return kind == QORSolverTypeLine || kind == QORSolverTypeCylinder; }

inline bool IsRound(int kind) { return kind == QORSolverTypeSphere || kind == QORSolverTypeCylinder; }

inline bool IsSurface(int kind) { return IsRound(kind) || kind == QORSolverTypePlane; }

// Which of several solutions is meant. Distances count from surfaces: the second element lies on the positive or
// negative side of the first one's surface, and the outward normals at the two feet look the same way (1) or face each
// other (-1). A line or point has no normal; seen from it, the other one faces.
struct Case {
  int sense = 1;  // of two directions
  int side = 1;
  int orientation = -1;
};

// The offset from centre or axis to centre or axis; from a plane, along its normal.
inline double Offset(double firstRadius, double secondRadius, double value, const Case& c) {
  return firstRadius + c.side * value - c.orientation * secondRadius;
}

struct Condition {
  int type;
  double value = 0;
  Case solution;
  Point hinge;                // axis of an angle, null: none
  bool parallelAxes = false;  // another constraint makes them parallel
  double size = 1;            // directions are compared at this distance
};

// True for pairs that Equations below knows.
bool CanTreat(int type, int first, int second);

// A length also has a slope where it is zero: along any direction.
inline double Norm(const Point& a) { return Length(a); }

inline Dual Norm(const Vector<Dual>& a) {
  if (Length(ValueOf(a)) > 1e-12) return Root(Dot(a, a));
  return Dot(a, Vector<Dual>(0.36, 0.48, 0.8));
}

template <class T>
Vector<T> Across(const Vector<T>& v, const Vector<T>& axis) {
  return v - Dot(v, axis) * axis;
}

// The way from centre or axis to centre or axis, at right angles to the axes.
template <class T>
Vector<T> Between(const Element<T>& a, const Element<T>& b, bool parallelAxes) {
  Vector<T> gap = b.point - a.point, normal = Cross(a.direction, b.direction);
  bool two = HasAxis(a.kind) && HasAxis(b.kind);
  if (two && !parallelAxes && Length(ValueOf(normal)) > 1e-7) return Dot(gap, normal) / Dot(normal, normal) * normal;
  return HasAxis(a.kind) ? Across(gap, a.direction) : HasAxis(b.kind) ? Across(gap, b.direction) : gap;
}

// Calls write for each equation.
template <class T, class Write>
class Equations {
  using V = Vector<T>;
  using E = Element<T>;

 public:
  Equations(const Condition& condition, Write& write) : c(condition), write(write) {}

  void operator()(const E& a, const E& b) {
    switch (c.type) {
      case QORSolverDistance:
        return Distance(a, b, c.value, c.solution);
      case QORSolverCoincidence:
        return Coincide(a, b);
      case QORSolverAngle:
        return Turned(a.direction, b.direction);
      case QORSolverParallel:
        return Same(a, b, c.solution.sense);
      case QORSolverPerpendicular:
        return write(c.size * Dot(a.direction, b.direction));
      case QORSolverTangency:
        return Touch(a, b);
    }
  }

 private:
  void All(const V& v) {
    write(v.x);
    write(v.y);
    write(v.z);
  }

  // What lies across an element counts along two directions that turn with it. A third equation, as along axes that
  // stand still, would say nothing more where the condition holds, but elsewhere it would hold bodies that have to turn
  // together: then others go far to make up for it.
  void AllAcross(const V& v, const E& e) {
    write(Dot(v, e.beside));
    write(Dot(v, Cross(e.direction, e.beside)));
  }

  // By which angle the second one has to turn, and to where.
  void Same(const E& a, const E& b, double sense) {
    const V other = T(sense) * b.direction;
    const T cosine = Dot(a.direction, other), sine = Norm(Across(other, a.direction));
    if (ValueOf(sine) > 1e-4) return AllAcross(T(c.size) * Angle(sine, cosine) / sine * other, a);
    const bool isOpposite = ValueOf(cosine) < 0;  // to anywhere, then
    AllAcross(T(c.size) * (isOpposite ? T(M_PI) * a.beside : other), a);
  }

  static double Radius(const E& e) { return IsRound(e.kind) ? e.size : 0; }

  void Distance(const E& a, const E& b, double value, Case solution) {
    if (b.kind == QORSolverTypePlane && a.kind != QORSolverTypePlane) {
      solution.side *= -solution.orientation;
      return Distance(b, a, value, solution);
    }
    double offset = Offset(Radius(a), Radius(b), value, solution);
    if (a.kind == QORSolverTypePlane) {
      write(Dot(a.direction, b.point - a.point) - offset);
      if (b.kind == QORSolverTypePlane)
        Same(a, b, solution.sense);
      else if (HasAxis(b.kind))
        write(c.size * Dot(a.direction, b.direction));
      return;
    }
    if (std::abs(offset) < 1e-9) return Meet(a, b);  // at zero a length has no slope of its own
    write(Norm(Between(a, b, c.parallelAxes)) - std::abs(offset));
  }

  void Meet(const E& a, const E& b) {
    const V gap = b.point - a.point, normal = Cross(a.direction, b.direction);
    if (!HasAxis(a.kind) && !HasAxis(b.kind)) return All(gap);
    if (!HasAxis(a.kind) || !HasAxis(b.kind) || c.parallelAxes || Length(ValueOf(normal)) < 1e-7)
      return AllAcross(gap, HasAxis(a.kind) ? a : b);
    write(Dot(gap, normal) / Norm(normal));
    write(T(0));
  }

  void Coincide(const E& a, const E& b) {
    if (b.kind == QORSolverTypeCircle) return Coincide(b, a);
    if (a.kind == QORSolverTypeCircle) return b.kind == QORSolverTypeSphere ? OnSphere(a, b) : OnCone(a, b);
    if (a.kind == QORSolverTypeCone) {
      All(b.point - a.point);
      return Same(a, b, c.solution.sense);
    }
    Distance(a, b, 0, c.solution);
    if (a.kind == QORSolverTypeLine && b.kind == QORSolverTypeLine) Same(a, b, c.solution.sense);
  }

  void OnSphere(const E& circle, const E& sphere) {
    V gap = circle.point - sphere.point;
    double height = std::sqrt(std::max(sphere.size * sphere.size - circle.size * circle.size, 0.0));
    AllAcross(gap, circle);
    write(Dot(gap, circle.direction) - c.solution.orientation * height);
    write(std::max(circle.size - sphere.size, 0.0));  // too wide
  }

  // The axis of a cone looks inwards.
  void OnCone(const E& circle, const E& cone) {
    V gap = circle.point - cone.point;
    AllAcross(gap, cone);
    write(Dot(gap, cone.direction) - circle.size / std::tan(cone.size));
    Same(circle, cone, -c.solution.orientation);
  }

  void Touch(const E& a, const E& b) {
    if (b.kind == QORSolverTypeCone && a.kind != QORSolverTypeCone) return Touch(b, a);
    if (a.kind != QORSolverTypeCone) return Distance(a, b, 0, c.solution);
    V gap = b.point - a.point;
    if (b.kind == QORSolverTypeSphere) return write(FromCone(a, gap, c.solution.orientation * b.size));
    // Two cones touch along a common line through both apexes, on one side of the axes or between them.
    double between = a.size - c.solution.orientation * b.size, sine = std::sin(between);
    write(c.size * (Norm(Cross(a.direction, b.direction)) - std::abs(sine)));
    if (std::abs(sine) < 1e-9) return write(FromCone(a, gap));
    All(Cross(gap, T(1 / sine) * (T(std::sin(a.size)) * b.direction -
                                  T(c.solution.orientation * std::sin(b.size)) * a.direction)));
  }

  // Distance of a point, as seen from the apex, to a surface that lies so far inside the cone; negative within that.
  // A point that is nearer to the axis than to the surface would only jump across the axis: it goes along it.
  static T FromCone(const E& cone, const V& point, double inside = 0) {
    double cosine = std::cos(cone.size), sine = std::sin(cone.size);
    T radius = Norm(Across(point, cone.direction)), height = Dot(point, cone.direction);
    double left = cosine * ValueOf(radius) - sine * ValueOf(height) + inside;
    if (cosine * left > ValueOf(radius)) radius = T(ValueOf(radius));
    return cosine * radius - sine * height + inside;
  }

  void Turned(const V& a, const V& b) {
    V hinge(c.hinge);
    bool hinged = Length(c.hinge) > 0;
    V from = hinged ? Across(a, hinge) : a, to = hinged ? Across(b, hinge) : b, normal = Cross(from, to);
    T angle = Angle(hinged ? Dot(normal, hinge) : Norm(normal), Dot(from, to));
    double wanted = hinged ? c.value : std::acos(std::cos(c.value));
    write(c.size * (angle - (wanted + 2 * M_PI * std::round((ValueOf(angle) - wanted) / (2 * M_PI)))));
  }

  const Condition& c;
  Write& write;
};

template <class T, class Write>
void WriteEquations(const Condition& condition, const Element<T>& a, const Element<T>& b, Write write) {
  Equations<T, Write>(condition, write)(a, b);
}

// The largest equation: how far the condition is from holding.
double ErrorOf(const Condition&, const Element<double>& a, const Element<double>& b);

// Of what the wishes leave open (0), the case nearest to the present position in which the surfaces do not cut each
// other.
Case Nearest(Condition, const Case& wishes, const Element<double>& a, const Element<double>& b);
}  // namespace solver
