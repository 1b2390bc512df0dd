// Constraints between elements that stand by themselves: what they measure, whether they hold, and their changes.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORICstRetriever.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/constraints/feature/QORMfCst.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORILinkableObject.h"
#include "features/QORIReplace.h"
#include "features/journal/Journal.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCell.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeParm.h"
#include "products/QORIMove.h"
#include "products/QORIProduct.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"
#include "system/events.h"

using Feature = QORISpecObject_var;

namespace {
struct Constraints : testing::Test, PartModel {
  Feature Plane(QORMathPoint origin, QORMathVector normal) {
    return MakeElement("Plane", Geometry()->createPlane(QORMathPlane(origin, normal)));
  }

  Feature Line(QORMathPoint from, QORMathPoint to) { return MakeElement("Line", Geometry()->createLine(from, to)); }

  Feature Point(double x, double y, double z) {
    return MakeElement("Point", Geometry()->createPoint(QORMathPoint(x, y, z)));
  }

  Feature Circle(QORMathPoint centre, QORMathVector normal, double radius) {
    return MakeElement("Line", Geometry()->createCircle(QORMathPlane(centre, normal), radius));
  }

  // The curved face of a solid.
  Feature Round(const QORBody_var& body) {
    MakeDatum(body);
    return SelectRoundFace(body);
  }

  Feature Cylinder(QORMathPoint foot, double radius) {
    return Round(qor::CreateCylinder(Geometry(), QORMathAxis(foot, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}), radius, 50));
  }

  Feature Sphere(QORMathPoint centre, double radius) {
    return Round(qor::CreateSphere(Geometry(), QORMathAxis(centre, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}), radius));
  }

  QORICst_var Measure(int type, const Feature& element1, const Feature& element2 = nullptr,
                      const Feature& element3 = nullptr) {
    return QORICstFactory_var(container)->CreateStdConstraint(type, element1, element2, element3, 0,
                                                              QORCstVal_Mode_Measured);
  }

  Feature part = MakePart();
};

double Measured(const QORICst_var& constraint) { return std::max(constraint->ReadDistance(), constraint->ReadAngle()); }

void Shift(const Feature& element, const QORMathVector& by) { QORIMove_var(element)->Move(QORMathTransformation(by)); }
}  // namespace

TEST_F(Constraints, MeasureWhatTheGeometrySays) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({5, 5, 12}, {0, 0, 1}), wall = Plane({30, 0, 0}, {1, 0, 0}),
          tilted = Plane({0, 0, 0}, {0, -std::sin(M_PI / 6), std::cos(M_PI / 6)}), point = Point(10, 0, 4),
          line = Line({0, 0, 0}, {0, 0, 40}), far = Line({3, 4, 0}, {3, 4, 9}),
          circle = Circle({0, 30, 8}, {0, 0, 1}, 6), other = Circle({40, 0, 8}, {0, 0, 1}, 2);

  const struct {
    int type;
    Feature element1, element2;
    double value;
  } cases[] = {
      {CstType_Distance, low, high, 12},
      {CstType_Distance, point, low, 4},
      {CstType_Distance, line, far, 5},
      {CstType_Distance, point, Cylinder({20, 0, 0}, 5), 5},
      {CstType_Distance, circle, wall, 30},
      {CstType_Distance, Cylinder({20, 0, 0}, 5), circle, std::hypot(20, 30)},
      {CstType_Distance, circle, other, 50},
      {CstType_Angle, low, tilted, 30},
      {CstType_Angle, line, wall, 180},
      {CstType_Length, line, nullptr, 40},
      {CstType_Radius, circle, nullptr, 6},
      {CstType_Radius, Cylinder({0, 0, 0}, 5), nullptr, 5},
      {CstType_Radius, Sphere({0, 0, 0}, 7), nullptr, 7},
  };

  for (auto& [type, element1, element2, value] : cases) {
    QORICst_var constraint = Measure(type, element1, element2);
    ASSERT_TRUE(constraint) << type;
    EXPECT_NEAR(Measured(constraint), value, 1e-6) << type;
    EXPECT_EQ(constraint->ReadStatus(), CstStatus_False_Value) << type;  // it was made with 0
    Feature(constraint)->Update(nullptr);
    EXPECT_NEAR(constraint->GetRealValue(), value, 1e-6) << type;
    EXPECT_EQ(constraint->ReadStatus(), CstStatus_True) << type;
  }
}

TEST_F(Constraints, FollowTheirElementsWithoutBeingTold) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({0, 0, 12}, {0, 0, 1});
  QORICst_var constraint = Measure(CstType_Distance, low, high);
  Feature(constraint)->Update(nullptr);
  EXPECT_TRUE(Feature(constraint)->IsUpToDate(nullptr));
  EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
  EXPECT_TRUE(Feature(constraint)->IsUpToDate(nullptr));  // whoever only reads changes nothing

  auto& journal = features::Journal::Get();
  journal.Begin();
  int step = journal.Begin();
  Shift(high, {0, 0, 5});
  journal.Commit();
  EXPECT_EQ(constraint->ReadDistance(), 17);
  EXPECT_EQ(constraint->ReadStatus(), CstStatus_False_Value);
  journal.Undo(step, step);
  EXPECT_EQ(constraint->ReadDistance(), 12);
  EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
  journal.Redo(step, step);
  EXPECT_EQ(constraint->ReadDistance(), 17);

  LifeCycleObject_var(high)->remove(0);
  Feature(constraint)->Update(nullptr);
  EXPECT_EQ(constraint->ReadStatus(), CstStatus_False_Broken);
  EXPECT_EQ(constraint->GetRealValue(), 12);  // the last that was built, which formulas go on using
}

TEST_F(Constraints, TakeOtherElementsOfTheirType) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({0, 0, 12}, {0, 0, 1}), point = Point(1, 2, 30),
          sphere = Sphere({0, 0, 50}, 7);
  QORICst_var constraint = Measure(CstType_Distance, low, high);
  constraint->SetElement(2, point);
  EXPECT_EQ(constraint->ReadDistance(), 30);
  EXPECT_FALSE(Feature(constraint)->IsUpToDate(nullptr));
  constraint->SetElement(2, sphere);
  EXPECT_EQ(constraint->ReadDistance(), 43);
  EXPECT_TRUE(sphere->GetFather() == constraint);
  constraint->SetElement(2, sphere);  // the same again
  EXPECT_TRUE(constraint->GetElement2() == sphere);

  EXPECT_EQ(TextOfError<QORMfErrOutOfRange>([&] { constraint->SetElement(4, point); }), "num = 4 not in [1...2]");
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { constraint->SetElement(1, nullptr); }),
            "Cannot change the mode of this constraint");
  EXPECT_TRUE(constraint->GetElement1() == low);

  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] {
              Measure(CstType_Length, Line({0, 0, 0}, {0, 0, 9}))->SetCstMode(QORCstVal_Mode_Constrained);
            }),
            "Cannot change the mode of this constraint");

  QORIReplace_var replace = constraint;
  QORUnicodeString message;
  int valid = 0;
  EXPECT_EQ(replace->IsElementValidForReplace("elts", high, message, valid, low), S_OK);
  EXPECT_EQ(replace->Replace("elts", high, low), S_OK);
  EXPECT_EQ(constraint->ReadDistance(), 31);
  EXPECT_EQ(replace->Replace("elts", point, low), E_FAIL);  // it is no element any more
  EXPECT_EQ(replace->Replace("values", point, high), E_FAIL);
}

TEST_F(Constraints, CountAnglesInFourSectors) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), wall = Plane({0, 0, 0}, {1, 0, 0});
  QORICst_var angle = Measure(CstType_Angle, low, wall);
  ASSERT_TRUE(angle);
  EXPECT_EQ(angle->ReadSector(), 0);

  const struct {
    int from, to;
    double value, changed;
  } cases[] = {{1, 2, 30, 210}, {1, 4, 0, 360}, {1, 1, 30, 30}, {1, 3, 400, 500}, {2, 3, 210, 150}, {4, 2, 330, 210}};

  for (auto& [from, to, value, changed] : cases) {
    angle->ChangeSector(from);
    angle->SetRealValue(value);
    angle->ChangeSector(to);
    EXPECT_EQ(angle->ReadSector(), to);
    EXPECT_NEAR(angle->GetRealValue(), changed, 1e-9) << from << " to " << to;
  }
  for (int sector : {1, 2, 3, 4}) {
    angle->ChangeSector(sector);
    Feature(angle)->Update(nullptr);
    EXPECT_EQ(angle->ReadStatus(), CstStatus_True) << sector;
  }
}

TEST_F(Constraints, TellTheirContainerUntilTheyGo) {
  Plane({0, 0, 0}, {0, 0, 1})->SetName("Low");
  Plane({0, 0, 12}, {0, 0, 1})->SetName("High");
  Feature(Measure(CstType_Distance, Find("Low"), Find("High")))->SetName("Gap");
  std::string told;
  auto saidAfter = [&](auto&& work) {
    told.clear();
    work();
    return told;
  };
  for (bool loaded : {false, true}) {
    if (loaded) SaveAndLoad();
    QORIMechanicalEvents_var events = container;
    for (const char* event : {"OnModifyCst", "OnDeleteCst"})
      qor::Subscribe(
          Find("Low")->GetImpl(), events, event,
          [&](const char* name, void*, QORNotification*, void*, long) { told = name; }, nullptr);
    QORICst_var constraint = Find("Gap");
    EXPECT_EQ(saidAfter([&] { Shift(Find("High"), {0, 0, 1}); }), "OnModifyCst") << loaded;
    EXPECT_EQ(constraint->ReadDistance(), loaded ? 14 : 13);
    EXPECT_EQ(saidAfter([&] { constraint->SetRealValue(3); }), "");  // only a driving value means anything
  }
  EXPECT_EQ(saidAfter([&] { LifeCycleObject_var(Find("Gap"))->remove(0); }), "OnDeleteCst");
  EXPECT_EQ(saidAfter([&] { Shift(Find("High"), {0, 0, 1}); }), "");
}

TEST_F(Constraints, NameWhatTheyMeasure) {
  QORICst_var constraint = Measure(CstType_Distance, Plane({0, 0, 0}, {0, 0, 1}), Plane({0, 0, 12}, {0, 0, 1}));
  std::string alias = QORIAlias_var(constraint)->GetAlias().ToUtf8();
  EXPECT_EQ(alias.find("ConstraintPRT"), std::string::npos) << alias;
  EXPECT_EQ(constraint->GetValue()->ShownName().ToUtf8(), "Measured by " + alias);
  QORIAlias_var(constraint)->SetAlias("Gap");
  EXPECT_EQ(constraint->GetValue()->ShownName(), "Measured by Gap");
}

// A solve as blocs do it, each element by itself.
struct Solves : Constraints {
  QORICst_var Drive(int type, const Feature& element1, const Feature& element2, double value,
                    const Feature& element3 = nullptr) {
    QORICst_var constraint = Measure(type, element1, element2, element3);
    if (!constraint) return nullptr;
    constraint->SetRealValue(value);
    Feature(constraint)->GetAttribute("mode")->GetSpecObject();
    QORICkeParm_var(Feature(constraint)->GetAttribute("mode")->GetSpecObject())->PutText(QORCstVal_Mode_Constrained);
    return constraint;
  }

  std::string Solve(const std::vector<QORICst_var>& constraints) {
    QORIUpdateError_var(part)->UnsetUpdateError();
    for (auto& constraint : constraints) {
      QORIUpdateError_var(constraint)->UnsetUpdateError();
      QORIExtCst_var solving = constraint;
      solving->ResetSolverData();
      for (int i = 1; i <= constraint->GetElements().Size(); ++i)
        solving->AddElementBloc(i, QORFFindMovable(constraint->GetElement(i), 3));
    }
    QORSolverSession::Reserve(0.001, 1000, 1);
    RegisterSolverCallbacks(SolverUse::Update);
    part->AddRef();
    auto* root = new QORSolverSet(SolverKey(part));
    std::string error = TextOfError<QORMfErrUpdate>([&] {
      for (auto& constraint : constraints)
        if (QORILoadForUpdate_var(constraint)->LoadForUpdate(root, 0)) throw std::runtime_error("not loaded");
      root->Evaluate(QORSolverSet::Solution);
      for (auto& constraint : constraints) QORISolverAccess_var(constraint)->Refresh();
    });
    QORSolverSession::Release();
    return error;
  }
};

static std::string DiagnosticOf(const QORICst_var& constraint) {
  QORIUpdateError_var errors = constraint;
  return errors->TestExistingUpdateError() ? errors->GetUpdateError()->GetDiagnostic().ToUtf8() : "";
}

static unsigned long References(const Feature& feature) {
  feature->AddRef();
  return feature->Release();
}

TEST_F(Solves, NameWhatContradictsAndMoveNothing) {
  Feature low = Plane({0, 0, 0}, {0, 0, 1}), high = Plane({0, 0, 12}, {0, 0, 1}), point = Point(1, 2, 3);
  auto first = Drive(CstType_Distance, low, high, 35), second = Drive(CstType_Distance, low, high, 50),
       stranger = Drive(CstType_On, low, point, 0);
  EXPECT_EQ(Solve({first, second, stranger}), "Some constraints contradict each other.");
  unsigned long references = References(high);
  EXPECT_EQ(Solve({first, second, stranger}), "Some constraints contradict each other.");
  EXPECT_EQ(DiagnosticOf(first), "The constraint contradicts others, or cannot hold.");
  EXPECT_EQ(DiagnosticOf(second), DiagnosticOf(first));
  EXPECT_EQ(DiagnosticOf(stranger), "");
  EXPECT_EQ(first->ReadDistance(), 12);
  EXPECT_EQ(References(high), references);
  EXPECT_EQ(Solve({first, stranger}), "no error");
  EXPECT_EQ(stranger->ReadStatus(), CstStatus_True);
}

// The solver takes them for plain distances.
TEST_F(Solves, RefuseDistancesThatDoNotHoldAlongTheirDirection) {
  Feature origin = Point(0, 0, 0), beside = Point(30, 40, 0), ahead = Point(7, 0, 0), way = Line({0, 0, 0}, {9, 0, 0});
  auto askew = Drive(CstType_DistanceDirected, origin, beside, 20, way),
       along = Drive(CstType_DistanceDirected, origin, ahead, 20, way);
  ASSERT_TRUE(askew && along);
  EXPECT_NEAR(askew->ReadDistance(), 30, 1e-9);
  EXPECT_EQ(Solve({along}), "no error");
  EXPECT_EQ(along->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Solve({askew}), "Some constraints cannot be solved.");
  EXPECT_EQ(DiagnosticOf(askew), "The constraint cannot be solved between these elements.");
}

TEST_F(Solves, MoveElementsUntilConstraintsHold) {
  const struct {
    int type;
    Feature element1, element2;
    double value;
    const char *side, *orientation;
  } cases[] = {
      {CstType_Distance, Plane({0, 0, 0}, {0, 0, 1}), Plane({5, 5, 12}, {0, 0.3, 1}), 35, "", ""},
      {CstType_Distance, Plane({0, 0, 0}, {0, 0, 1}), Plane({5, 5, 12}, {0, 0.3, 1}), 35, "Side_Negative",
       "Orient_Opposite"},
      {CstType_ParallelAxis, Line({0, 0, 0}, {1, 2, 3}), nullptr, 0, "", ""},
      {CstType_Distance, Sphere({0, 0, 0}, 7), Cylinder({20, 0, 0}, 5), 12, "", ""},
      {CstType_Tangent, Sphere({0, 0, 0}, 7), Plane({30, 0, 0}, {1, 0, 1}), 0, "", ""},
      {CstType_Concentric, Sphere({0, 0, 0}, 7), Sphere({20, 0, 0}, 5), 0, "", ""},
      {CstType_On, Line({0, 0, 0}, {1, 0, 9}), Cylinder({20, 0, 0}, 5), 0, "", ""},
      {CstType_Distance, Line({0, 0, 0}, {0, 0, 9}), Point(3, 4, 5), 10, "", ""},
      {CstType_On, Line({0, 0, 0}, {0, 0, 9}), Point(3, 4, 5), 0, "", ""},
      {CstType_On, Line({0, 0, 0}, {0, 0, 9}), Plane({30, 0, 0}, {1, 0, 1}), 0, "", ""},
      {CstType_Parallel, Line({0, 0, 0}, {0, 0, 9}), Plane({30, 0, 0}, {1, 0, 1}), 0, "", ""},
      {CstType_Perpend, Line({0, 0, 0}, {0, 0, 9}), Plane({30, 0, 0}, {1, 0, 1}), 0, "", ""},
      {CstType_Angle, Plane({0, 0, 0}, {0, 0, 1}), Plane({5, 5, 12}, {0, 0, 1}), 30, "Side_Positive", "Orient_Same"},
      {CstType_Angle, Plane({0, 0, 0}, {0, 0, 1}), Plane({5, 5, 12}, {0, 0.3, 1}), 30, "Side_Negative", "Orient_Same"},
      {CstType_Angle, Line({0, 0, 0}, {0, 0, 9}), Plane({30, 0, 0}, {1, 0, 1}), 30, "Side_Positive", "Orient_Opposite"},
      {CstType_Angle, Line({0, 0, 0}, {0, 0, 9}), Line({30, 0, 0}, {1, 0, 1}), 30, "Side_Negative", "Orient_Opposite"},
  };

  for (auto& [type, element1, element2, value, side, orientation] : cases) {
    QORICst_var constraint = Drive(type, element1, element2, value);
    ASSERT_TRUE(constraint) << type;
    if (*side) constraint->SetCstAttrValue(QORCstAttr_Side, QORUnicodeString("CstAttr_") + side, 0);
    if (*orientation)
      constraint->SetCstAttrValue(QORCstAttr_Orientation, QORUnicodeString("CstAttr_") + orientation, 0);
    EXPECT_NE(constraint->ReadStatus(), CstStatus_True) << type;
    EXPECT_EQ(Solve({constraint}), "no error") << type;
    for (const Feature element : constraint->GetElements()) element->Update(nullptr);
    EXPECT_EQ(constraint->ReadStatus(), CstStatus_True) << type << side << orientation << Measured(constraint);
    if (value) {
      EXPECT_NEAR(Measured(constraint), value, 1e-6);
    }
  }
}

TEST_F(Solves, LoadForADragToo) {
  QORICst_var constraints[] = {
      Drive(CstType_Distance, Plane({0, 0, 0}, {0, 0, 1}), Plane({5, 5, 12}, {0, 0.3, 1}), 35),
      Drive(CstType_PerpendAxis, Line({0, 0, 0}, {1, 2, 3}), nullptr, 0),
  };
  for (auto& constraint : constraints) {
    QORSolverSession::Reserve(0.001, 1000, 1);
    RegisterSolverCallbacks(SolverUse::Update);
    part->AddRef();
    auto& root = *new QORSolverSet(SolverKey(part));
    QORISolverAccess_var access = constraint;
    for (int i : {1, 2}) {
      QORBaseUnknown_var element = constraint->GetElement(i);
      if (element) element->AddRef();
      auto* set = new QORSolverSet(SolverKey(element));
      root.AddNode(set);
      if (!element) set->SetFix(1);
      int kind = 0;
      EXPECT_EQ(access->LoadLeafs(i, set, &kind, &root), 0);
      EXPECT_NE(kind, 0);
    }
    access->LoadInSolver(&root);
    root.Evaluate(QORSolverSet::Solution);
    QORSolverSession::Release();
    EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
  }
}

TEST_F(Constraints, MovePlanesAndLinesAsLittleAsPossible) {
  auto turned = [](QORMathVector axis, double degrees) {
    return QORMathTransformation(QORMathLine(QORMathO, axis), degrees);
  };
  QORMathTransformation slide(QORMathVector(5, 6, 0)), lift(QORMathVector(5, 6, 7));
  Feature plane = Plane({0, 0, 0}, {0, 0, 1}), line = Line({0, 0, 0}, {1, 0, 0}), point = Point(1, 2, 3);

  const struct {
    Feature feature;
    QORMathTransformation motion;
    QORMathPoint before, after;  // of something drawn on it
  } cases[] = {
      {plane, slide, {1, 2, 0}, {1, 2, 0}},
      {plane, lift, {1, 2, 0}, {1, 2, 7}},
      {plane, turned({0, 1, 0}, 180), {1, 2, 0}, {1, -2, 0}},
      {plane, slide * turned({1, 0, 0}, 90), {1, 0, 0}, {1, 6, -6}},
      {line, QORMathTransformation(QORMathVector(5, 0, 0)), {1, 0, 0}, {1, 0, 0}},
      {line, lift, {1, 0, 0}, {1, 6, 7}},
      {line, turned({0, 0, 1}, 180), {1, 0, 0}, {-1, 0, 0}},
      {line, turned({0, 0, 1}, 90), {1, 0, 0}, {0, 1, 0}},
      {point, lift, {1, 2, 3}, {6, 8, 10}},
  };

  for (auto& [feature, motion, before, after] : cases)
    EXPECT_LT((QORFSpecialMove(feature, motion) * before).DistanceTo(after), 1e-9) << feature->GetName().ToUtf8();
}

TEST_F(Constraints, FindThemselvesThroughTheFeaturesOfPickedFaces) {
  QORIProduct_var product = QORIPrtPart_var(part)->GetRootProduct();
  auto pick = [&](const Feature& solid, int face) -> Feature {
    QORBrpScope* scope = QORMfBRepUtils::GetScope(solid);
    QORCell_var cell = *std::next(QORMfBRepUtils::GetBodyOfScope(scope)->cells(2).begin(), face);
    return product->MakeConnector(QORMfBRepUtils::GetBRepAccess(cell, scope, ElementType::Face), nullptr);
  };
  Feature solid = MakeDatum(qor::CreateBox(Geometry(), {0, 0, 0}, {10, 10, 10})),
          other = MakeDatum(qor::CreateBox(Geometry(), {30, 0, 0}, {40, 10, 10}));
  QORICstRetriever_var retriever = part;
  int features = container->ListMembers("QORIMfBRep").Size();
  auto refused = [&](const Feature& a, const Feature& b) {
    return TextOfError<QORMfErrInternalError>([&] { EXPECT_FALSE(retriever->FindConstraint(a, b, CstType_Distance)); });
  };
  EXPECT_EQ(refused(nullptr, part), "Element is NULL");
  EXPECT_EQ(refused(pick(solid, 1), pick(solid, 2)), "Feature does not provide retriever services");
  EXPECT_EQ(refused(pick(solid, 1), pick(other, 2)), "no error");
  EXPECT_EQ(container->ListMembers("QORIMfBRep").Size(), features);
}
