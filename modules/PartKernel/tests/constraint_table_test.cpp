// Every driving constraint that the types allow and the solver knows is solved by an update of the part, from elements
// that stand askew. The geometry itself tells whether it holds.
#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"

namespace {
using Feature = QORISpecObject_var;

constexpr int Point = QORFeatureType_Point, Line = QORFeatureType_Line, Circle = QORFeatureType_Circle,
              Plane = QORFeatureType_Plane, Sphere = QORFeatureType_Sphere, Cylinder = QORFeatureType_Cylinder,
              Cone = QORFeatureType_Cone;

// An element as a point, line or plane, with a radius or the half angle of a cone.
struct Shape {
  explicit Shape(const Feature& element) {
    QORFGetType(element, kind, 1, nullptr);
    double numbers[6] = {};
    QORFGetBlocMath(element, kind, numbers);
    QORFGetBlocDim(element, kind, size);
    at = QORMathPoint(numbers);
    along = QORMathVector(numbers + 3);
  }

  bool IsPoint() const { return kind == Point || kind == Sphere; }

  QORFeatureType kind;
  QORMathPoint at;
  QORMathVector along;
  double size;
};

bool Near(double a, double b) { return std::abs(a - b) < 1e-6; }

double AngleBetween(const QORMathVector& a, const QORMathVector& b) {  // in degrees, 0 to 90
  double angle = a.AngleTo(b);
  return std::min(angle, 180 - angle);
}

// A plane is parallel to what its normal is square to.
bool AreParallel(const Shape& a, const Shape& b) {
  return Near(AngleBetween(a.along, b.along), (a.kind == Plane) == (b.kind == Plane) ? 0 : 90);
}

// The least distance of centres, axes and planes.
double Between(const Shape& a, const Shape& b) {
  QORMathVector gap = b.at - a.at;
  if (a.kind == Plane) return std::abs(gap * a.along);
  if (b.kind == Plane) return std::abs(gap * b.along);
  if (a.IsPoint()) return b.IsPoint() ? gap.Norm() : (gap ^ b.along).Norm();
  QORMathVector across = a.along ^ b.along;
  if (b.IsPoint() || across.Norm() < 1e-9) return (gap ^ a.along).Norm();
  return std::abs(gap * across) / across.Norm();
}

bool TouchesCone(const Shape& cone, const Shape& sphere) {
  double half = cone.size * QORDegreeToRadian, height = (sphere.at - cone.at) * cone.along;
  return Near(std::abs(std::cos(half) * Between(cone, sphere) - std::sin(half) * height), sphere.size);
}

// Two cones that touch have a line in common, through both apexes.
bool ConesTouch(const Shape& a, const Shape& b) {
  QORMathVector common = b.at - a.at;
  return Near(AngleBetween(common, a.along), a.size) && Near(AngleBetween(common, b.along), b.size) &&
         Near(Between(a, b), 0);
}

bool LiesOn(const Shape& a, const Shape& b) {
  double apart = a.at.DistanceTo(b.at);
  if (a.kind == Circle && b.kind == Sphere) return Near(Between(a, b), 0) && Near(std::hypot(apart, a.size), b.size);
  if (a.kind == Circle)
    return Near(Between(a, b), 0) && Near(apart * std::tan(b.size * QORDegreeToRadian), a.size) && AreParallel(a, b);
  if (a.kind == Cone) return Near(apart, 0) && AreParallel(a, b);
  if (a.kind == b.kind && !a.IsPoint()) return Near(Between(a, b), 0) && AreParallel(a, b);
  if (a.kind == b.kind) return Near(apart, 0);
  return Near(Between(a, b), a.size + b.size) && (a.IsPoint() || b.IsPoint() || AreParallel(a, b));
}

bool Holds(int type, const Shape& a, const Shape& b, double value) {
  if (b.kind == Circle || (b.kind == Cone && a.kind == Sphere)) return Holds(type, b, a, value);
  bool flat = (a.kind == Plane) != (b.kind == Plane) && !a.IsPoint() && !b.IsPoint();
  switch (type) {
    case CstType_On:
      return a.kind == Cone && b.kind == Sphere ? TouchesCone(a, b) : LiesOn(a, b);
    case CstType_Concentric:
      return Near(a.at.DistanceTo(b.at), 0);
    case CstType_Angle:
      return Near(AngleBetween(a.along, b.along), flat ? 90 - value : value);
    case CstType_Parallel:
      return AreParallel(a, b);
    case CstType_Perpend:
      return Near(AngleBetween(a.along, b.along), flat ? 0 : 90);
    case CstType_Tangent:
      if (a.kind == Cone) return b.kind == Cone ? ConesTouch(a, b) : TouchesCone(a, b);
      value = 0;
      [[fallthrough]];
    default:  // distances
      return Near(Between(a, b), a.size + value + b.size) && (!flat || AreParallel(a, b));
  }
}

struct CstTable : testing::Test, PartModel {
  Feature part = MakePart();
  QORICstFactory_var factory = container;

  Feature RoundFace(const QORBody_var& body) {
    Append(part, MakeDatum(body));
    return SelectRoundFace(body);
  }

  static bool IsSolved(int type, int kind1, int kind2) {
    int known = 0;
    Flush(qor::Guard([&] { known = QORFCheckTypeCst(type, kind1, kind2); }));
    return known == 1;
  }

  void Solve(int type, int kind1, int kind2) {
    SCOPED_TRACE(QORFStringCstType(type).ToUtf8() + " " + std::to_string(kind1) + " " + std::to_string(kind2));
    bool fits = type == CstType_On;
    Feature element1 = Element(kind1, false, fits), element2 = Element(kind2, true, fits);
    QORICst_var constraint = factory->CreateStdConstraint(type, element1, element2, 12, QORCstVal_Mode_Constrained);
    ASSERT_TRUE(constraint);
    EXPECT_EQ(TextOfError<QORMfErrUpdate>([&] { part->Update(nullptr); }), "no error");
    EXPECT_TRUE(Holds(type, Shape(element1), Shape(element2), 12));
    EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
    LifeCycleObject_var(constraint)->remove(0);
  }

  // The second of two elements stands elsewhere, askew and with another size.
  Feature Element(int kind, bool second, bool fits) {
    QORMathPoint at = second ? QORMathPoint(41, 23, 17) : QORMathPoint(0, 0, 0);
    QORMathVector along = second ? QORMathVector(0.3, 0.2, 1) : QORMathVector(0, 0, 1);
    double size = kind == Circle ? 4 : second && !fits ? 5 : 7;
    along.Normalize();
    QORMathPlane plane(at, along);
    QORMathAxis axis(at, plane.GetFirstDirection(), plane.GetSecondDirection(), along);
    switch (kind) {
      case Point:
        return MakeElement("Point", Geometry()->createPoint(at));
      case Line:
        return MakeElement("Line", Geometry()->createLine(at, at + 40 * along));
      case Circle:
        return MakeElement("Line", Geometry()->createCircle(plane, size));
      case Plane:
        return MakeElement("Plane", Geometry()->createPlane(plane));
      case Sphere:
        return RoundFace(qor::CreateSphere(Geometry(), axis, size));
      case Cylinder:
        return RoundFace(qor::CreateCylinder(Geometry(), axis, size, 50));
      default:
        return RoundFace(qor::CreateCone(Geometry(), axis, 0, 10, 30));
    }
  }
};
}  // namespace

TEST_F(CstTable, DrivingConstraintsHoldAfterAnUpdate) {
  const int kinds[] = {Point, Line, Plane, Sphere, Cylinder, Cone, Circle};
  for (int type : {CstType_Distance, CstType_On, CstType_Concentric, CstType_Tangent, CstType_Angle, CstType_Parallel,
                   CstType_Perpend})
    for (int kind1 : kinds)
      for (int kind2 : kinds)
        if (IsSolved(type, kind1, kind2)) Solve(type, kind1, kind2);
}

// Points have no sides, and a radius of 7 leaves no room for 12 within the cylinder.
TEST_F(CstTable, SignedDistancesHoldOnceTheyAreSolved) {
  for (auto& side : {QORCstVal_Side_Negative, QORCstVal_Side_Signed_FromOppositeValue})
    for (int kind : {Point, Cylinder}) {
      QORICst_var distance = factory->CreateStdConstraint(CstType_Distance, Element(kind, false, true),
                                                          Element(Point, true, true), 12, QORCstVal_Mode_Constrained);
      distance->SetCstAttrValue(QORCstAttr_Side, side, 0);
      EXPECT_NE(distance->ReadStatus(), CstStatus_True) << side << kind;
      part->Update(nullptr);
      EXPECT_EQ(distance->ReadStatus(), CstStatus_True) << side << kind;
      EXPECT_NEAR(distance->ReadDistance(), 12, 1e-6) << side << kind;
      LifeCycleObject_var(distance)->remove(0);
    }
}

TEST_F(CstTable, DirectionsOfSpaceCountToo) {
  Feature line = Element(Line, true, true), plane = Element(Plane, true, true);
  for (int type : {CstType_ParallelAxis, CstType_PerpendAxis})
    for (const Feature& element : {line, plane}) {
      QORICst_var constraint = factory->CreateStdConstraint(type, element, 0, QORCstVal_Mode_Constrained);
      ASSERT_TRUE(constraint);
      constraint->SetCstAttrValue(QORCstAttr_RefAxis, QORCstVal_RefAxis_2, 0);
      part->Update(nullptr);
      bool across = (type == CstType_PerpendAxis) != (element == plane);
      EXPECT_NEAR(AngleBetween(Shape(element).along, {0, 1, 0}), across ? 90 : 0, 1e-6) << type;
      EXPECT_EQ(constraint->ReadStatus(), CstStatus_True) << type;
      LifeCycleObject_var(constraint)->remove(0);
    }
}

TEST_F(CstTable, PlanesTurnAboutALineThatTheyShare) {
  Feature floor = Element(Plane, false, true), leaf = Element(Plane, true, true),
          hinge = MakeElement("Line", Geometry()->createLine(QORMathPoint(0, 5, 9), QORMathPoint(40, 5, 9)));
  QORICst_var angle =
      factory->CreateStdConstraint(CstType_AnglePlanar, floor, leaf, hinge, 30, QORCstVal_Mode_Constrained);
  ASSERT_TRUE(angle);
  part->Update(nullptr);
  Shape a(floor), b(leaf), line(hinge);
  EXPECT_NEAR(AngleBetween(a.along, b.along), 30, 1e-6);
  for (const Shape& plane : {a, b}) EXPECT_TRUE(AreParallel(plane, line) && Near(Between(plane, line), 0));
  EXPECT_EQ(angle->ReadStatus(), CstStatus_True);
}

// What is refused leaves nothing behind.
TEST_F(CstTable, TypesAllowKindsOfElements) {
  const int kinds[] = {Point, Line, Circle, Plane, Sphere, Cylinder, Cone};
  using Rows = std::vector<std::string>;
  // A row for each kind of the first element, with a letter for each kind of the second. A single row is for the kinds
  // of the first element alone. b: driving and measured, d: driving only, m: measured only.
  const Rows any = {"bbbbbbb"},
             directions = {".......", ".b.b...", ".......", ".b.b...", ".......", ".......", "......."},
             planes = {".......", ".......", ".......", "...b...", ".......", ".......", "......."};

  struct {
    const char* type;
    Rows rows;
    int third = QORFeatureType_None;
  } const cases[] = {
      {"Reference", {"ddddddd"}},
      {"Length", {".m....."}},
      {"Radius", {"..m.mm."}},
      {"MajorRadius", any},
      {"MinorRadius", any},
      {"AngleInternal", {"......m"}},
      {"ParallelAxis", {".b.b..."}},
      {"PerpendAxis", {".b.b..."}},
      {"Distance", {"bbmbbb.", "bbmbbb.", ".mmm...", "bbmbbb.", "bb.bbb.", "bbmbbb.", "......b"}},
      {"CylinderRadius", any},
      {"On", {"bb.bbb.", "bb.b.bb", "....b.b", "bb.b...", "b.b.b.b", "bb...b.", "..b.b.b"}},
      {"Concentric", any},
      {"MiddlePoint", any},
      {"Tangent", any},
      {"Angle", directions},
      {"Parallel", directions},
      {"Horizontal", any},
      {"Vertical", any},
      {"Perpend", directions},
      {"ChamferPerpend", planes},
      {"Chamfer", planes, Plane},
      {"AnglePlanar", planes, Line},
      {"DistanceDirected", {"bb.b...", "bb.b...", ".......", "bb.b...", "....b..", ".....b.", "......b"}, Line},
      {"Symmetry", any, Plane},
      {"Equidistant", any, Point},
  };

  // Selected faces go with their constraints.
  std::map<int, Feature> elements[3];
  auto take = [&](int place, int kind) {
    Feature& element = elements[place][kind];
    if (!element || !element->GetFeatContainer()) element = Element(kind, place, true);
    return element;
  };
  auto members = [&] { return container->ListMembers(QORISpecObject::ClassName()).Size(); };
  auto allowed = [&](const Feature& type, int kind1, int kind2, int kind3) {
    int modes = 0;
    for (int mode : {1, 2}) {
      Feature a = take(0, kind1), b = kind2 ? take(1, kind2) : nullptr, c = kind3 ? take(2, kind3) : nullptr;
      int before = members();
      QORICst_var made = factory->CreateUserConstraint(
          type, a, b, c, 12, mode == 1 ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained);
      if (made) {
        modes += mode;
        LifeCycleObject_var(made)->remove(0);
      } else {
        EXPECT_EQ(members(), before);
      }
    }
    return ".mdb"[modes];
  };
  for (auto& [name, rows, third] : cases) {
    QORUnicodeString text = QORUnicodeString("CstType_") + name;
    Feature type = FindStartUp(QORISpecObject::ClassName(), text, text, container);
    int second = QORICstData_var(type)->GetNbElements() > 1 ? Plane : QORFeatureType_None;
    Rows found(rows.size());
    for (size_t i = 0; i < rows.size(); ++i)
      for (int kind : kinds)
        found[i] += rows.size() == 1 ? allowed(type, kind, second, third) : allowed(type, kinds[i], kind, third);
    EXPECT_EQ(found, rows) << name;
  }
}
