#include "PartKernel/solving/loading/QORMfCstStatusProvider.h"

#include <cmath>
#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/solving/loading/analysis_session.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/QORMfCstDistDirProvider.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORISpecAttrAccess.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTorus.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"

static constexpr double DistanceTolerance = 0.001, DegreeTolerance = QORRadianToDegree * 1e-6;
static constexpr double NotMeasured = -1;

static void TraceMeasured(double distanceOrAngle) {
  QORMfStatic::TraceCst("QORMfCstStatusProvider::oDistanceOrAngle", distanceOrAngle, 0);
}

static QORCstStatus TracedStatus(TracedCall& call, QORCstStatus status) {
  call.End(QORFStringCstStatus(status));
  return status;
}

// --- Are the elements there? ---

static QORListValQORBaseUnknown_var GeometriesOf(const QORIConnector_var& connector) {
  std::unique_ptr<QORMathTransformation> place(connector->GiveContext());
  return connector->Evaluate(QORGeometry::ClassName(), place.get());
}

// What stands behind an element, nothing for one that is lost.
static QORListValQORBaseUnknown_var ObjectsBehind(const QORBaseUnknown_var& element, int type) {
  if (!element) return {};
  QORIConnector_var connector = element;
  if (!connector) return {element};
  if (type != CstType_Reference) return GeometriesOf(connector);
  return qor::MovablesOf(connector);
}

QORCstStatus QORMfCstStatusProvider::IsFalseBrokenOrFalseUsr(const QORICst_var& constraint) {
  TracedCall call("QORMfCstStatusProvider::IsFalseBrokenOrFalseUsr", constraint);
  int type = constraint->GetCstType();
  QORBaseUnknown_var typeObject = constraint->GetCstObjectType();
  QORICstData_var data = typeObject;
  int number = data ? data->GetNbElements() : 0;
  QORBaseUnknown_var elements[3];
  constraint->GetElements(elements[0], elements[1], elements[2]);
  for (int i = 0; i < number && i < 3; ++i) {
    QORListValQORBaseUnknown_var objects = ObjectsBehind(elements[i], type);
    if (!objects.Size()) return TracedStatus(call, CstStatus_False_Broken);
    if (number == 2) elements[i] = objects[1];
  }
  QORIUsrCstType_var user = number == 2 ? typeObject : nullptr;
  bool refused = user && !user->ValidateSelectedElements(elements[0], elements[1]);
  return TracedStatus(call, refused ? CstStatus_False_Usr : CstStatus_True);
}

// --- Places and chamfers ---

QORCstStatus QORMfCstStatusProvider::ReferenceStatus(const QORICst_var& constraint) {
  TracedCall call("QORMfCstStatusProvider::ReferenceStatus", constraint);
  QORISpecAttrAccess_var attributes = constraint;
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintposition(attributes);
  int stored = attributes->Size(key);
  if (!stored) return TracedStatus(call, CstStatus_True);  // it holds wherever the element stands
  QORIMovable_var carrier = QORFFindMovable(constraint->GetElement1(), 3);
  if (!carrier) return TracedStatus(call, CstStatus_False_Broken);
  if (stored != 12) return TracedStatus(call, CstStatus_ERROR);
  double place[12];
  carrier->WorldPlace().GetCoef(place, 12);
  for (int i = 0; i < 12; ++i)
    if (std::abs(attributes->GetDouble(key, i + 1) - place[i]) > DistanceTolerance)
      return TracedStatus(call, CstStatus_False);
  return TracedStatus(call, CstStatus_True);
}

QORCstStatus QORMfCstStatusProvider::ChamferStatus(const QORICst_var& constraint) {
  TracedCall call("QORMfCstStatusProvider::ChamferStatus", constraint);
  QORBaseUnknown_var chamfer, first, second;
  constraint->GetElements(chamfer, first, second);
  double angle1, distance1, angle2, distance2;
  QORFReadChamfer3DCstValues(chamfer, first, second, angle1, distance1, angle2, distance2);

  const struct {
    double measured, tolerance;
  } values[] = {{distance1, DistanceTolerance},
                {angle1, DegreeTolerance},
                {distance2, DistanceTolerance},
                {angle2, DegreeTolerance}};

  QORRawColldouble stored = constraint->GetRealValues();
  for (int i = 0; i < 4; ++i)
    if (i >= stored.Size() || std::abs(values[i].measured - stored[i + 1]) > values[i].tolerance)
      return TracedStatus(call, CstStatus_False_Value);
  return TracedStatus(call, CstStatus_True);
}

// --- Measured from the geometry ---

static QORGeometry_var GeometryOf(const QORBaseUnknown_var& element) {
  if (QORGeometry_var own = element) return own;
  QORIConnector_var connector = element;
  QORListValQORBaseUnknown_var found = connector ? GeometriesOf(connector) : QORListValQORBaseUnknown_var();
  return found.First();
}

static double RadiusOf(const QORGeometry_var& geometry) {
  if (QORCylinder_var cylinder = geometry) return cylinder->radius();
  if (QORCircle_var circle = geometry) return circle->radius();
  if (QORSphere_var sphere = geometry) return sphere->radius();
  if (QORTorus_var torus = geometry) return torus->radius();
  return NotMeasured;
}

static double LengthOf(const QORGeometry_var& geometry) {
  QORLine_var line = geometry;
  if (!line) return NotMeasured;
  QORCrvLimits limits = line->limits();
  if (limits.IsEmpty()) return NotMeasured;
  return line->point(limits.low).DistanceTo(line->point(limits.high));
}

static double DistanceFromCentre(const QORMathPoint& centre, const QORGeometry_var& other) {
  if (QORPlane_var plane = other) return Distance(centre, plane->GetMathPlane());
  if (QORLine_var line = other) return Distance(centre, QORMathLine(line->GetOrigin(), line->GetDirection()));
  if (QORCylinder_var cylinder = other) {
    QORMathAxis axis = cylinder->GetAxis();
    return Distance(centre, QORMathLine(axis.GetOrigin(), axis.GetThirdDirection()));
  }
  return NotMeasured;
}

// Of the distance between two elements, the part along the direction of the third.
static double AlongThird(const QORICst_var& constraint, double distance) {
  QORBaseUnknown_var element1, element2, direction;
  constraint->GetElements(element1, element2, direction);
  if (!direction || distance == NotMeasured) return distance;
  QORFeatureType kind1, kind2;
  QORFGetType(element1, kind1, 1, nullptr);
  QORFGetType(element2, kind2, 1, nullptr);
  QORMathVector way =
      QORMfCstDistDirProvider::GetVectorFromGeometry(GeometryOf(element1), kind1, GeometryOf(element2), kind2);
  double angle = QORMfCstDistDirProvider::GetDirectedAngle(way, GeometryOf(direction));
  return std::abs(std::cos(angle * QORDegreeToRadian)) * distance;
}

// The solver has no distance from a circle: it counts from the centre.
static double DistanceFromCircle(const QORICst_var& constraint, const QORGeometry_var& geometry1) {
  QORGeometry_var geometry2 = GeometryOf(constraint->GetElement2());
  QORCircle_var circle1 = geometry1, circle2 = geometry2;
  if (!geometry2 || (!circle1 && !circle2)) return NotMeasured;
  QORMathPoint centre = (circle1 ? circle1 : circle2)->plane().GetOrigin();
  double distance = circle1 && circle2 ? centre.DistanceTo(circle2->plane().GetOrigin())
                                       : DistanceFromCentre(centre, circle1 ? geometry2 : geometry1);
  return AlongThird(constraint, distance);
}

QORCstStatus QORMfCstStatusProvider::CasesNotSupportedByTheSolver(const QORICst_var& constraint,
                                                                  double& oDistanceOrAngle) {
  TracedCall call("QORMfCstStatusProvider::CasesNotSupportedByTheSolver", constraint);
  oDistanceOrAngle = NotMeasured;
  int type = constraint->GetCstType();
  if (QORGeometry_var geometry = GeometryOf(constraint->GetElement1())) {
    if (type == CstType_Radius) oDistanceOrAngle = RadiusOf(geometry);
    if (type == CstType_Length) oDistanceOrAngle = LengthOf(geometry);
    if (type == CstType_Distance) oDistanceOrAngle = DistanceFromCircle(constraint, geometry);
    QORCone_var cone = type == CstType_AngleInternal ? geometry : nullptr;
    if (cone) oDistanceOrAngle = cone->semiAngle() * QORRadianToDegree;
  }
  TraceMeasured(oDistanceOrAngle);
  if (oDistanceOrAngle == NotMeasured) {
    if (type == CstType_Distance) return TracedStatus(call, CstStatus_True);  // the solver measures it
    TraceCstError("QORMfCstStatusProvider::CasesNotSupportedByTheSolver", 1);
    return TracedStatus(call, CstStatus_ERROR);
  }
  double tolerance = type == CstType_AngleInternal ? DegreeTolerance : DistanceTolerance;
  bool differs = std::abs(oDistanceOrAngle - constraint->GetRealValue()) >= tolerance;
  return TracedStatus(call, differs ? CstStatus_False_Value : CstStatus_True);
}

// --- Measured by the solver ---

static QORCstStatus StatusOfValidity(int code) {
  static constexpr QORCstStatus statuses[] = {CstStatus_True, CstStatus_False, CstStatus_False_Imp_Attr,
                                              CstStatus_False_Val_Attr, CstStatus_False_Value};
  return code >= 0 && code <= 4 ? statuses[code] : CstStatus_True;
}

static QORCstStatus AskSolver(const QORICst_var& constraint, double& distanceOrAngle) {
  RegisterSolverCallbacks(SolverUse::ReadStatus);
  QORISolverAccess_var access = constraint;
  if (!access || access->LoadAlone()) return CstStatus_False;
  int invalid = 0;
  access->GetValidity(&invalid, &distanceOrAngle);
  return StatusOfValidity(invalid);
}

QORCstStatus QORMfCstStatusProvider::UsingTheSolver(const QORICst_var& constraint, double& oDistanceOrAngle) {
  TracedCall call("QORMfCstStatusProvider::UsingTheSolver", constraint);
  QORCstStatus status = CstStatus_ERROR;
  QORError* error = qor::Guard([&] {
    AnalysisSession session;
    status = AskSolver(constraint, oDistanceOrAngle);
  });
  if (error) {
    TraceCstError("QORMfCstStatusProvider::UsingTheSolver", 1);
    Flush(error);
  }
  TraceMeasured(oDistanceOrAngle);
  return TracedStatus(call, status);
}
