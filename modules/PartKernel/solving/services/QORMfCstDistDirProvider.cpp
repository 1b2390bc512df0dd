#include "PartKernel/solving/services/QORMfCstDistDirProvider.h"

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSphere.h"

QORMathVector QORMfCstDistDirProvider::ProjectPointOnLine(const QORMathPoint& point, const QORMathLine& line) {
  TracedCall call("QORMfCstDistDirProvider::ProjectPointOnLine");
  return Projection(point, line) - point;
}

struct DirectedElement {
  QORBaseUnknown_var geometry;
  QORFeatureType kind;

  QORMathPoint Centre() const {
    if (kind == QORFeatureType_Point) return QORPoint_var(geometry)->GetPoint();
    if (kind == QORFeatureType_Circle) return QORCircle_var(geometry)->plane().GetOrigin();
    return QORSphere_var(geometry)->GetAxis().GetOrigin();
  }

  // A line itself, or the axis of a cylinder.
  QORMathLine Axis() const {
    if (kind == QORFeatureType_Line) {
      QORLine_var line = geometry;
      return QORMathLine(line->GetOrigin(), line->GetDirection());
    }
    QORMathAxis axis = QORCylinder_var(geometry)->GetAxis();
    return QORMathLine(axis.GetOrigin(), axis.GetThirdDirection());
  }
};

// How the vector of a pair is found.
enum class DirectedWay {
  Centres,           // from the first centre to the second
  CentreToAxis,      // from the first centre, square to the second axis
  AcrossFromFirst,   // square to both axes; when they are parallel, from the first to the second
  AcrossFromSecond,  // the same, but from the second to the first
};

struct DirectedPair {
  const char* name;
  QORFeatureType kind1, kind2;  // elements in the other order change places first
  DirectedWay way;
};

static const DirectedPair directedPairs[] = {
    {"Point-Point", QORFeatureType_Point, QORFeatureType_Point, DirectedWay::Centres},
    {"Point-Line", QORFeatureType_Point, QORFeatureType_Line, DirectedWay::CentreToAxis},
    {"Point-Sphere", QORFeatureType_Point, QORFeatureType_Sphere, DirectedWay::Centres},
    {"Point-Cylindre", QORFeatureType_Point, QORFeatureType_Cylinder, DirectedWay::CentreToAxis},
    {"Line-Line", QORFeatureType_Line, QORFeatureType_Line, DirectedWay::AcrossFromSecond},
    {"Line-Cylindre", QORFeatureType_Line, QORFeatureType_Cylinder, DirectedWay::AcrossFromFirst},
    {"Sphere-Sphere", QORFeatureType_Sphere, QORFeatureType_Sphere, DirectedWay::Centres},
    {"Sphere-Line", QORFeatureType_Sphere, QORFeatureType_Line, DirectedWay::CentreToAxis},
    {"Sphere-Cylindre", QORFeatureType_Sphere, QORFeatureType_Cylinder, DirectedWay::CentreToAxis},
    {"Cylindre-Cylindre", QORFeatureType_Cylinder, QORFeatureType_Cylinder, DirectedWay::AcrossFromSecond},
    {"Circle-Circle", QORFeatureType_Circle, QORFeatureType_Circle, DirectedWay::Centres}};

static void TraceDirectedCase(const char* name) { QORMfStatic::TraceCst(name, 0); }

static QORMathVector NormalOfPlane(const QORBaseUnknown_var& plane) {
  return QORPlane_var(plane)->GetMathPlane().GetNormal();
}

QORMathVector QORMfCstDistDirProvider::VectorBetween(const DirectedElement& element1, const DirectedElement& element2) {
  if (element1.kind == QORFeatureType_Plane) {
    TraceDirectedCase("Plan-*");
    return NormalOfPlane(element1.geometry);
  }
  if (element2.kind == QORFeatureType_Plane) {
    TraceDirectedCase("*-Plan");
    return NormalOfPlane(element2.geometry);
  }
  for (auto& pair : directedPairs) {
    bool inOrder = element1.kind == pair.kind1 && element2.kind == pair.kind2;
    bool reversed = element1.kind == pair.kind2 && element2.kind == pair.kind1;
    if (!inOrder && !reversed) continue;
    TraceDirectedCase(pair.name);
    const DirectedElement &first = inOrder ? element1 : element2, &second = inOrder ? element2 : element1;
    if (pair.way == DirectedWay::Centres) return second.Centre() - first.Centre();
    if (pair.way == DirectedWay::CentreToAxis) return ProjectPointOnLine(first.Centre(), second.Axis());
    QORMathLine axis1 = first.Axis(), axis2 = second.Axis();
    if (!axis1.GetDirection().IsParallel(axis2.GetDirection())) return axis1.GetDirection() ^ axis2.GetDirection();
    return pair.way == DirectedWay::AcrossFromFirst ? ProjectPointOnLine(axis1.GetOrigin(), axis2)
                                                    : ProjectPointOnLine(axis2.GetOrigin(), axis1);
  }
  TraceDirectedCase("Type not supported");
  return {};
}

QORMathVector QORMfCstDistDirProvider::GetVectorFromGeometry(const QORBaseUnknown_var& element1, QORFeatureType kind1,
                                                             const QORBaseUnknown_var& element2, QORFeatureType kind2) {
  TracedCall call("QORMfCstDistDirProvider::GetVectorFromGeometry");
  if (!element1 || kind1 == QORFeatureType_None) {
    call.End("ERROR no first element");
    return {};
  }
  QORMathVector vector;
  if (element2) {
    QORMfStatic::TraceCst("QORMfCstDistDirProvider::GetVectorFromGeometry 2 elements", 0);
    vector = VectorBetween({element1, kind1}, {element2, kind2});
  } else {
    QORMfStatic::TraceCst("QORMfCstDistDirProvider::GetVectorFromGeometry 1 element", 0);
    QORLine_var line = kind1 == QORFeatureType_Line ? element1 : nullptr;
    if (line) vector = line->GetDirection();
  }
  QORMfStatic::TraceCst("", vector.GetX(), vector.GetY(), vector.GetZ(), 0);
  return vector;
}

double QORMfCstDistDirProvider::GetDirectedAngle(const QORMathVector& vector, const QORBaseUnknown_var& direction) {
  TracedCall call("QORMfCstDistDirProvider::GetDirectedAngle", direction);
  if (QORLine_var line = direction) {
    TraceDirectedCase("Line");
    return call.Answer(vector.AngleTo(line->GetDirection()));
  }
  QORPlane_var plane = direction;
  if (!plane) return call.Answer(0.0);
  TraceDirectedCase("Plane");
  QORMathVector normal = plane->GetMathPlane().GetNormal();
  if (vector.IsParallel(normal)) {
    TraceDirectedCase("Parallel");
    return call.Answer(90.0);
  }
  QORMathVector along, across;
  vector.OrthoComponents(normal, along, across);
  return call.Answer(vector.AngleTo(across));
}
