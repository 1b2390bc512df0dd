// Shapes made from sketches, edges cut and rounded, combined bodies.
#include <cmath>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "naming/QORReportSelect.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIMove.h"
#include "system/testing/errors.h"

TEST_F(Workpiece, FacesKeepTheirNamesWhenThePrismGrows) {
  Feature sketch = Rectangle(0, 0, 100, 60), pad = Shape("Pad", sketch, 10);
  EXPECT_EQ(Update(), "Sketch.1 Pad.1");
  const char* sides[] = {"0 0 0 100 0 10", "100 0 0 100 60 10", "0 60 0 100 60 10", "0 0 0 0 60 10"};
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  ASSERT_EQ(lines.Size(), 4);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(Where(FaceOf(pad, 0, lines[i + 1]), pad), sides[i]);
  EXPECT_EQ(Where(FaceOf(pad, 1), pad), "0 0 0 100 60 0");
  EXPECT_EQ(Where(FaceOf(pad, 2), pad), "0 0 10 100 60 10");

  neighbours::SetParameter(pad, "FirstLength", 20);
  EXPECT_EQ(Update(), "Pad.1");
  EXPECT_EQ(Where(FaceOf(pad, 2), pad), "0 0 20 100 60 20");
  neighbours::SetParameter(pad, "SecondLength", 5);  // the profile is drawn from another place
  Update();
  EXPECT_EQ(Where(FaceOf(pad, 1), pad), "0 0 -5 100 60 -5");
  EXPECT_EQ(Where(FaceOf(pad, 0, lines[2]), pad), "100 0 -5 100 60 20");

  // What an update replaces is gone.
  QORINamingContext_var geometry = model.Geometry();
  int size = geometry->CountConnectors();
  neighbours::SetParameter(pad, "SecondLength", 6);
  sketch->MarkForRebuild();
  EXPECT_EQ(Update(), "Sketch.1 Pad.1");
  EXPECT_EQ(geometry->CountConnectors(), size);
}

TEST_F(Workpiece, AShapeUpdatedAloneKeepsItsError) {
  auto& journal = features::Journal::Get();
  int creation = journal.Begin();
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  neighbours::SetParameter(pad, "FirstLength", 0);
  journal.Begin();
  std::string text = TextOfError<QORMfErrUpdate>([&] { pad->Update(nullptr); });
  auto kept = [&] {
    QORMfErrUpdate* error = QORIUpdateError_var(pad)->GetUpdateError();
    return error ? error->GetDiagnostic().ToUtf8() : "";
  };
  EXPECT_EQ(kept(), text);

  journal.Undo(creation, creation);  // the update was another window's step
  journal.Redo(creation, creation);
  EXPECT_EQ(kept(), text);
}

TEST_F(Workpiece, ShapesFollowEachOtherInTheBody) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20), pocket = Shape("Pocket", Circle(30, 30, 10), 20);
  std::string top = FaceOf(pad, 2);
  QORListValQORISpecObject_var lines = qor::DescendantsOf(pad, "QORI2DGeomReport");
  auto side = [&](int i) { return FaceOf(pad, 0, lines[i]); };
  Feature chamfer = DressUp("Chamfer", pad, EdgeOf(top, side(1)), 2),
          fillet = DressUp("Fillet", pad, EdgeOf(side(2), side(3)), 5);
  EXPECT_EQ(Children(body), "Pad.1 Pocket.1 Chamfer.1 Fillet.1");
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Sketch.2 Pocket.1 Chamfer.1 Fillet.1");
  double cut = 100 * 2 * 2 / 2, rounded = 20 * 25 * (1 - M_PI / 4), hole = M_PI * 100 * 20;
  EXPECT_NEAR(Volume(), 120000 - hole - cut - rounded, 1e-6);
  EXPECT_EQ(Where(top, fillet), "0 2 20 100 60 20");
  EXPECT_EQ(Where(EdgeOf(top, side(1)), fillet), "QORReportConnexityError");  // cut away

  // Only what depends on a length is built anew.
  neighbours::SetParameter(fillet, "Radius", 6);
  EXPECT_EQ(Update(), "Fillet.1");
  neighbours::SetParameter(pocket, "FirstLength", 10);
  EXPECT_EQ(Update(), "Pocket.1 Chamfer.1 Fillet.1");
  neighbours::SetParameter(pad, "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1 Pocket.1 Chamfer.1 Fillet.1");
  EXPECT_EQ(Where(top, fillet), "0 2 30 100 60 30");
  EXPECT_EQ(Update(), "");
}

TEST_F(Workpiece, SketchesStandOnFaces) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Update();
  Feature top = QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(pad, "Top", model.container),
          sketch = neighbours::MakeSketch(part, top);
  QORI2DWFFactory_var(sketch)->CreateCircle({0, 0}, 5);
  Shape("Pad", sketch, 10);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  double boss = M_PI * 25 * 10;
  EXPECT_NEAR(Volume(), 120000 + boss, 1e-6);
  neighbours::SetParameter(pad, "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1 Sketch.2 Pad.2");
  EXPECT_NEAR(Volume(), 180000 + boss, 1e-6);

  // What is drawn on the boss cannot go before it.
  Feature higher =
              QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(model.Find("Pad.2"), "Top", model.container),
          drawn = neighbours::MakeSketch(part, higher);
  QORI2DWFFactory_var(drawn)->CreateCircle({0, 0}, 2);
  QORListValQORISpecObject_var limits;
  QORIPrtProceduralView_var(Shape("Pad", drawn, 10))->GetLimitPositionsForReorder(limits);
  EXPECT_EQ(Names(limits), "Pad.2");
}

TEST_F(Workpiece, TakesAnotherBodyIn) {
  Shape("Pad", Rectangle(0, 0, 40, 40), 10);
  Feature tool = QORIMechanicalRootFactory_var(model.container)->CreateTool("Tool");
  Shape("Pad", Rectangle(20, 20, 60, 60), 10);
  QORIPrtManagement_var(part)->SetCurrentFeature(body);

  struct {
    const char* operation;
    double volume;
  } cases[] = {{"Add", 28000}, {"Remove", 12000}, {"Intersect", 4000}};

  Feature combined = neighbours::MakeCombination(tool, "Add");
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Sketch.2 Pad.2 BooleanOperation.1");
  for (auto& [operation, volume] : cases) {
    combined->GetAttribute("Operation")->SetString(operation);
    Update();
    EXPECT_NEAR(Volume(), volume, 1e-6) << operation;
  }
  EXPECT_EQ(QORIPrtBooleanOperation_var(combined)->GetSecondOperand(), tool);
  EXPECT_EQ(QORIMechanicalTool_var(tool)->GetBooleanOperation(), combined);
  EXPECT_EQ(Names(Face()->ListTools()), body->GetName().ToUtf8());
  QORIPrtManagement_var(part)->SetCurrentFeature(tool);
  Shape("Pad", Rectangle(0, 50, 10, 60), 10);  // the operation depends on what the other body gives out
  EXPECT_EQ(Update(), "Sketch.3 Pad.3 BooleanOperation.1");
}

// A plate of 80 x 40 x 10 whose left end is a half disc, with a hole in its centre, against the formulas.
TEST_F(Workpiece, HasTheMassOfItsDrawing) {
  Feature sketch = NewSketch();
  QORI2DWFFactory_var draw = sketch;
  draw->CreateLine({0, -20}, {80, -20});
  draw->CreateLine({80, -20}, {80, 20});
  draw->CreateLine({80.000001, 20}, {0, 20.000001});  // rounded ends mean one point
  draw->CreateArc({0, 0}, 20, M_PI / 2, 3 * M_PI / 2);
  draw->CreateCircle({0, 0}, 8);
  Shape("Pad", sketch, 10);
  Update();
  // Rectangle, half disc, hole: area, distance of its centre, and moment of area about its centre along x and y.
  double r = 20, c = 4 * r / (3 * M_PI);

  struct {
    double area, x, xx, yy;
  } areas[] = {{3200, 40, 3200 * 80 * 80 / 12., 3200 * 40 * 40 / 12.},
               {M_PI * r * r / 2, -c, M_PI * r * r * r * r / 8 - M_PI * r * r / 2 * c * c, M_PI * r * r * r * r / 8},
               {-M_PI * 64, 0, -M_PI * 4096 / 4, -M_PI * 4096 / 4}};

  double area = 0, x = 0, xx = 0, yy = 0;
  for (auto& one : areas) {
    area += one.area;
    x += one.area * one.x;
  }
  x /= area;
  for (auto& one : areas) {
    xx += one.xx + one.area * (one.x - x) * (one.x - x);
    yy += one.yy;
  }

  auto expectNear = [](double found, double expected) { EXPECT_NEAR(found / expected, 1, 1e-9); };
  QORIMechanicalPartProperties_var properties = Face()->GetPartProperties();  // in metres
  expectNear(properties->GetVolume(), area * 10 * 1e-9);
  double place[3];
  properties->GetCenterOfGravity(&place[0], &place[1], &place[2]);
  expectNear(place[0], x * 1e-3);
  EXPECT_NEAR(place[1], 0, 1e-12);
  expectNear(place[2], 5e-3);
  double thickness = area * 10 * 100 / 12;
  std::unique_ptr<QORRawColldouble> inertia(properties->GetInertiaMatrix());
  ASSERT_EQ(inertia->Size(), 9);
  expectNear((*inertia)[1], (yy * 10 + thickness) * 1e-15);
  expectNear((*inertia)[5], (xx * 10 + thickness) * 1e-15);
  expectNear((*inertia)[9], (xx + yy) * 10 * 1e-15);
}

TEST_F(Workpiece, TellsWhatCannotBeMade) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 10, 10), 10), open = NewSketch();
  QORI2DWFFactory_var(open)->CreateLine({0, 0}, {10, 0});
  Feature sheet = Shape("Pad", open, 5);
  Feature after = Shape("Pad", Rectangle(20, 0, 30, 10), 10);
  const std::string failure = "The profile gives no solid. / The profile is not closed at 0 0 and 10 0.";
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Sketch.2 ! " + failure);
  EXPECT_EQ(ErrorOn(sheet), failure);
  EXPECT_TRUE(pad->IsUpToDate(nullptr));
  EXPECT_FALSE(sheet->IsUpToDate(nullptr));
  EXPECT_FALSE(after->IsUpToDate(nullptr));

  QORI2DWFFactory_var(open)->CreateLine({10, 0}, {10, 10});
  QORI2DWFFactory_var(open)->CreateLine({10, 10}, {0, 0});
  EXPECT_EQ(Update(), "Sketch.2 Pad.2 Sketch.3 Pad.3");
  EXPECT_EQ(ErrorOn(sheet), "");
}

TEST_F(Workpiece, ComesBackByUndoAndFromFiles) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  Update();
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  neighbours::SetParameter(pad, "FirstLength", 20);
  Shape("Pocket", Circle(30, 30, 10), 20);
  Update();
  journal.Commit();
  double hole = M_PI * 100 * 20;
  for (int round = 0; round < 2; ++round) {
    EXPECT_NEAR(Volume(), 120000 - hole, 1e-6);
    journal.Undo(step, step);
    EXPECT_EQ(Children(body), "Pad.1");
    EXPECT_TRUE(part->IsUpToDate(nullptr));
    EXPECT_NEAR(Volume(), 60000, 1e-6);
    journal.Redo(step, step);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
  }

  model.SaveAndLoad();
  part = model.Find("Part");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_NEAR(Volume(), 120000 - hole, 1e-6);
  Update();
  neighbours::SetParameter(model.Find("Pad.1"), "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1 Pocket.1");
  EXPECT_NEAR(Volume(), 180000 - hole, 1e-6);
  QORI2DWFFactory_var(model.Find("Sketch.1"))->CreateCircle({80, 30}, 10);  // on a plane that was loaded
  EXPECT_EQ(Update(), "Sketch.1 Pad.1 Pocket.1");
  EXPECT_NEAR(Volume(), 180000 - hole * 2.5, 1e-6);
}

TEST_F(Workpiece, CopiesHaveSketchesOfTheirOwn) {
  Feature pad = Shape("Pad", Rectangle(0, 0, 10, 10), 10);
  Update();
  Feature copy = qor::Take(pad->Instanciate("", model.container, 0));
  QORIPrtProceduralView_var(copy)->InsertInProceduralView(nullptr);
  Feature sketch = copy->GetAttribute("Profile")->GetSpecObject();
  ASSERT_TRUE(sketch->GetFather() == copy);
  QORIMove_var(sketch)->Move(QORMathTransformation(QORMathVector(20, 0, 0)));
  neighbours::SetParameter(copy, "FirstLength", 5);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  EXPECT_NEAR(Volume(), 1500, 1e-6);
  QORListValQORISpecObject_var lines = qor::DescendantsOf(copy, "QORI2DGeomReport");
  EXPECT_EQ(Where(FaceOf(copy, 0, lines[2]), copy), "30 0 0 30 10 5");
}
