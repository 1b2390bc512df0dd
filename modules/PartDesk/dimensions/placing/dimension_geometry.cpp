#include "PartDesk/dimensions/placing/dimension_geometry.h"

#include <cmath>

#include "NumKit/QORMathLine.h"
#include "NumKit/plane/QORMathVector2D.h"
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartKernel/errors/mf_assert.h"
#include "knowledge/outside/QORI2DOperators.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

namespace qor {
using Element = ElementGeometry;

static constexpr int TangentType = 5, LengthType = 6, ParallelType = 9;

double GetDefaultOffset(double size) {
  double length = std::abs(size), step = 0.01;
  if (length == 0) return 0;
  for (int i = 0; i < 30 && !(step < length && length <= 3 * step); ++i) step *= 3;
  double offset = (step < length && length <= 3 * step ? step : length) / 2;
  return size > 0 ? -offset : offset;
}

static bool IsNull(const QORMathVector& vector) { return vector.SquareNorm() < 1e-20; }

static Element ReadFirst(const ConstraintElements& constraint) {
  Element read = ReadElement(constraint.elements[0]);
  MfAssert(read.kind, "res0.isValid()");
  return read;
}

static Element ReadSecond(const ConstraintElements& constraint) {
  Element read = ReadElement(constraint.elements[1]);
  MfAssert(read.kind, "res1.isValid()");
  return read;
}

static void CopyElement(const Element& element, QORDimMath& geometry) {
  geometry.firstPoint = element.first;
  geometry.secondPoint = element.second;
  geometry.centre = element.centre;
  geometry.firstWitness = element.direction;
  geometry.secondWitness = element.second - element.centre;
  geometry.axis = element.normal;
}

// Next to others an ellipse counts as the line along its first axis.
static bool TurnIntoLine(Element& element) {
  if (element.kind != Element::Ellipse) return false;
  element.kind = Element::Line;
  element.second = element.first;
  element.first = element.centre - (element.second - element.centre);
  return true;
}

// --- Lengths and distances ---

static void SpanElement(const Element& element, QORDimMath& geometry) {
  CopyElement(element, geometry);
  geometry.firstWitness = geometry.firstWitness ^ geometry.axis;
  if (element.kind == Element::Line)
    geometry.SetDefaultOffset(GetDefaultOffset(geometry.firstPoint.DistanceTo(geometry.centre)));
}

// Witness lines run across the direction in which a sketch measures.
static void SpanInSketch(const ConstraintElements& constraint, Element first, Element second, QORDimMath& geometry) {
  bool isFirst = TurnIntoLine(first), isSecond = TurnIntoLine(second);
  geometry.axis = first.normal;
  QORMathVector tangents[2];
  if (isFirst || isSecond) {
    const Element &ellipse = isSecond ? second : first, &other = isSecond ? first : second;
    geometry.firstPoint = ellipse.centre;
    geometry.secondPoint = other.centre;
    tangents[0] = ellipse.direction;
    tangents[1] = other.direction;
  }
  if (constraint.direction && constraint.type == LengthType) {
    CopyElement(first, geometry);
  } else if (!(isFirst || isSecond) || constraint.type != ParallelType) {
    QORI2DOperators_var operators = QORI2DWFGeometry_var(constraint.elements[0])->GetSketch();
    QORI2DOperators::End ends[] = {{constraint.elements[0], constraint.parameters[0]},
                                   {constraint.elements[1], constraint.parameters[1]}};
    auto find = constraint.type == TangentType ? &QORI2DOperators::FindContact : &QORI2DOperators::FindDistance;
    if (operators && (operators->*find)(ends[0], ends[1]) == S_OK) {
      auto place = [&](int i) { return first.plane.EvalPoint(ends[i].point.GetX(), ends[i].point.GetY()); };
      geometry.firstPoint = place(0);
      geometry.secondPoint = place(1);
      for (int i : {0, 1})
        tangents[i] = ends[i].tangent.GetX() * first.plane.GetFirstDirection() +
                      ends[i].tangent.GetY() * first.plane.GetSecondDirection();
    }
  }
  if (constraint.direction)
    geometry.firstWitness =
        constraint.direction == 1 ? first.plane.GetSecondDirection() : first.plane.GetFirstDirection();
  else if (!IsNull(tangents[0]))
    geometry.firstWitness = tangents[0];
  else if (!IsNull(tangents[1]))
    geometry.firstWitness = tangents[1];
  else
    geometry.firstWitness = (geometry.secondPoint - geometry.firstPoint) ^ geometry.axis;
  geometry.secondWitness = IsNull(tangents[1]) ? QORMathVector(geometry.firstWitness) : tangents[1];
  geometry.SetDefaultOffset(GetDefaultOffset(first.centre.DistanceTo(second.centre)));
}

// The dimension runs from the plane to the other element, along the normal of the plane.
static void SpanFromPlane(const Element& plane, const Element& other, QORDimMath& geometry) {
  geometry.firstPoint = plane.plane.GetOrigin();
  geometry.secondPoint = other.centre;
  QORMathVector aside = geometry.firstPoint - Projection(geometry.secondPoint, plane.plane);
  geometry.firstWitness = IsNull(aside) ? plane.plane.GetFirstDirection() : QORMathDirection(aside);
  geometry.axis = geometry.firstWitness ^ plane.normal;
}

static void SpanInSpace(const Element& first, const Element& second, QORDimMath& geometry) {
  if (first.kind == Element::Plane) return SpanFromPlane(first, second, geometry);
  if (second.kind == Element::Plane) {
    SpanFromPlane(second, first, geometry);
    std::swap(geometry.firstPoint, geometry.secondPoint);
    return;
  }
  geometry.firstPoint = first.centre;
  geometry.secondPoint = second.centre;
  QORMathVector across = geometry.secondPoint - geometry.firstPoint;
  if (first.kind == Element::Line || second.kind == Element::Line) {
    const Element& line = first.kind == Element::Line ? first : second;
    geometry.firstWitness = line.direction;
    QORMathVector axis = QORMathDirection(across) ^ geometry.firstWitness;
    geometry.axis = IsNull(axis) ? line.normal : QORMathDirection(axis);
  } else if (first.onSketch) {
    geometry.axis = first.normal;
    geometry.firstWitness = across ^ geometry.axis;
  } else {
    geometry.axis = QORMathDirection(across) ^ QORMathK;
    geometry.firstWitness = geometry.axis ^ QORMathDirection(across);
  }
}

void ComputeLinearDimension(const ConstraintElements& constraint, QORDimMath& geometry) {
  Element first = ReadFirst(constraint);
  if (!constraint.elements[1]) return SpanElement(first, geometry);
  Element second = ReadSecond(constraint);
  first.onSketch&& second.onSketch ? SpanInSketch(constraint, first, second, geometry)
                                   : SpanInSpace(first, second, geometry);
  geometry.centre = (geometry.firstPoint + geometry.secondPoint) / 2;
}

// --- Angles ---

static QORMathLine LineOf(const Element& element) {
  return element.first.SquareDistanceTo(element.second) < 1e-14 ? QORMathLine(element.first, element.direction)
                                                                : QORMathLine(element.first, element.second);
}

static void TurnBetween(const QORMathLine& first, const QORMathLine& second, QORDimMath& geometry) {
  enum { Parallel, Apart, Same };

  geometry.firstWitness = first.GetDirection();
  geometry.secondWitness = second.GetDirection();
  geometry.firstPoint = first.EvalPoint(0.5);
  geometry.secondPoint = second.EvalPoint(0.5);
  double onFirst, onSecond;
  long relation;
  Distance(first, second, onFirst, onSecond, relation);
  if (relation == Apart) {
    geometry.firstPoint = first.EvalPoint(onFirst);
    geometry.secondPoint = second.EvalPoint(onSecond);
  }
  geometry.centre = (geometry.firstPoint + geometry.secondPoint) / 2;
  if (relation == Apart)
    geometry.axis = geometry.firstWitness ^ geometry.secondWitness;
  else if (relation == Same)
    geometry.axis = (geometry.firstPoint - geometry.centre) ^ geometry.firstWitness;
}

static void TurnBetweenPlanes(const Element& first, const Element& second, const Element& third, QORDimMath& geometry) {
  QORMathLine hinge(first.plane.GetOrigin(), first.plane.GetFirstDirection());
  QORMathVector along = first.normal ^ second.normal;
  if (third.kind == Element::Line)
    hinge = LineOf(third);
  else if (QORMathLine common; !IsNull(along) && Intersect(first.plane, second.plane, common) == 1)
    hinge = QORMathLine(common.GetOrigin(), along);
  geometry.firstPoint = first.plane.GetOrigin();
  geometry.secondPoint = second.plane.GetOrigin();
  geometry.centre = Projection((geometry.firstPoint + geometry.secondPoint) / 2, hinge);
  geometry.axis = hinge.GetDirection();
  geometry.firstWitness = first.normal ^ geometry.axis;
  geometry.secondWitness = second.normal ^ geometry.axis;
}

// The line makes its angle with its own projection, on the side that the value tells.
static void TurnFromPlane(const ConstraintElements& constraint, const Element& element, const Element& plane,
                          bool lineFirst, QORDimMath& geometry) {
  QORMathLine line = LineOf(element);
  QORMathPoint origin = Projection(line.GetOrigin(), plane.plane);
  QORMathVector along = Projection(line.EvalPoint(1), plane.plane) - origin;
  if (IsNull(along)) along = plane.plane.GetFirstDirection();
  double angle = constraint.angle;
  if (constraint.sector == 2) angle += QORPI;
  if (constraint.sector == 3) angle = QORPI - angle;
  if (constraint.sector == 4) angle -= QOR2PI;
  if (std::cos(angle) < 0) along = -along;
  QORMathLine projected(origin, along);
  lineFirst ? TurnBetween(line, projected, geometry) : TurnBetween(projected, line, geometry);
}

void ComputeAngularDimension(const ConstraintElements& constraint, QORDimMath& geometry) {
  Element first = ReadFirst(constraint);
  if (!constraint.elements[1]) return CopyElement(first, geometry);
  Element second = ReadSecond(constraint);
  TurnIntoLine(first);
  TurnIntoLine(second);
  bool isLine[] = {first.kind == Element::Line, second.kind == Element::Line},
       isPlane[] = {first.kind == Element::Plane, second.kind == Element::Plane},
       inSketch = first.onSketch && second.onSketch;
  if (isLine[0] && isLine[1]) {
    TurnBetween(LineOf(first), LineOf(second), geometry);
    if (inSketch) {  // angles between drawn lines have no sign: the first sector is that of the value
      bool turnsBack = (geometry.firstWitness ^ geometry.secondWitness) * first.normal < 0;
      geometry.axis = turnsBack ? -first.normal : first.normal;
    }
  } else if (isPlane[0] && isPlane[1]) {
    TurnBetweenPlanes(first, second, ReadElement(constraint.elements[2]), geometry);
  } else if (isLine[0] && isPlane[1]) {
    TurnFromPlane(constraint, first, second, true, geometry);
  } else if (isPlane[0] && isLine[1]) {
    TurnFromPlane(constraint, second, first, false, geometry);
  } else {
    CopyElement(first, geometry);
  }
  if (!inSketch && constraint.hinge) geometry.axis = *constraint.hinge;
  geometry.SetDefaultOffset(
      std::max(first.first.DistanceTo(geometry.centre), first.second.DistanceTo(geometry.centre)));
}
}  // namespace qor
