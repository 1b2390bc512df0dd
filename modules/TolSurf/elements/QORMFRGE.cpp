#include "TolSurf/elements/QORMFRGE.h"

#include <algorithm>
#include <memory>

#include "NumKit/QORMathTransformation.h"
#include "TolSurf/association/QORMathRGE.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/elements/created_by_name.h"
#include "features/LifeCycleObject.h"
#include "geometry/QORGeometry.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "products/QORIConnector.h"

QOR_REGISTER(QORMFRGE, Implementation, "TolSurf", "QORNull")
QOR_ANSWERS(QORMFRGE, QORIRGE)
QOR_REGISTER(QORMFSphericalRGE, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMFCylindricalRGE, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMFPlanarRGE, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMFPrismaticRGE, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMFRevoluteRGE, Implementation, "TolSurf", "QORNull")
QOR_REGISTER(QORMFComplexRGE, Implementation, "TolSurf", "QORNull")
CREATED_BY_NAME(QORMFRGE, QORMFRGECreate)
CREATED_BY_NAME(QORMFSphericalRGE, QORMFSphericalRGECreate)
CREATED_BY_NAME(QORMFCylindricalRGE, QORMFCylindricalRGECreate)
CREATED_BY_NAME(QORMFPlanarRGE, QORMFPlanarRGECreate)
CREATED_BY_NAME(QORMFPrismaticRGE, QORMFPrismaticRGECreate)
CREATED_BY_NAME(QORMFRevoluteRGE, QORMFRevoluteRGECreate)
CREATED_BY_NAME(QORMFComplexRGE, QORMFComplexRGECreate)

QORMFRGE* NewRGE(QORMmrTTRSClass type, QOREarlyFeatContainer* container) {
  return NewMemberFor<QORMFRGE, QORMFSphericalRGE, QORMFCylindricalRGE, QORMFPlanarRGE, QORMFPrismaticRGE,
                      QORMFRevoluteRGE, QORMFComplexRGE>(type, container);
}

QORMFRGE::QORMFRGE() : Answers("MFRGE") {
  QORTTRSTraces::TraceTTRS("QORMFRGE::QORMFRGE() ", 0);
  DeclareAttributes();
}

QORMFRGE::QORMFRGE(QOREarlyFeatContainer* container) : Answers("MFRGE", container) {
  QORTTRSTraces::TraceTTRS("QORMFRGE::QORMFRGE(QOREarlyFeatContainer *cont) ", 0);
  DeclareAttributes();
}

QORMFRGE::QORMFRGE(const QORMFRGE& source) : Answers("QORMFRGE", source) { TakeType(); }

void QORMFRGE::DeclareAttributes() {
  TakeType();
  Declare("ReferencedGeom", "RGESpecObject", 1024, 1);
  Declare("AgregatedGeom", "RGEComponent", 1024, 1);
  Declare("Type", "RGEInteger", 1024, 0);
}

void QORMFRGE::NameAs(const char* prefix, int number) {
  SetNames((std::string(prefix) + "." + std::to_string(number)).c_str(), true, {});
}

HRESULT QORMFRGE::GetTTRSClass(QORMmrTTRSClass& type) {
  type = QORMmrTTRSClass_None;
  return S_OK;
}

QORMmrTTRSClass QORMFRGE::Class() {
  QORMmrTTRSClass type = QORMmrTTRSClass_None;
  GetTTRSClass(type);
  return type;
}

int QORMFRGE::GetType() {
  SelectAttribute("Type");
  return GetInteger(1);
}

QORISpecObject_var QORMFRGE::ElementAt(int position) {
  SelectAttribute(GetType() == RGEStorage::Referenced ? "ReferencedGeom" : "AgregatedGeom");
  return GetSpecObject(position);
}

// --- Its point, line and plane ---

struct QORMFRGE::Representation {
  const char* operation;
  QORMmrTTRSClass simple;  // of which it is the only element, at place 1
  int position;            // in the others
  std::vector<QORMmrTTRSClass> composite;
};

HRESULT QORMFRGE::Represent(const Representation& which, QORBaseUnknown_var& element) {
  std::string name = std::string("QORMFRGE::") + which.operation;
  QORTTRSTraces::TraceTTRS(name.c_str(), 0);
  bool isSimple = Class() == which.simple;
  bool isPart = std::find(which.composite.begin(), which.composite.end(), Class()) != which.composite.end();
  int storage = GetType();
  if ((isSimple || isPart) && storage == RGEStorage::OwnedFace) return E_FAIL;
  if ((!isSimple && !isPart) || storage < 0 || storage > RGEStorage::OwnedDatums) {
    QORTTRSTraces::TraceTTRS((" " + name + " => ECHEC").c_str(), 0);
    return E_FAIL;
  }
  element = ElementAt(isSimple ? 1 : which.position);
  return S_OK;
}

HRESULT QORMFRGE::GetPointRepresentation(QORBaseUnknown_var& point) {
  static const Representation which{
      "GetPointRepresentation", QORMmrTTRSClass_Spherical, 2, {QORMmrTTRSClass_Revolute, QORMmrTTRSClass_Complex}};
  return Represent(which, point);
}

HRESULT QORMFRGE::GetLineRepresentation(QORBaseUnknown_var& line) {
  static const Representation which{"GetLineRepresentation",
                                    QORMmrTTRSClass_Cylindrical,
                                    3,
                                    {QORMmrTTRSClass_Prismatic, QORMmrTTRSClass_Revolute, QORMmrTTRSClass_Complex}};
  return Represent(which, line);
}

HRESULT QORMFRGE::GetPlaneRepresentation(QORBaseUnknown_var& plane) {
  static const Representation which{
      "GetPlaneRepresentation", QORMmrTTRSClass_Planar, 4, {QORMmrTTRSClass_Prismatic, QORMmrTTRSClass_Complex}};
  return Represent(which, plane);
}

HRESULT QORMFRGE::GetReferencedGeometry(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane) {
  QORBaseUnknown_var pointElement, lineElement, planeElement;
  GetPointRepresentation(pointElement);
  GetLineRepresentation(lineElement);
  GetPlaneRepresentation(planeElement);
  point = pointElement;
  line = lineElement;
  plane = planeElement;
  return S_OK;
}

HRESULT QORMFRGE::GetReferencedGeometry(QORBaseUnknown_var& geometry) {
  QORTTRSTraces::TraceTTRS("QORMFRGE::GetReferencedGeometry", 0);
  int storage = GetType();
  if (storage == RGEStorage::OwnedFace) {
    geometry = ElementAt(1);
    return S_OK;
  }
  if (storage != RGEStorage::Referenced && storage != RGEStorage::OwnedDatums) return E_FAIL;
  if (QORISpecObject_var single = storage == RGEStorage::Referenced ? ElementAt(1) : nullptr) {
    geometry = single;
    return S_OK;
  }
  QORBaseUnknown_var elements[3], only;
  GetPointRepresentation(elements[0]);
  GetLineRepresentation(elements[1]);
  GetPlaneRepresentation(elements[2]);
  int present = 0;
  for (const QORBaseUnknown_var& element : elements)
    if (element) {
      only = element;
      ++present;
    }
  if (present == 1) geometry = only;
  return S_OK;
}

// A connector has no geometry of its own, but shows that of a part where its product stands.
static QORBaseUnknown_var FollowConnector(const QORBaseUnknown_var& element) {
  QORIConnector_var connector = element;
  if (!connector || QORGeometry_var(element)) return element;
  std::unique_ptr<QORMathTransformation> place(connector->GiveContext());
  return connector->Evaluate(QORGeometry::ClassName(), place.get()).First();
}

HRESULT QORMFRGE::GetMathRGE(QORMathRGE*& element) {
  QORMathPoint point;
  QORMathLine line;
  QORMathPlane plane;
  QORBaseUnknown_var geometry;
  GetReferencedGeometry(geometry);
  if (geometry) {
    geometry = FollowConnector(geometry);
    // A face that is lost, or of another kind now, would seem to lie at the origin.
    if (QORTTRSServices::GetTTRSClass(geometry) != Class()) return E_FAIL;
    QORTTRSServices::GetMathPoint(geometry, point);
    QORTTRSServices::GetMathLine(geometry, line);
    QORTTRSServices::GetMathPlane(geometry, plane);
  } else {
    QORPoint_var itsPoint;
    QORLine_var itsLine;
    QORPlane_var itsPlane;
    GetReferencedGeometry(itsPoint, itsLine, itsPlane);
    QORTTRSServices::GetMathPoint(itsPoint, point);
    QORTTRSServices::GetMathLine(itsLine, line);
    QORTTRSServices::GetMathPlane(itsPlane, plane);
  }
  QORMathRGE* made = NewMathRGE(Class(), point, line, plane);
  if (!made) return E_FAIL;
  element = made;
  return S_OK;
}

// --- Another geometry in its place ---

HRESULT QORMFRGE::ReplaceReferencedGeometry(QORPoint_var&, QORLine_var&, QORPlane_var&) { return E_FAIL; }

static bool StandForTheSame(const QORMathRGE& a, const QORMathRGE& b) {
  constexpr double tolerance = 0.0001;
  QORMathPoint point1, point2;
  QORMathLine line1, line2;
  QORMathPlane plane1, plane2;
  a.GetMathPoint(point1);
  b.GetMathPoint(point2);
  a.GetMathLine(line1);
  b.GetMathLine(line2);
  a.GetMathPlane(plane1);
  b.GetMathPlane(plane2);
  bool isParallel = line1.GetDirection().IsParallel(line2.GetDirection());
  double t1, t2;
  long diagnostic;
  switch (a.GetTTRSclass()) {
    case QORMmrTTRSClass_Spherical:
      return point1.DistanceTo(point2) < tolerance;
    case QORMmrTTRSClass_Cylindrical:
    case QORMmrTTRSClass_Revolute:
      return isParallel && Distance(line1, line2, t1, t2, diagnostic) < tolerance;
    case QORMmrTTRSClass_Planar:
      return plane1.GetNormal().IsParallel(plane2.GetNormal());  // at any distance
    case QORMmrTTRSClass_Prismatic:
      return isParallel;
    default:
      return true;
  }
}

HRESULT QORMFRGE::ReplaceReferencedGeometry(QORBaseUnknown_var& geometry) {
  QORIRGE_var user;
  if (!geometry || QORTTRSServices::RetrieveRGE(geometry, user) != S_OK || user) return E_FAIL;
  if (QORTTRSServices::GetTTRSClass(geometry) != Class()) return E_FAIL;
  QORMathRGE *own = nullptr, *other = nullptr;
  GetMathRGE(own);
  QORTTRSServices::GetMathRGE(geometry, other);
  std::unique_ptr<QORMathRGE> held1(own), held2(other);
  if (!own || !other || !StandForTheSame(*own, *other)) return E_FAIL;

  QORISpecObject_var before = ElementAt(1);
  if (!before) return E_FAIL;  // a point, a line and a plane: one geometry cannot take their place
  HRESULT result = SetSpecObject(geometry, 1);
  bool wasOwned = GetType() != RGEStorage::Referenced;
  if (result == S_OK && wasOwned)
    if (LifeCycleObject_var life = before) life->remove(0);
  return result;
}

void QORMFRGE::remove(int) {
  QORTTRSTraces::TraceTTRS("QORMFRGE::remove de", name, 0);
  remove(0, 1);
}
