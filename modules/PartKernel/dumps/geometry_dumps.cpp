// The values of geometry: of what a feature or a selection answers as, and the cells of a body.
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/lines.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSphere.h"

using namespace dumps;

namespace {
struct Number {
  double value;
};

QORMfTrace& operator<<(QORMfTrace& out, const Number& number) {
  QORString text;
  QORMfBRepDump::DumpAff(number.value, text);
  return out << text.CastToCharPtr();
}

struct Triple {
  template <class Place>
  explicit Triple(const Place& place) {
    place.GetCoord(values);
  }

  double values[3];
};

QORMfTrace& operator<<(QORMfTrace& out, const Triple& triple) {
  auto& [x, y, z] = triple.values;
  return out << "(" << Number{x} << "," << Number{y} << "," << Number{z} << ")";
}
}  // namespace

// --- Plain values ---

void QORMfBRepDump::DumpPlane(const QORMathPlane& plane) {
  WriteLine(" plane : o", Triple(plane.GetOrigin()), "  n", Triple(plane.GetNormal()), " ");
}

void QORMfBRepDump::DumpCylinder(const QORMathPoint& origin, const QORMathVector& axis, const double& radius) {
  WriteLine(" cylinder : o", Triple(origin), "  v", Triple(axis), "  r(", Number{radius}, ")");
}

void QORMfBRepDump::DumpCone(const QORMathPoint& origin, const QORMathVector& axis, const double& radius,
                             const QORMathPoint& apex, const double& angle) {
  WriteLine(" cone : o", Triple(origin), "  v", Triple(axis), "  sr(", Number{radius}, ") a", Triple(apex), " sa(",
            Number{angle}, ")");
}

void QORMfBRepDump::DumpSphere(const QORMathPoint& centre, const double& radius) {
  WriteLine(" sphere : o", Triple(centre), "  r(", Number{radius}, ")");
}

void QORMfBRepDump::DumpLine(const QORMathPoint& origin, const QORMathDirection& direction) {
  WriteLine(" line : o", Triple(origin), "  v", Triple(direction));
}

void QORMfBRepDump::DumpLine(const QORMathLine& line) { DumpLine(line.GetOrigin(), line.GetDirection()); }

void QORMfBRepDump::DumpCircle(const QORMathPoint& centre, const double& radius) {
  WriteLine(" circle : o", Triple(centre), "  r(", Number{radius}, ")");
}

void QORMfBRepDump::DumpPoint(const QORMathPoint& point) { WriteLine(" point : ", Triple(point), " "); }

void QORMfBRepDump::DumpVector(const QORMathVector& vector) { WriteLine(" vector : ", Triple(vector), " "); }

// --- Geometry ---

void QORMfBRepDump::DumpPlane(const QORPlane_var& plane) {
  if (plane) DumpPlane(plane->GetMathPlane());
}

void QORMfBRepDump::DumpCylinder(const QORCylinder_var& cylinder) {
  if (!cylinder) return;
  QORMathAxis axis = cylinder->GetAxis();
  DumpCylinder(axis.GetOrigin(), axis.GetThirdDirection(), cylinder->radius());
}

void QORMfBRepDump::DumpCone(const QORCone_var& cone) {
  if (!cone) return;
  QORMathAxis axis = cone->GetAxis();
  DumpCone(axis.GetOrigin(), axis.GetThirdDirection(), cone->GetStartRadius(), cone->apex(), cone->semiAngle());
}

void QORMfBRepDump::DumpSphere(const QORSphere_var& sphere) {
  if (sphere) DumpSphere(sphere->GetAxis().GetOrigin(), sphere->radius());
}

void QORMfBRepDump::DumpLine(const QORLine_var& line) {
  if (line) DumpLine(line->GetOrigin(), line->GetDirection());
}

void QORMfBRepDump::DumpCircle(const QORCircle_var& circle) {
  if (circle) DumpCircle(circle->plane().GetOrigin(), circle->radius());
}

void QORMfBRepDump::DumpPoint(const QORPoint_var& point) {
  if (point) DumpPoint(point->GetPoint());
}

template <class Kind>
static bool DumpAs(const QORGeometry_var& geometry, void (*dump)(const qor::Var<Kind>&)) {
  qor::Var<Kind> kind = geometry;
  if (kind) dump(kind);
  return bool(kind);
}

void QORMfBRepDump::DumpGeometry(const QORGeometry_var& geometry) {
  DumpAs<QORPlane>(geometry, DumpPlane) || DumpAs<QORCylinder>(geometry, DumpCylinder) ||
      DumpAs<QORCone>(geometry, DumpCone) || DumpAs<QORSphere>(geometry, DumpSphere) ||
      DumpAs<QORLine>(geometry, DumpLine) || DumpAs<QORCircle>(geometry, DumpCircle) ||
      DumpAs<QORPoint>(geometry, DumpPoint);
}

void QORMfBRepDump::DumpDelegatedGeometry(const QORBaseUnknown_var& object) {
  static constexpr struct {
    const char *word, *interfaceName;
  } kinds[] = {{"QORPlane", "QORPlane"},
               {"QORCylinder", "QORCylinder"},
               {"QORCone", "QORCone"},
               {"QORSphere", "QORSphere"},
               {"QORorus", "QORTorus"},  // what reads traces knows the word so
               {"QORElementarySurface", "QORElementarySurface"},
               {"QORRevolutionSurface", "QORRevolutionSurface"},
               {"QORTabulatedCylinder", "QORTabulatedCylinder"},
               {"QORBSplineSurface", "QORBSplineSurface"},
               {"QORBoundedSurface", "QORBoundedSurface"},
               {"QORSurface", "QORSurface"},
               {"QORLine", "QORLine"},
               {"QORCircle", "QORCircle"},
               {"QORCurve", "QORCurve"},
               {"QORPoint", "QORPoint"}};

  QORGeometry_var geometry = object;
  if (!geometry) return WriteLine(comWarning, " ne delegue pas a la geometry");
  std::vector<const char*> words;
  for (auto& kind : kinds)
    if (qor::Take(object->QueryInterface(kind.interfaceName))) words.push_back(kind.word);
  Write(comment, "delegue au QORGeometry : ", QORMfGetTag(object), ", adhere a [");
  WriteList(words, [](const char* word) { Write(word); });
  Write("]", endl);
  DumpGeometry(geometry);
}

void QORMfBRepDump::DumpSolid(const QORBody_var& body) {
  if (!body) return WriteLine(" body is NULL ");
  bool isDone = Guarded("Dump Body", [&] {
    WriteLine(" body ", QORMfGetTag(body), "<", body->IsA(), ",", body->GetImpl()->IsA(), " > ");
    static constexpr const char* captions[] = {" vertex [ ", " edges [ ", " faces [ "};
    for (int dimension : {2, 1, 0}) {
      Write(comment, captions[dimension]);
      for (const QORCell_var& cell : body->cells(dimension)) Write(cell->tag(), " , ");
      Write(" ]", endl);
    }
  });
  if (!isDone) Write(endl);
}
