// Constraints that place shapes made from sketches.
#include <cstdlib>
#include <iostream>
#include <map>
#include <random>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORCylinder.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIMove.h"
#include "system/catalogs.h"

namespace {
struct Placing : Workpiece {
  void TestBody() override {}

  // The face that a side of the rectangle drew, 1 to 4 from the lower one counterclockwise.
  Feature Side(const Feature& pad, int number) {
    QORListValQORISpecObject_var lines = qor::DescendantsOf(pad, "QORI2DGeomReport");
    return Select(FaceOf(pad, 0, lines[number]), pad);
  }

  Feature Select(const std::string& label, const Feature& on) {
    return QORIMfBRepFactory_var(model.container)->CreateRsurFromLabel(label.c_str(), on, model.container);
  }

  QORICst_var Drive(int type, const Feature& element1, const Feature& element2, double value) {
    return QORICstFactory_var(model.container)
        ->CreateStdConstraint(type, element1, element2, value, QORCstVal_Mode_Constrained);
  }

  static std::string Message(const char* key) { return QORMsgCatalog::BuildMessage("MechModError", key).ToUtf8(); }

  std::string Top(const Feature& pad) const { return Where(FaceOf(pad, 2), pad); }

  std::string Places() const { return Top(plate) + " | " + Top(block); }

  Feature plate = Shape("Pad", Rectangle(0, 0, 100, 60), 10), block = Shape("Pad", Rectangle(120, 0, 150, 20), 10);
};
}  // namespace

TEST_F(Placing, ADistanceMovesTheSecondShape) {
  Update();
  QORICst_var distance = Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 35);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  EXPECT_EQ(Places(), "0 0 10 100 60 10 | 135 0 10 165 20 10");
  EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Update(), "");
  distance->SetCstMode(QORCstVal_Mode_Constrained);  // as it was
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  distance->SetRealValue(50);
  journal.Commit();
  EXPECT_EQ(distance->ReadStatus(), CstStatus_False_Value);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  auto expect = [&](const char* places, double value) {
    EXPECT_EQ(Places(), places);
    EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
    EXPECT_NEAR(distance->ReadDistance(), value, 1e-9);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
  };
  expect("0 0 10 100 60 10 | 150 0 10 180 20 10", 50);
  journal.Undo(step, step);
  expect("0 0 10 100 60 10 | 135 0 10 165 20 10", 35);
  journal.Redo(step, step);
  expect("0 0 10 100 60 10 | 150 0 10 180 20 10", 50);

  std::string name = Feature(distance)->GetName().ToUtf8();
  model.SaveAndLoad();
  part = model.Find("Part");
  plate = model.Find("Pad.1");
  block = model.Find("Pad.2");
  distance = model.Find(name.c_str());
  expect("0 0 10 100 60 10 | 150 0 10 180 20 10", 50);
  distance->SetRealValue(20);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  expect("0 0 10 100 60 10 | 120 0 10 150 20 10", 20);
}

TEST_F(Placing, ShapesFollowWhatTheyAreHeldTo) {
  Update();
  Feature sketch = neighbours::MakeSketch(part, Select(FaceOf(plate, 2), plate));
  Feature boss = Shape("Pad", DrawRectangle(sketch, -10, -20, 0, -10), 5);  // from the middle of the face
  Update();
  EXPECT_EQ(Top(boss), "40 10 15 50 20 15");
  QORICst_var toPlane = Drive(CstType_Distance, Face()->GetReferencePlanes()[2], Side(plate, 4), 15);
  toPlane->SetCstAttrValue(QORCstAttr_Side, QORCstVal_Side_Positive, 1);
  std::vector<QORICst_var> all = {toPlane, Drive(CstType_Distance, Side(plate, 4), Side(boss, 4), 30),
                                  Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 35)};
  Update();
  EXPECT_EQ(Places() + " | " + Top(boss), "15 0 10 115 60 10 | 150 0 10 180 20 10 | 45 10 15 55 20 15");
  for (auto& constraint : all) EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Update(), "");
}

// The plate follows what stands on it, which must not move on with the plate.
TEST_F(Placing, ShapesHoldWhatTheyStandOn) {
  Update();
  Feature sketch = neighbours::MakeSketch(part, Select(FaceOf(plate, 2), plate));
  Feature boss = Shape("Pad", DrawRectangle(sketch, -10, -20, 0, -10), 5);
  for (double by : {30, -30}) {  // without constraints it goes along
    QORIMove_var(plate)->Move(QORMathTransformation(QORMathVector(0, by, 0)));
    Update();
    EXPECT_EQ(Top(boss), by > 0 ? "40 40 15 50 50 15" : "40 10 15 50 20 15");
  }
  std::vector<QORICst_var> all = {Drive(CstType_Distance, Face()->GetReferencePlanes()[3], Side(boss, 1), 40),
                                  Drive(CstType_Distance, Side(plate, 1), Side(boss, 1), 10)};
  all[0]->SetCstAttrValue(QORCstAttr_Side, QORCstVal_Side_Positive, 1);
  Update();
  EXPECT_EQ(Top(plate) + " | " + Top(boss), "0 30 10 100 90 10 | 40 40 15 50 50 15");
  for (auto& constraint : all) EXPECT_EQ(constraint->ReadStatus(), CstStatus_True);
}

TEST_F(Placing, AnglesTurnShapesAboutTheirNormal) {
  Update();
  QORICst_var angle = Drive(CstType_Angle, Face()->GetReferencePlanes()[3], Side(plate, 3), 30);
  ASSERT_TRUE(angle);
  angle->SetCstAttrValue(QORCstAttr_Side, QORCstVal_Side_Positive, 1);
  angle->SetCstAttrValue(QORCstAttr_Orientation, QORCstVal_Orient_Same, 1);
  Update();
  EXPECT_NEAR(angle->ReadAngle(), 30, 1e-6);
  EXPECT_EQ(angle->ReadStatus(), CstStatus_True);
  const char* turned = "-8 -21 10 108 81 10";  // 100 cos 30 + 60 sin 30 wide, about the same middle
  EXPECT_EQ(Top(plate), turned);
  angle->ChangeSector(2);
  EXPECT_EQ(angle->GetRealValue(), 210);
  EXPECT_EQ(angle->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Update(), "");
  EXPECT_EQ(Top(plate), turned);

  for (int sector : {1, 2, 3, 4})
    for (double value : {75, 0, -20, 180, 200, 360}) {
      angle->ChangeSector(sector);
      angle->SetRealValue(value);
      EXPECT_EQ(Update().find('!'), std::string::npos);
      EXPECT_EQ(angle->ReadStatus(), CstStatus_True) << sector << " " << value;
    }

  // Each value has a place of its own, from wherever the shape comes.
  std::map<double, std::string> places;
  const std::string side = FaceOf(plate, 0, qor::DescendantsOf(plate, "QORI2DGeomReport")[2]);
  for (double value : {30, 330, 0, 30, 180, 330, 90, 270, 30}) {
    angle->SetRealValue(value);
    Update();
    const std::string place = Where(side, plate);
    for (auto& [other, known] : places) EXPECT_EQ(known == place, other == value) << other << " and " << value;
    places[value] = place;
  }
}

TEST_F(Placing, MeasuresWhatDoesNotMove) {
  Update();
  Feature bottom = Select(FaceOf(plate, 1), plate), top = Select(FaceOf(plate, 2), plate);
  EXPECT_FALSE(Drive(CstType_Distance, bottom, top, 10));
  QORICst_var height = QORICstFactory_var(model.container)
                           ->CreateStdConstraint(CstType_Distance, bottom, top, 0, QORCstVal_Mode_Measured);
  ASSERT_TRUE(height);
  EXPECT_EQ(height->ReadDistance(), 10);
  QORICkeParmFactory_var(model.container)
      ->MakeFormula("", "", block->GetAttribute("FirstLength")->GetSpecObject(), {height->GetValue()}, "a1 * 2",
                    nullptr);
  height->ReadStatus();
  neighbours::SetParameter(plate, "FirstLength", 25);
  Update();
  EXPECT_EQ(height->GetRealValue(), 25);
  EXPECT_EQ(height->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Top(block), "120 0 50 150 20 50");
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { height->SetCstMode(QORCstVal_Mode_Constrained); }),
            "Cannot change the mode of this constraint");
  EXPECT_EQ(Update(), "");
}

TEST_F(Placing, ValuesMayBelongToOthersAndFollowFormulas) {
  Update();
  QORICkeParmFactory_var parameters = model.container;
  QORICkeParm_var gap = parameters->MakeLength("Gap", 0.035);
  QORICstFactory_var factory = model.container;
  QORICst_var distance =
      factory->CreateConstraint(CstType_Distance, Side(plate, 2), Side(block, 4), gap, QORCstVal_Mode_Constrained);
  Update();
  gap->PutReal(0.05);
  EXPECT_FALSE(part->IsUpToDate(nullptr));
  Update();
  EXPECT_EQ(Top(block), "150 0 10 180 20 10");

  QORICst_var height = factory->CreateStdConstraint(CstType_Distance, Select(FaceOf(plate, 1), plate),
                                                    Select(FaceOf(plate, 2), plate), 0, QORCstVal_Mode_Measured);
  parameters->MakeFormula("", "", gap, {height->GetValue()}, "a1 * 2", nullptr);
  neighbours::SetParameter(plate, "FirstLength", 30);
  Update();
  EXPECT_EQ(Top(block), "160 0 10 190 20 10");
  EXPECT_EQ(distance->ReadStatus(), CstStatus_True);

  LifeCycleObject_var(gap)->remove(0);
  Update();
  EXPECT_EQ(Top(block), "160 0 10 190 20 10");
}

TEST_F(Placing, ContradictionsAreNamedAndMoveNothing) {
  Update();
  Feature wall = Shape("Pad", Rectangle(0, 100, 10, 110), 10);
  Update();
  QORICst_var distance = Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 35),
              unrelated = Drive(CstType_Distance, Face()->GetReferencePlanes()[3], Side(wall, 1), 100);
  Update();
  const std::string before = Places();
  const std::string clash = " ! " + Message("StrError1");
  auto told = [&](const std::vector<QORICst_var>& constraints) {
    std::string texts;
    for (auto& constraint : constraints) texts += ErrorOn(constraint) + "|";
    return texts;
  };

  QORICst_var second = Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 50);
  for (bool removes : {false, true}) {
    EXPECT_EQ(Update(), clash);
    EXPECT_EQ(told({distance, second, unrelated}), Message("StrError2") + "|" + Message("StrError2") + "||");
    EXPECT_EQ(Places(), before);
    if (removes)
      LifeCycleObject_var(second)->remove(0);
    else
      QORIMechanicalProperties_var(second)->InActivate();
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(told({distance, unrelated}), "||");
    EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
    if (!removes) QORIMechanicalProperties_var(second)->Activate();
  }

  QORICst_var raised = Drive(CstType_Distance, Face()->GetReferencePlanes()[1], Select(FaceOf(block, 2), block), 25);
  EXPECT_EQ(Update(), clash);  // a sketch stays on its support
  EXPECT_EQ(Places(), before);
  LifeCycleObject_var(raised)->remove(0);
  EXPECT_EQ(Update(), "");
}

// The possible constraints of two faces hold as they are, so making one moves nothing.
TEST_F(Placing, PossibleConstraintsTellHowFacesLie) {
  Update();
  Feature right = Side(plate, 2), left = Side(block, 4);
  std::string found;
  std::unique_ptr<QORMfPossibleCst> distance;
  for (QORMfPossibleCst* possible : QORICstAnalyse_var(model.container)->GivePossibleCst(right, left, nullptr, {})) {
    std::unique_ptr<QORMfPossibleCst> owned(possible);
    std::string type = Feature(possible->GetCstData())->GetType().ToUtf8().substr(8);
    found += type + (possible->GetStatus() == CstStatus_True ? " True " : " False ");
    if (type == "Distance") distance = std::move(owned);
  }
  EXPECT_EQ(found, "Distance True On False Angle True Parallel True Perpend False Horizontal True Vertical True ");
  ASSERT_TRUE(distance);
  EXPECT_EQ(distance->GetDistanceOrAngle(), 20);
  QORICst_var made =
      QORICstFactory_var(model.container)->CreatePossibleConstraint(distance.get(), QORCstVal_Mode_Constrained);
  EXPECT_EQ(made->GetCstAttrValue(QORCstAttr_Orientation), QORCstVal_Orient_Opposite);
  EXPECT_EQ(Update(), "");
  EXPECT_EQ(made->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Places(), "0 0 10 100 60 10 | 120 0 10 150 20 10");

  made->SetRealValue(35);
  Update();
  EXPECT_EQ(Places(), "0 0 10 100 60 10 | 135 0 10 165 20 10");
}

// While a shape is switched off, its faces are nowhere.
TEST_F(Placing, ConstraintsHoldAgainWhenTheirShapeIsBack) {
  Update();
  QORICst_var distance = Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 35);
  Update();
  QORIMechanicalProperties_var(block)->InActivate();
  distance->SetRealValue(45);
  EXPECT_EQ(Update(), "");
  EXPECT_EQ(distance->ReadStatus(), CstStatus_False_Broken);
  QORIMechanicalProperties_var(block)->Activate();
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  EXPECT_EQ(Places(), "0 0 10 100 60 10 | 145 0 10 175 20 10");
  EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
}

// The shape that made the edge carries what rounds it.
TEST_F(Placing, RoundedEdgesPlaceTheirShape) {
  QORListValQORISpecObject_var lines = qor::DescendantsOf(plate, "QORI2DGeomReport");
  Feature fillet = DressUp("Fillet", block, EdgeOf(FaceOf(plate, 2), FaceOf(plate, 0, lines[2])), 5);
  Update();
  QORBody_var result;
  QORIShapeInOutAccess_var(fillet)->GetBodyOUT(result);
  Feature rounding;
  for (const QORCell_var& face : result->cells(2))
    if (QORCylinder_var(face->geometry())) rounding = QORMfFeaturizeF(face, result, model.container);
  ASSERT_TRUE(rounding);
  QORICst_var distance = Drive(CstType_Distance, Face()->GetReferencePlanes()[2], rounding, 105);
  ASSERT_TRUE(distance);
  Update();
  EXPECT_EQ(Places(), "15 0 10 115 60 10 | 120 0 10 150 20 10");  // the axis is at 110
  EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
  EXPECT_EQ(Update(), "");
}

// A sketch with geometry of the plate in it goes with the plate, once. On a plane of the part it stays.
TEST_F(Placing, ProjectedGeometryTiesASketchToItsSource) {
  Update();
  auto project = [&](const Feature& sketch) {
    EXPECT_TRUE(QORI2DWFFactory_var(sketch)->ImportGeometry(Side(plate, 1)));
    return sketch;
  };
  Feature sketch = project(neighbours::MakeSketch(part, Select(FaceOf(plate, 2), plate)));
  Feature boss = Shape("Pad", DrawRectangle(sketch, -10, -20, 0, -10), 5);
  Feature peg = Shape("Pad", DrawRectangle(project(NewSketch()), 0, 80, 10, 90), 5);
  Update();
  QORICst_var distance = Drive(CstType_Distance, Face()->GetReferencePlanes()[2], Side(plate, 4), 15);
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Pad.2 Sketch.3 Pad.3 Sketch.4 Pad.4");
  EXPECT_EQ(Places() + " | " + Top(boss) + " | " + Top(peg),
            "15 0 10 115 60 10 | 120 0 10 150 20 10 | 55 10 15 65 20 15 | 0 80 5 10 90 5");
  LifeCycleObject_var(distance)->remove(0);

  QORICst_var held = Drive(CstType_Distance, Face()->GetReferencePlanes()[2], Side(peg, 4), 15);
  EXPECT_EQ(Update(), " ! " + Message("StrError1"));
  EXPECT_EQ(Top(peg), "0 80 5 10 90 5");
  LifeCycleObject_var(held)->remove(0);
  EXPECT_EQ(Update(), "");
}

// Two plates with a block on each, and constraints between any of their sides. Whatever is asked of them: after an
// update each constraint holds or has an error. RANDOM_UPDATES is the number of updates of a long run.
TEST_F(Placing, EachConstraintHoldsOrSaysThatItDoesNot) {
  const char* asked = std::getenv("RANDOM_UPDATES");
  int updates = asked ? std::atoi(asked) : 60, held = 0, refused = 0;
  std::mt19937 random(5);
  auto below = [&](int end) { return int(random() % unsigned(end)); };
  for (int part = 1; updates > 0; ++part) {
    Placing work;
    work.Update();
    std::vector<Feature> shapes{work.plate, work.block};
    for (const Feature& support : {work.plate, work.block}) {
      Feature sketch = neighbours::MakeSketch(work.part, work.Select(FaceOf(support, 2), support));
      shapes.push_back(work.Shape("Pad", DrawRectangle(sketch, -10, -5, 0, 5), 5));
    }
    work.Update();
    std::vector<QORICst_var> constraints;
    std::string trail;
    for (int step = 0; step < 12; ++step, --updates) {
      int first = below(4), second = (first + 1 + below(3)) % 4, type = below(4), value = 5 * (1 + below(12));
      int chosen = constraints.empty() ? 0 : below(int(constraints.size()));
      std::string refusal = TextOfError<QORError>([&] {
        if (constraints.size() < 2 || below(3) == 0) {
          static constexpr int types[] = {CstType_Distance, CstType_Angle, CstType_Parallel, CstType_Perpend};
          int side1 = 1 + below(4), side2 = 1 + below(4);
          QORICst_var made = work.Drive(types[type], work.Side(shapes[std::size_t(first)], side1),
                                        work.Side(shapes[std::size_t(second)], side2), value);
          trail += "\n  " + std::to_string(types[type]) + " between " + std::to_string(first) + "." +
                   std::to_string(side1) + " and " + std::to_string(second) + "." + std::to_string(side2);
          if (made) constraints.push_back(made);
        } else if (below(4) == 0) {
          trail += "\n  without " + Feature(constraints[std::size_t(chosen)])->GetName().ToUtf8();
          LifeCycleObject_var(constraints[std::size_t(chosen)])->remove(0);
          constraints.erase(constraints.begin() + chosen);
        } else {
          trail += "\n  " + Feature(constraints[std::size_t(chosen)])->GetName().ToUtf8() + " " + std::to_string(value);
          constraints[std::size_t(chosen)]->SetRealValue(value);
        }
      });
      if (refusal != "no error") trail += " refused";  // a side that another shape covers
      std::string error = TextOfError<QORError>([&] { work.part->Update(nullptr); });
      bool isRight = error == "no error";
      if (!isRight) trail += " ! " + error;
      for (const QORICst_var& constraint : constraints) {
        bool isTold = QORIUpdateError_var(constraint)->TestExistingUpdateError();
        bool holds = constraint->ReadStatus() == CstStatus_True;
        EXPECT_TRUE(holds || isTold) << Feature(constraint)->GetName().ToUtf8() << " in part " << part << trail;
        EXPECT_TRUE(holds || !isRight) << "a successful update of part " << part << trail;
        held += holds;
        refused += !holds;
      }
      if (!isRight && !constraints.empty()) {  // without the last one
        LifeCycleObject_var(constraints.back())->remove(0);
        constraints.pop_back();
        trail += "\n  without the last one";
        std::string left = TextOfError<QORError>([&] { work.part->Update(nullptr); });
        if (left != "no error") trail += " ! " + left;
      }
    }
  }
  if (asked) std::cout << held << " held, " << refused << " had an error" << std::endl;
}

// Blocks that are held to each other, and the same ones up to ten metres away: each goes as far, and in the same
// direction. RANDOM_PLACES is the number of parts of a long run.
TEST_F(Placing, MovesAlikeWhereverItStands) {
  const char* asked = std::getenv("RANDOM_PLACES");
  int parts = asked ? std::atoi(asked) : 6, different = 0;
  double longest = 0;
  for (int seed = 1; seed <= parts; ++seed) {
    std::mt19937 random{unsigned(seed)};
    auto below = [&](int end) { return int(random() % unsigned(end)); };
    double x = below(20000) - 10000, y = below(20000) - 10000;
    unsigned drawn = random();
    auto movesAt = [&](double left, double low) {
      random.seed(drawn);
      Placing work;
      std::vector<Feature> blocks;
      for (int i = 0; i < 4; ++i) {
        double x1 = left + 60 * i + below(20), y1 = low + below(100);
        blocks.push_back(work.Shape("Pad", work.Rectangle(x1, y1, x1 + 20 + below(20), y1 + 20 + below(40)), 10));
      }
      work.Update();
      std::vector<QORMathVector> moves;
      auto middles = [&] {
        std::vector<QORMathPoint> all;
        for (const Feature& block : blocks) all.push_back(work.MiddleOf(FaceOf(block, 2), block));
        return all;
      };
      for (int i = 1; i < 4; ++i) {
        static constexpr int types[] = {CstType_Distance, CstType_Angle, CstType_Parallel, CstType_Perpend};
        std::vector<QORMathPoint> before = middles();
        int type = types[below(4)], on = below(i), side1 = 1 + below(4), side2 = 1 + below(4), value = 5 + below(80);
        Flush(qor::Guard([&] {
          work.Drive(type, work.Side(blocks[std::size_t(on)], side1), work.Side(blocks[std::size_t(i)], side2), value);
        }));
        work.Update();
        std::vector<QORMathPoint> after = middles();
        for (std::size_t k = 0; k < after.size(); ++k) moves.push_back(after[k] - before[k]);
      }
      return moves;
    };
    std::vector<QORMathVector> here = movesAt(300, 0), there = movesAt(x, y);
    double most = 0, off = 0;
    for (std::size_t i = 0; i < here.size(); ++i) {
      most = std::max(most, here[i].Norm());
      off = std::max(off, (there[i] - here[i]).Norm());
    }
    longest = std::max(longest, most);
    if (off <= 0.01 * most + 1e-5) continue;
    ++different;
    if (asked) std::cout << "part " << seed << " moves " << most << ", " << off << " off" << std::endl;
  }
  EXPECT_GT(longest, 1);
  EXPECT_LE(different, parts / 200);  // on the edge between two ways, rounding decides
}

// Blocks beside each other, each held to the one before it. After each step all constraints that are on hold, and undo
// leads back to the same places.
TEST_F(Placing, StaysRightWhateverChanges) {
  constexpr int Blocks = 5;
  std::vector<std::string> names;
  std::vector<std::string> constraints;
  for (int i = 0; i < Blocks; ++i)
    names.push_back(Shape("Pad", Rectangle(200 + 40 * i, 30 * i, 220 + 40 * i, 30 * i + 20), 10)->GetName().ToUtf8());
  Update();
  auto find = [&](const std::string& name) { return model.Find(name.c_str()); };
  for (int i = 1; i < Blocks; ++i)
    constraints.push_back(
        Feature(Drive(CstType_Distance, Side(find(names[i - 1]), 2), Side(find(names[i]), 4), 20))->GetName().ToUtf8());
  Update();

  auto places = [&] {
    std::string all;
    for (auto& name : names) all += Top(find(name)) + " | ";
    return all;
  };
  auto check = [&] {
    ASSERT_EQ(part->IsUpToDate(nullptr), 1);
    for (auto& name : constraints) {
      Feature feature = find(name);
      QORICst_var constraint = feature;
      if (QORIMechanicalProperties_var(feature)->IsInactive()) continue;
      EXPECT_EQ(constraint->ReadStatus(), CstStatus_True) << name;
      EXPECT_NEAR(constraint->ReadDistance(), constraint->GetRealValue(), 1e-6) << name;
    }
  };

  std::mt19937 random(7);
  auto pick = [&](int count) { return int(random() % unsigned(count)); };
  auto& journal = features::Journal::Get();
  for (int step = 0; step < 24; ++step) {
    SCOPED_TRACE(step);
    std::string before = places();
    int number = journal.Begin();
    std::size_t which = std::size_t(pick(Blocks - 1));
    Feature constraint = find(constraints[which]);
    QORIMechanicalProperties_var activity = constraint;
    switch (pick(6)) {
      case 0:
        activity->IsInactive() ? activity->Activate() : activity->InActivate();
        break;
      case 1:
        QORIMove_var(find(names[std::size_t(pick(Blocks))]))->Move(QORMathTransformation(QORMathVector(pick(9), 0, 0)));
        break;
      case 2:
        neighbours::SetParameter(find(names[std::size_t(pick(Blocks))]), "FirstLength", 5 + pick(20));
        break;
      case 3:
        QORICst_var(constraint)
            ->SetCstMode(QORICst_var(constraint)->GetCstMode() == QORCstVal_Mode_Measured ? QORCstVal_Mode_Constrained
                                                                                          : QORCstVal_Mode_Measured);
        break;
      case 4:
        QORICst_var(constraint)->SetElement(2, Side(find(names[which + 1]), pick(2) ? 2 : 4));
        break;
      default:
        QORICst_var(constraint)->SetRealValue(5 + pick(40));
    }
    journal.Commit();
    std::string update = Update();
    EXPECT_EQ(update.find('!'), std::string::npos) << update;
    check();
    std::string after = places();
    journal.Undo(number, number);
    EXPECT_EQ(places(), before);
    check();
    journal.Redo(number, number);
    EXPECT_EQ(places(), after);
    check();
    if (step % 10) continue;
    model.SaveAndLoad();
    part = model.Find("Part");
    EXPECT_EQ(places(), after);
    check();
  }
}
