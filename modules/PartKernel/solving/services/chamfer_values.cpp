// Measures chamfers: how far a chamfer begins from the corner that it cuts off, on either side, and at which angles.
#include <cmath>
#include <optional>

#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/IDMCurve2D.h"
#include "knowledge/outside/IDMLine2D.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

static constexpr double chamferTolerance = 0.001;

static long FailChamfer(TracedCall& call, int error) {
  call.End("ERROR " + QORUnicodeString(std::to_string(error)));
  return E_FAIL;
}

struct Segment2D {
  QORMathPoint2D start, end;

  QORMathVector2D Direction() const { return end - start; }
};

static bool IsSamePoint2D(const QORMathPoint2D& a, const QORMathPoint2D& b) {
  return std::abs(a.GetX() - b.GetX()) < chamferTolerance && std::abs(a.GetY() - b.GetY()) < chamferTolerance;
}

static bool IsDrawingLine(const QORBaseUnknown_var& element) {
  return IDMLine2D_var(element) && IDMCurve2D_var(element);
}

static std::optional<Segment2D> ReadDrawingLine(const QORBaseUnknown_var& element) {
  if (!IsDrawingLine(element)) return {};
  IDMCurve2D_var curve = element;
  double start[2], end[2];
  curve->GetStartPoint(start);
  curve->GetEndPoint(end);
  return Segment2D{QORMathPoint2D(start), QORMathPoint2D(end)};
}

static std::optional<Segment2D> ReadSketchLine(const QORBaseUnknown_var& element) {
  QORI2DLine_var line = element;
  QORI2DCurve_var curve = element;
  if (!line || !curve) return {};
  Segment2D segment;
  curve->GetStartPoint(segment.start);
  curve->GetEndPoint(segment.end);
  return segment;
}

// Lines of a sketch are read while it is open; one that somebody edits stays open.
class SketchReading {
 public:
  explicit SketchReading(const QORISketch_var& read) {
    if (!read || read->IsOpen()) return;
    sketch = read;
    sketch->Open();
  }

  SketchReading(const SketchReading&) = delete;

  ~SketchReading() {
    if (sketch) sketch->Close(0);
  }

 private:
  QORISketch_var sketch;
};

// The end of the chamfer that touches the line, else null.
static const QORMathPoint2D* Contact2D(const Segment2D& chamfer, const Segment2D& line) {
  for (auto* end : {&chamfer.start, &chamfer.end})
    if (IsSamePoint2D(*end, line.start) || IsSamePoint2D(*end, line.end)) return end;
  return nullptr;
}

static Segment2D Perpendicular2D(const Segment2D& line, const QORMathPoint2D& through) {
  QORMathVector2D normal(line.start.GetY() - line.end.GetY(), line.end.GetX() - line.start.GetX());
  return {through, through + normal * (normal * (through - line.start))};
}

static long Chamfer2DValues(const Segment2D& chamfer, const Segment2D& line2, const std::optional<Segment2D>& given3,
                            TracedCall& call, double& angle1, double& distance1, double& angle2, double& distance2) {
  const QORMathPoint2D* contact2 = Contact2D(chamfer, line2);
  if (!contact2) return FailChamfer(call, 2);
  const QORMathPoint2D* other = contact2 == &chamfer.start ? &chamfer.end : &chamfer.start;
  const QORMathPoint2D* contact3 = given3 ? Contact2D(chamfer, *given3) : other;
  if (!contact3) return FailChamfer(call, 3);
  if (contact3 == contact2) return FailChamfer(call, 4);

  Segment2D line3 = given3 ? *given3 : Perpendicular2D(line2, *other);
  QORMathVector2D d2 = line2.Direction(), d3 = line3.Direction();
  double cross = d2 ^ d3;
  if (std::abs(cross) < chamferTolerance) return FailChamfer(call, 5);
  QORMathPoint2D corner = line2.start + d2 * (((line3.start - line2.start) ^ d3) / cross);

  distance1 = corner.DistanceTo(*contact2);
  distance2 = corner.DistanceTo(*contact3);
  if (distance1 < chamferTolerance || distance2 < chamferTolerance) return FailChamfer(call, 6);
  // The corner and both ends make a triangle of known sides.
  double length = contact2->DistanceTo(*contact3);
  auto angle = [length](double at, double opposite) {
    return std::acos((at * at + length * length - opposite * opposite) / (2 * length * at)) * QORRadianToDegree;
  };
  angle1 = angle(distance1, distance2);
  angle2 = angle(distance2, distance1);
  return 0;
}

long QORFReadChamfer2DCstValues(const QORBaseUnknown_var& chamfer, const QORBaseUnknown_var& line2,
                                const QORBaseUnknown_var& line3, double& angle1, double& distance1, double& angle2,
                                double& distance2) {
  TracedCall call("QORFReadChamfer2DCstValues", chamfer, line2, line3);
  for (double* value : {&angle1, &distance1, &angle2, &distance2}) *value = 0;
  bool drawn = IsDrawingLine(chamfer) && IsDrawingLine(line2);
  QORI2DWFGeometry_var element = drawn ? nullptr : chamfer;
  SketchReading reading(element ? element->GetSketch() : nullptr);
  auto read = drawn ? ReadDrawingLine : ReadSketchLine;
  std::optional<Segment2D> segment1 = read(chamfer), segment2 = read(line2), segment3 = read(line3);
  if (!segment1 || !segment2) return FailChamfer(call, 1);
  if (line3 && !segment3) return FailChamfer(call, 3);
  return Chamfer2DValues(*segment1, *segment2, segment3, call, angle1, distance1, angle2, distance2);
}

// The distance between two edges, each where two planes meet; empty unless the edges are parallel and apart.
static std::optional<double> EdgeDistance(const QORMathPlane& a1, const QORMathPlane& a2, const QORMathPlane& b1,
                                          const QORMathPlane& b2) {
  QORMathLine edgeA, edgeB;
  if (a1.Intersect(a2, edgeA) != 1 || b1.Intersect(b2, edgeB) != 1) return {};
  double onA, onB;
  long diagnostic;
  double distance = Distance(edgeA, edgeB, onA, onB, diagnostic);
  if (diagnostic) return {};
  return distance;
}

static long PlaneChamferValues(const QORMathPlane& chamfer, const QORMathPlane& face2, const QORMathPlane& face3,
                               TracedCall& call, double& angle1, double& distance1, double& angle2, double& distance2) {
  QORMathVector n1 = chamfer.GetNormal(), n2 = face2.GetNormal(), n3 = face3.GetNormal();
  if (std::abs(QORMath3x3Matrix(n1, n2, n3).Determinant()) > chamferTolerance) return FailChamfer(call, 2);
  angle1 = n1.AngleTo(n2);
  angle2 = n1.AngleTo(n3);
  std::optional<double> on2 = EdgeDistance(chamfer, face2, face2, face3);
  if (!on2) return FailChamfer(call, 3);
  distance1 = *on2;
  std::optional<double> on3 = EdgeDistance(chamfer, face3, face2, face3);
  if (!on3) return FailChamfer(call, 4);
  distance2 = *on3;
  return 0;
}

// Round a cylinder's end the chamfer is a cone about the same axis.
static long ConeChamferValues(const QORCone_var& chamfer, const QORPlane_var& face, const QORCylinder_var& cylinder,
                              TracedCall& call, double& angle1, double& distance1, double& angle2, double& distance2) {
  QORMathAxis coneAxis = chamfer->GetAxis(), cylinderAxis = cylinder->GetAxis();
  QORMathVector direction = cylinderAxis.GetThirdDirection();
  QORMathPoint origin;
  QORMathVector normal;
  face->originAndNormal(origin, normal);
  if (!coneAxis.GetThirdDirection().IsParallel(direction)) return FailChamfer(call, 5);
  if (!(coneAxis.GetOrigin() - cylinderAxis.GetOrigin()).IsParallel(direction)) return FailChamfer(call, 6);
  if (!normal.IsParallel(direction)) return FailChamfer(call, 7);
  double angle = chamfer->complementAngle(), radius = cylinder->radius();
  double height = face->GetMathPlane().DistanceTo(coneAxis.GetOrigin());
  angle1 = angle * QORRadianToDegree;
  angle2 = 90 - angle1;
  distance1 = height / std::tan(angle) - radius;
  distance2 = height - radius * std::tan(angle);
  return 0;
}

long QORFReadChamfer3DCstValues(const QORBaseUnknown_var& chamfer, const QORBaseUnknown_var& face2,
                                const QORBaseUnknown_var& face3, double& angle1, double& distance1, double& angle2,
                                double& distance2) {
  TracedCall call("QORFReadChamfer3DCstValues", chamfer, face2, face3);
  for (double* value : {&angle1, &distance1, &angle2, &distance2}) *value = 0;
  QORPlane_var plane1 = chamfer, plane2 = face2, plane3 = face3;
  if (plane1 && plane2 && plane3)
    return PlaneChamferValues(plane1->GetMathPlane(), plane2->GetMathPlane(), plane3->GetMathPlane(), call, angle1,
                              distance1, angle2, distance2);
  QORCone_var cone = chamfer;
  QORCylinder_var cylinder = face3;
  if (cone && plane2 && cylinder)
    return ConeChamferValues(cone, plane2, cylinder, call, angle1, distance1, angle2, distance2);
  return FailChamfer(call, 1);
}
