#include "TolSurf/association/QORMathComputeRGE.h"

#include <memory>
#include <vector>

#include "TolSurf/association/QORTTRSTraces.h"

static constexpr double tolerance = 0.0001;  // points and lines that are closer coincide

static QORMathPoint PointOf(const QORMathRGE& element) {
  QORMathPoint point;
  element.GetMathPoint(point);
  return point;
}

static QORMathLine LineOf(const QORMathRGE& element) {
  QORMathLine line;
  element.GetMathLine(line);
  return line;
}

static QORMathPlane PlaneOf(const QORMathRGE& element) {
  QORMathPlane plane;
  element.GetMathPlane(plane);
  return plane;
}

static QORMathPoint Middle(const QORMathPoint& a, const QORMathPoint& b) { return (a + b) / 2; }

static QORMathDirection Middle(const QORMathDirection& a, const QORMathDirection& b) { return (a + b) / 2; }

static QORMathDirection Across(const QORMathDirection& a, const QORMathDirection& b) { return a ^ b; }

static void TraceResult(const char* text) { QORTTRSTraces::TraceTTRS(text, 0); }

// --- Spherical and another ---

QORMathRGE* QORMathComputeRGE::Compute(const Spherical& a, const Spherical& b) {
  QORMathPoint centre1 = PointOf(a), centre2 = PointOf(b);
  if (centre1.DistanceTo(centre2) < tolerance) {
    TraceResult("QORMathComputeRGE::Compute : Sphere/Sphere -> Sphere");
    return new Spherical(centre1);
  }
  TraceResult("QORMathComputeRGE::Compute : Sphere/Sphere -> Revolute");
  return new Revolute(Middle(centre1, centre2), QORMathLine(centre1, centre2));
}

QORMathRGE* QORMathComputeRGE::Compute(const Spherical& a, const Planar& b) {
  TraceResult("QORMathComputeRGE::Compute : Sphere/Plan -> Revolute");
  return new Revolute(PointOf(a), QORMathLine(PointOf(a), PlaneOf(b).GetNormal()));
}

QORMathRGE* QORMathComputeRGE::Compute(const Spherical& a, const Cylindrical& b) {
  QORMathPoint centre = PointOf(a);
  QORMathLine axis = LineOf(b), line(axis.GetOrigin(), axis.GetDirection());
  QORMathPoint foot = Projection(centre, axis);
  if (centre.DistanceTo(foot) < tolerance) {
    TraceResult("QORMathComputeRGE::Compute : Sphere/Cylindre -> Revolute");
    return new Revolute(centre, line);
  }
  TraceResult("QORMathComputeRGE::Compute : Sphere/Cylindre -> Complex");
  return new Complex(foot, line, QORMathPlane(centre, foot, foot + line.GetDirection()));
}

QORMathRGE* QORMathComputeRGE::Compute(const Spherical& a, const Revolute& b) {
  return Compute(a, Cylindrical(LineOf(b)));
}

QORMathRGE* QORMathComputeRGE::Compute(const Spherical& a, const Prismatic& b) {
  QORMathLine line = LineOf(b);
  return new Complex(Projection(PointOf(a), line), QORMathLine(line.GetOrigin(), line.GetDirection()), PlaneOf(b));
}

QORMathRGE* QORMathComputeRGE::Compute(const Spherical&, const Complex& b) { return new Complex(b); }

// --- Planar and another ---

QORMathRGE* QORMathComputeRGE::Compute(const Planar& a, const Planar& b) {
  QORMathPlane plane1 = PlaneOf(a), plane2 = PlaneOf(b);
  QORMathDirection normal1 = plane1.GetNormal(), normal2 = plane2.GetNormal();
  if (normal1.IsParallel(normal2)) {
    TraceResult("QORMathComputeRGE::Compute plan / plan => plan");
    return new Planar(QORMathPlane(Middle(plane1.GetOrigin(), plane2.GetOrigin()), normal1));
  }
  QORMathLine common;
  Intersect(plane1, plane2, common);
  TraceResult("QORMathComputeRGE::Compute plan / plan => prismatic");
  return new Prismatic(QORMathLine(common.GetOrigin(), common.GetDirection()),
                       QORMathPlane(common.GetOrigin(), Middle(normal1, normal2)));
}

QORMathRGE* QORMathComputeRGE::Compute(const Planar& a, const Cylindrical& b) {
  QORMathPlane plane = PlaneOf(a);
  QORMathLine axis = LineOf(b);
  QORMathDirection normal = plane.GetNormal(), direction = axis.GetDirection();
  QORMathPoint origin = axis.GetOrigin();
  if (normal.IsParallel(direction)) {
    double u, v, t = 0;
    Intersect(plane, axis, u, v, t);
    TraceResult("QORMathComputeRGE::Compute : Plan/Cylindre -> Revolution");
    return new Revolute(axis.EvalPoint(t), QORMathLine(origin, direction));
  }
  if (normal.IsOrthogonal(direction)) {
    TraceResult("QORMathComputeRGE::Compute : Plan/Cylindre -> Prismatique");
    return new Prismatic(axis, QORMathPlane(origin, normal));
  }
  // The plane holds the axis and the normal. Where the axis goes through the plane, the foot tells no normal.
  QORMathPoint end = origin + direction, foot = Projection(end, plane);
  QORMathVector across = foot.DistanceTo(end) < tolerance ? QORMathVector(normal) : foot - origin;
  TraceResult("QORMathComputeRGE::Compute : Plan/Cylindre -> Complexe");
  return new Complex(origin, QORMathLine(origin, direction), QORMathPlane(origin, direction, across));
}

QORMathRGE* QORMathComputeRGE::Compute(const Planar& a, const Revolute& b) {
  QORMathPlane plane = PlaneOf(a);
  QORMathLine axis = LineOf(b);
  QORMathPoint origin = axis.GetOrigin();
  if (plane.GetNormal().IsParallel(axis.GetDirection())) {
    TraceResult("QORMathComputeRGE::Compute : Plan/Revolution -> Revolution");
    return new Revolute(origin, QORMathLine(origin, axis.GetDirection()));
  }
  QORMathPoint foot1 = Projection(origin, plane), foot2 = Projection(origin + axis.GetDirection(), plane);
  return new Complex(foot1, QORMathLine(foot1, foot2), plane);
}

QORMathRGE* QORMathComputeRGE::Compute(const Planar& a, const Prismatic& b) {
  QORMathLine line = LineOf(b);
  if (PlaneOf(a).GetNormal().IsOrthogonal(line.GetDirection())) {
    TraceResult("QORMathComputeRGE::Compute : Plan/Prismatic -> Prismatique");
    return new Prismatic(b);
  }
  TraceResult("QORMathComputeRGE::Compute : Plan/Prisme -> Complexe");
  return new Complex(line.GetOrigin(), line, PlaneOf(b));
}

QORMathRGE* QORMathComputeRGE::Compute(const Planar&, const Complex& b) { return new Complex(b); }

// --- Cylindrical and another ---

// Of two lines that are not the same: the line between their closest points and the plane between their directions.
static QORMathRGE* BetweenLines(const QORMathLine& line1, const QORMathLine& line2, double t1, double t2) {
  QORMathPoint point1 = line1.EvalPoint(t1), middle = Middle(point1, line2.EvalPoint(t2));
  return new QORMathComplexRGE(middle, QORMathLine(point1, Across(line1.GetDirection(), line2.GetDirection())),
                               QORMathPlane(middle, Middle(line1.GetDirection(), line2.GetDirection())));
}

QORMathRGE* QORMathComputeRGE::Compute(const Cylindrical& a, const Cylindrical& b) {
  TraceResult("QORMathComputeRGE::Compute : Cylindre/Cylindre ");
  QORMathLine axis1 = LineOf(a), axis2 = LineOf(b);
  double t1, t2;
  long diagnostic;
  double distance = Distance(axis1, axis2, t1, t2, diagnostic);
  if (!axis1.GetDirection().IsParallel(axis2.GetDirection())) {
    TraceResult("QORMathComputeRGE::Compute : Cylindre/Cylindre -> Complex");
    return BetweenLines(axis1, axis2, t1, t2);
  }
  if (distance < tolerance) {
    TraceResult("QORMathComputeRGE::Compute : Cylindre/Cylindre -> Cylindre");
    return new Cylindrical(a);
  }
  QORMathPoint origin2 = axis2.GetOrigin(), middle = Middle(axis1.GetOrigin(), origin2);
  TraceResult("QORMathComputeRGE::Compute : Cylindre/Cylindre -> Prisme");
  return new Prismatic(QORMathLine(middle, axis2.GetDirection()),
                       QORMathPlane(middle, origin2, origin2 + axis2.GetDirection()));
}

QORMathRGE* QORMathComputeRGE::Compute(const Cylindrical& a, const Revolute& b) {
  QORMathLine axis1 = LineOf(a), axis2 = LineOf(b);
  double t1, t2;
  long diagnostic;
  double distance = Distance(axis1, axis2, t1, t2, diagnostic);
  if (axis1.GetDirection().IsParallel(axis2.GetDirection()) && distance < tolerance) {
    TraceResult("QORMathComputeRGE::Compute : Cylindre/Revol -> Revol");
    return new Revolute(b);
  }
  TraceResult("QORMathComputeRGE::Compute : Cylindre/Revol -> Complex");
  return BetweenLines(axis1, axis2, t1, t2);
}

QORMathRGE* QORMathComputeRGE::Compute(const Cylindrical& a, const Prismatic& b) {
  QORMathLine line = LineOf(b);
  if (LineOf(a).GetDirection().IsParallel(line.GetDirection())) {
    TraceResult("QORMathComputeRGE::Compute : Cylindrical/Prismatic -> Prismatique");
    return new Prismatic(b);
  }
  TraceResult("QORMathComputeRGE::Compute : Plan/Prisme -> Complexe");
  return new Complex(line.GetOrigin(), line, PlaneOf(b));
}

QORMathRGE* QORMathComputeRGE::Compute(const Cylindrical&, const Complex& b) { return new Complex(b); }

// --- Revolute and another ---

QORMathRGE* QORMathComputeRGE::Compute(const Revolute& a, const Revolute& b) {
  QORMathLine axis1 = LineOf(a), axis2 = LineOf(b);
  QORMathDirection direction1 = axis1.GetDirection(), direction2 = axis2.GetDirection();
  QORMathPoint point1 = PointOf(a), point2 = PointOf(b);
  double t1, t2;
  long diagnostic;
  double distance = Distance(axis1, axis2, t1, t2, diagnostic);
  bool isParallel = direction1.IsParallel(direction2);
  if (isParallel && distance < tolerance) {
    TraceResult("QORMathComputeRGE::Compute : Revol/Revol -> Revol");
    return new Revolute(Middle(point1, point2), axis1);
  }
  TraceResult("QORMathComputeRGE::Compute : Revol/Revol -> Complex");
  if (isParallel) {
    QORMathPoint middle = Middle(point1, point2);
    return new Complex(middle, QORMathLine(middle, direction1), QORMathPlane(point1, point2, point1 + direction1));
  }
  QORMathPoint middle = Middle(axis1.EvalPoint(t1), axis2.EvalPoint(t2));
  QORMathDirection across = Across(direction1, direction2), between = Middle(direction1, direction2);
  return new Complex(middle, QORMathLine(middle, across), QORMathPlane(middle, middle + across, middle + between));
}

QORMathRGE* QORMathComputeRGE::Compute(const Revolute&, const Prismatic& b) {
  return new Complex(LineOf(b).GetOrigin(), LineOf(b), PlaneOf(b));
}

QORMathRGE* QORMathComputeRGE::Compute(const Revolute&, const Complex& b) { return new Complex(b); }

// --- Prismatic and complex ---

QORMathRGE* QORMathComputeRGE::Compute(const Prismatic& a, const Prismatic& b) {
  QORMathLine line1 = LineOf(a), line2 = LineOf(b);
  QORMathDirection direction1 = line1.GetDirection(), direction2 = line2.GetDirection();
  QORMathPoint middle = Middle(line1.GetOrigin(), line2.GetOrigin());
  if (direction1.IsParallel(direction2)) {
    QORMathDirection normal1 = PlaneOf(a).GetNormal(), normal2 = PlaneOf(b).GetNormal();
    TraceResult("QORMathComputeRGE::Compute : Prismatic/Prismatic -> Prismatic");
    return new Prismatic(QORMathLine(middle, direction1),
                         QORMathPlane(middle, normal1.IsParallel(normal2) ? normal1 : Middle(normal1, normal2)));
  }
  QORMathDirection across = Across(direction1, direction2);
  TraceResult("QORMathComputeRGE::Compute : Prismatic/Prismatic -> Complex");
  return new Complex(middle, QORMathLine(middle, across), QORMathPlane(middle, across, direction1 + direction2));
}

QORMathRGE* QORMathComputeRGE::Compute(const Prismatic&, const Complex& b) { return new Complex(b); }

QORMathRGE* QORMathComputeRGE::Compute(const Complex&, const Complex& b) { return new Complex(b); }

// --- Any two, and many ---

// The classes in the order in which the operands above stand.
template <class Element>
static constexpr int placeOf = std::is_same_v<Element, QORMathSphericalRGE>     ? 0
                               : std::is_same_v<Element, QORMathPlanarRGE>      ? 1
                               : std::is_same_v<Element, QORMathCylindricalRGE> ? 2
                               : std::is_same_v<Element, QORMathRevoluteRGE>    ? 3
                               : std::is_same_v<Element, QORMathPrismaticRGE>   ? 4
                                                                                : 5;

// Does the work with the element as what it is.
template <class Work>
static QORMathRGE* With(const QORMathRGE& element, Work&& work) {
  switch (element.GetTTRSclass()) {
    case QORMmrTTRSClass_Spherical:
      return work(static_cast<const QORMathSphericalRGE&>(element));
    case QORMmrTTRSClass_Cylindrical:
      return work(static_cast<const QORMathCylindricalRGE&>(element));
    case QORMmrTTRSClass_Planar:
      return work(static_cast<const QORMathPlanarRGE&>(element));
    case QORMmrTTRSClass_Prismatic:
      return work(static_cast<const QORMathPrismaticRGE&>(element));
    case QORMmrTTRSClass_Revolute:
      return work(static_cast<const QORMathRevoluteRGE&>(element));
    case QORMmrTTRSClass_Complex:
      return work(static_cast<const QORMathComplexRGE&>(element));
    case QORMmrTTRSClass_None:
      break;
  }
  return nullptr;
}

QORMathRGE* QORMathComputeRGE::ComputeRGE(const QORMathRGE* a, const QORMathRGE* b) {
  QORTTRSTraces::TraceTTRS("==> QORMathComputeRGE::ComputeRGE( QORMathRGE*, QORMathRGE*)", 0);
  if (!a || !b) return nullptr;
  return With(*a, [&]<class A>(const A& first) {
    return With(*b, [&]<class B>(const B& second) {
      if constexpr (placeOf<A> <= placeOf<B>)
        return Compute(first, second);
      else
        return Compute(second, first);
    });
  });
}

QORMathRGE* QORMathComputeRGE::ComputeRGE(QORRawCollPV& elements) {
  elements.RemoveDuplicates();
  if (!elements.Size()) return nullptr;
  auto* result = static_cast<QORMathRGE*>(elements[1]);
  std::vector<std::unique_ptr<QORMathRGE>> between;
  for (int i = 2; i <= elements.Size(); ++i) {
    result = ComputeRGE(result, static_cast<QORMathRGE*>(elements[i]));
    if (i < elements.Size()) between.emplace_back(result);
  }
  return result;
}
