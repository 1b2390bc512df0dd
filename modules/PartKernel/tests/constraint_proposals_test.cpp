// Which constraints people could put on elements.
#include <gtest/gtest.h>

#include <cmath>
#include <memory>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "PartKernel/testing/models.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"

using Feature = QORISpecObject_var;

namespace {
struct Proposals : testing::Test, PartModel {
  Feature Plane(QORMathPoint origin, QORMathVector normal) {
    return MakeElement("Plane", Geometry()->createPlane(QORMathPlane(origin, normal)));
  }

  Feature Line(double length) {
    return MakeElement("Line", Geometry()->createLine(QORMathPoint(0, 0, 0), QORMathPoint(length, 0, 0)));
  }

  Feature Cylinder(double radius) { return RoundFace(qor::CreateCylinder(Geometry(), QORMathOIJK, radius, 50)); }

  Feature RoundFace(const QORBody_var& body) {
    MakeDatum(body);
    return SelectRoundFace(body);
  }

  // "Distance True 12 Orient_Same, Parallel False"
  std::string Propose(const Feature& element1, const Feature& element2 = nullptr, const Feature& element3 = nullptr) {
    std::string text;
    for (QORMfPossibleCst* found : QORICstAnalyse_var(container)->GivePossibleCst(element1, element2, element3, {})) {
      std::unique_ptr<QORMfPossibleCst> possible(found);
      EXPECT_TRUE(possible->GetElement(1) == element1 && possible->GetElement(2) == element2);
      qor::AddToList(text, Feature(possible->GetCstData())->GetType().ToUtf8().substr(8) + " " +
                               QORFStringCstStatus(possible->GetStatus()).ToUtf8().substr(10));
      if (double value = possible->GetDistanceOrAngle()) text += " " + std::to_string(std::lround(value));
      QORListValQORUnicodeString names, values;
      possible->GetAttributes(names, values);
      for (auto& word : values) text += " " + word.ToUtf8().substr(8);
    }
    return text;
  }

  Feature part = MakePart();
};
}  // namespace

TEST_F(Proposals, OnOneElementComeFromItsGeometry) {
  EXPECT_EQ(Propose(QORIPrtPart_var(part)->GetReferencePlanes()[1]), "");
  EXPECT_EQ(Propose(Plane({0, 0, 0}, {0, 0, 1})), "Reference True");
  EXPECT_EQ(Propose(Line(40)), "Reference True, Length True 40");
  EXPECT_EQ(Propose(Line(100000)), "Reference True");
  EXPECT_EQ(Propose(Cylinder(7)), "Reference True, Radius True 7, MinorRadius True 7, MajorRadius True 7");
  EXPECT_EQ(Propose(RoundFace(qor::CreateCone(Geometry(), QORMathOIJK, 20, 10, 10))),
            "Reference True, AngleInternal True 45");
}

TEST_F(Proposals, BetweenElementsComeFromTheirPlaces) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({0, 0, 12}, {0, 0, -1}), wall = Plane({0, 9, 0}, {0, 1, 0});
  EXPECT_EQ(Propose(low, high),
            "Distance True 12 Orient_Opposite Side_Signed_FromValue, On False Orient_Opposite, "
            "Angle True 180 Orient_Same Side_Signed_FromValue, Parallel True Orient_Opposite, Perpend False, "
            "Horizontal True Orient_Opposite, Vertical True Orient_Opposite");
  EXPECT_EQ(Propose(high, wall).substr(0, 14), "Distance False");
  EXPECT_EQ(Propose(low, wall, Line(40)), "AnglePlanar False 270 Orient_Same Side_Signed_FromValue");
  EXPECT_EQ(Propose(low, wall, high), "");

  // Lines that pass each other need not become parallel for a distance.
  Feature across = MakeElement("Line", Geometry()->createLine(QORMathPoint(5, -9, 4), QORMathPoint(5, 9, 4)));
  EXPECT_EQ(Propose(Line(40), across).substr(0, 42), "Distance True 4 Parallelism_NoParallel, On");
  Feature meeting = MakeElement("Line", Geometry()->createLine(QORMathPoint(5, -9, 0), QORMathPoint(5, 9, 0)));
  EXPECT_EQ(Propose(Line(40), meeting).substr(0, 14), "Distance False");

  // Equal cylinders in one place: the surfaces touch, or lie 14 apart across the axis.
  std::string round = Propose(Cylinder(7), Cylinder(7));
  EXPECT_EQ(round.substr(0, round.find(',')), "Distance True Orient_Same Parallelism_Same Side_Signed_FromValue");
  EXPECT_NE(round.find("Distance True 14"), std::string::npos);
  EXPECT_NE(round.find("On True"), std::string::npos);
}

TEST_F(Proposals, NeedElementsThatCanBeConstrained) {
  QORICstAnalyse_var analysis = container;
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({0, 0, 12}, {0, 0, 1}), line = Line(40);
  auto error = [&]<class E>(E*, const Feature& element1, const Feature& element2, const Feature& element3) {
    return TextOfError<E>([&] { analysis->GivePossibleCst(element1, element2, element3, {}); });
  };
  QORMfErrNullPointerAccess* missing = nullptr;
  QORMfErrInvalidType* wrong = nullptr;
  EXPECT_EQ(error(missing, nullptr, low, nullptr), "The first element is NULL");
  EXPECT_EQ(error(missing, low, nullptr, high), "The second element is NULL but not the third one");
  EXPECT_EQ(error(wrong, low, part, nullptr), "The element is not supported");

  EXPECT_EQ(analysis->CanCreateDrivingCst(CstType_Distance, low, high), 1);
  EXPECT_EQ(analysis->CanCreateDrivingCst(CstType_Length, line), 0);  // only measured in space
  EXPECT_EQ(analysis->CanCreateDrivingCst(CstType_Distance, low, part), 0);
}
