// What all work on constraints shares: codes and texts, the trace, geometry of elements, angles and chamfers.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "NumKit/QORMathPlane.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/solving/services/QORMfCstDistDirProvider.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "PartKernel/tests/doubles.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCircle.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/IDMCurve2D.h"
#include "knowledge/outside/IDMLine2D.h"

// A line of a drawing.
class DrawnLine : public qor::Answers<qor::Object, IDMLine2D, IDMCurve2D> {
  QOR_CLASS(DrawnLine, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  DrawnLine(double x1, double y1, double x2, double y2) : ends{x1, y1, x2, y2} {}

  void GetStartPoint(double point[2]) override { std::copy_n(ends, 2, point); }

  void GetEndPoint(double point[2]) override { std::copy_n(ends + 2, 2, point); }

 private:
  double ends[4];
};
QOR_REGISTER(DrawnLine, Implementation, "Test")
QOR_ANSWERS(DrawnLine, IDMLine2D)
QOR_ANSWERS(DrawnLine, IDMCurve2D)

class AngleDouble : public EmptyConstraint {
  QOR_CLASS(AngleDouble, QORBaseUnknown)

  int GetCstType() const override { return CstType_Angle; }

  QORUnicodeString GetCstAttrValue(const QORUnicodeString& name) const override {
    return name == QORCstAttr_Side ? side : orientation;
  }

  QORUnicodeString orientation, side;
};
QOR_REGISTER(AngleDouble, Implementation, "Test")
QOR_ANSWERS(AngleDouble, QORICst)

namespace {
TEST(ConstraintTypes, CodesAndNamesLeadToEachOther) {
  for (int type : QORFListCstType()) EXPECT_EQ(QORFIntCstType(QORFStrCstType(type)), type);
  EXPECT_EQ(QORFStrCstType(CstType_AngleInternal), QORCstVal_Type_AngleInternal);
  EXPECT_EQ(QORFStringCstType(CstType_DistanceDirected), "DistanceDirected");
  EXPECT_EQ(QORFIntCstType("CstType_Horizontal"), CstType_Reference);
  QORError* error = qor::Guard([] { QORFStringCstType(99); });
  EXPECT_TRUE(dynamic_cast<QORMfErrNotYetImplemented*>(error));
  Flush(error);
}

TEST(ConstraintTypes, JoinKindsInEitherOrder) {
  constexpr int Point = 1, Line = 21, Circle = 22, Sphere = 32, Cylinder = 33, Cone = 34, Line2D = 212, Refused = 9;

  struct {
    int type, kind1, kind2, result;
  } cases[] = {{CstType_Distance, Cone, Cone, -1},        {CstType_On, Cone, Cone, 1},
               {CstType_On, Circle, Sphere, 1},           {CstType_On, Sphere, Circle, 1},
               {CstType_Distance, Sphere, Circle, 0},     {CstType_On, Point, Circle, Refused},
               {CstType_On, Circle, Point, Refused},      {CstType_Chamfer, Line2D, Line, 1},
               {CstType_Distance, Line, Line2D, Refused}, {CstType_Concentric, Cylinder, Cylinder, 0}};

  for (auto& [type, kind1, kind2, result] : cases) {
    int found = Refused;
    QORError* error = qor::Guard([&] { found = QORFCheckTypeCst(type, kind1, kind2); });
    EXPECT_EQ(found, result) << type << " " << kind1 << " " << kind2;
    EXPECT_EQ(dynamic_cast<QORMfErrInvalidType*>(error) != nullptr, result == Refused);
    Flush(error);
  }
}

TEST(ConstraintTrace, IndentsCallsAndEndsThemOnErrors) {
  std::string written;
  qor::SetTraceSink([&](const char*, const char* text) { written += text; });
  QORTrace("MFCST").Activate();
  qor::Guard([] {
    TracedCall call("Outer", QORBaseUnknown_var());
    QORMfStatic::TraceCst("at", 1, 2.5, 3, 0);
    TracedCall inner("Inner");
    inner.Answer(ConstrainedOnly);
    QORMfStatic::SetTraceCstOff();
    QORMfStatic::TraceCst("unseen", 1);
    QORMfStatic::SetTraceCstOn();
    qor::Raise(new QORInternalError);
  })->Release();
  QORTrace("MFCST").Unactivate();
  qor::SetTraceSink(nullptr);
  EXPECT_EQ(written,
            "IN  Outer (NULL_var)\n"
            "       at 1, 2.5, 3\n"
            "   IN  Inner\n"
            "   OUT Inner ConstrainedOnly\n"
            "OUT Outer\n");
  EXPECT_EQ(QORMfStatic::GetTraceCstLevel(), 0);
}

struct ConstrainedGeometry : testing::Test {
  QORGeoFactory_var factory = qor::CreateGeoFactory();

  QORBaseUnknown_var Line(QORMathPoint origin, QORMathVector direction) {
    return factory->createLine(origin, QORMathDirection(direction));
  }

  QORBaseUnknown_var Plane(QORMathPoint origin, QORMathVector normal) {
    return factory->createPlane(QORMathPlane(origin, normal));
  }
};

TEST_F(ConstrainedGeometry, DirectedDistances) {
  QORBaseUnknown_var point = factory->createPoint({1, 2, 3}), alongX = Line({0, 0, 0}, QORMathI),
                     above = Line({5, 0, 4}, QORMathI), alongY = Line({0, 0, 9}, QORMathJ),
                     plane = Plane({0, 0, 0}, QORMathK),
                     circle1 = factory->createCircle(QORMathPlane({0, 0, 0}, QORMathK), 2),
                     circle2 = factory->createCircle(QORMathPlane({3, 0, 4}, QORMathK), 2);

  struct {
    QORBaseUnknown_var element1, element2;
    QORMathVector vector;
  } cases[] = {{point, alongX, {0, -2, -3}}, {alongX, point, {0, -2, -3}},  {alongX, above, {0, 0, -4}},
               {alongX, alongY, {0, 0, 1}},  {alongY, alongX, {0, 0, -1}},  {point, plane, {0, 0, 1}},
               {alongX, nullptr, {1, 0, 0}}, {circle1, circle2, {3, 0, 4}}, {circle1, alongX, {0, 0, 0}}};

  for (auto& [element1, element2, expected] : cases) {
    QORFeatureType kind1, kind2 = QORFeatureType_None;
    QORFGetType(element1, kind1, 1, nullptr);
    if (element2) QORFGetType(element2, kind2, 1, nullptr);
    QORMathVector vector = QORMfCstDistDirProvider::GetVectorFromGeometry(element1, kind1, element2, kind2);
    EXPECT_NEAR((vector - expected).Norm(), 0, 1e-12) << kind1 << " " << kind2;
  }
  EXPECT_NEAR(QORMfCstDistDirProvider::GetDirectedAngle({-1, 0, 0}, alongX), 180, 1e-9);
  EXPECT_NEAR(QORMfCstDistDirProvider::GetDirectedAngle({0, 0, 2}, plane), 90, 1e-9);
  EXPECT_NEAR(QORMfCstDistDirProvider::GetDirectedAngle({0, 1, 1}, plane), 45, 1e-9);
}

TEST_F(ConstrainedGeometry, Chamfers) {
  using testing::DoubleNear, testing::ElementsAre;
  auto near = [](double value) { return DoubleNear(value, 1e-9); };
  auto drawn = [](double x1, double y1, double x2, double y2) {
    return qor::Take(qor::Unknown(new DrawnLine(x1, y1, x2, y2)));
  };
  std::vector<double> v(4);
  QORBaseUnknown_var base = drawn(0, 0, 8, 0);
  QORBaseUnknown_var chamfer = drawn(8, 0, 10, 2);
  EXPECT_EQ(QORFReadChamfer2DCstValues(chamfer, base, nullptr, v[0], v[1], v[2], v[3]), 0);
  EXPECT_THAT(v, ElementsAre(near(45), near(2), near(45), near(2)));
  EXPECT_EQ(QORFReadChamfer2DCstValues(chamfer, base, drawn(10, 9, 10, 2), v[0], v[1], v[2], v[3]), 0);
  EXPECT_THAT(v, ElementsAre(near(45), near(2), near(45), near(2)));
  EXPECT_EQ(QORFReadChamfer2DCstValues(chamfer, base, drawn(8, 0, 8, 9), v[0], v[1], v[2], v[3]), E_FAIL);
  EXPECT_EQ(QORFReadChamfer2DCstValues(drawn(1, 1, 2, 2), base, nullptr, v[0], v[1], v[2], v[3]), E_FAIL);

  // The edge of a block along z, cut 3 from one face and 4 from the other.
  QORBaseUnknown_var cut = Plane({3, 0, 0}, {4, 3, 0}), face2 = Plane({0, 0, 0}, QORMathJ),
                     face3 = Plane({0, 0, 0}, QORMathI);
  EXPECT_EQ(QORFReadChamfer3DCstValues(cut, face2, face3, v[0], v[1], v[2], v[3]), 0);
  EXPECT_THAT(v, ElementsAre(near(std::acos(.6) * QORRadianToDegree), near(3), near(std::acos(.8) * QORRadianToDegree),
                             near(4)));
  EXPECT_EQ(QORFReadChamfer3DCstValues(cut, face2, Plane({0, 0, 0}, QORMathK), v[0], v[1], v[2], v[3]), E_FAIL);
}

TEST(ConstraintAngles, OrientationAndSideTellHowTheyCount) {
  struct {
    const QORUnicodeString &orientation, &side;
    double stored, solved;
  } cases[] = {{QORCstVal_Orient_Same, QORCstVal_Side_Positive, 370, 10},
               {QORCstVal_Orient_Opposite, QORCstVal_Side_Positive, 30, 210},
               {QORCstVal_Orient_Opposite, QORCstVal_Side_Negative, 30, 150},
               {QORCstVal_Orient_Same, QORCstVal_Side_Negative, 30, 330},
               {QORCstVal_Orient_Undefined, QORCstVal_Side_Undefined, 30, 30}};

  auto* angle = new AngleDouble;
  QORICst_var constraint = qor::Take(qor::Unknown(angle));
  for (auto& [orientation, side, stored, solved] : cases) {
    angle->orientation = orientation;
    angle->side = side;
    double radians = QORFCstToSolverValue(constraint, stored);
    EXPECT_NEAR(radians * QORRadianToDegree, solved, 1e-9);
    EXPECT_NEAR(QORFSolverToCstValue(constraint, radians), std::fmod(stored, 360), 1e-9);
  }
}
}  // namespace
