// The order of the shapes in their bodies, what depends on what, and updates that cannot succeed.
#include <functional>
#include <set>

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/structure/QORIMfInternalFeature.h"
#include "features/LifeCycleObject.h"
#include "features/QORICutAndPastable.h"
#include "features/QORIDescendants.h"
#include "features/journal/Journal.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "neighbours/testing/Workpiece.h"
#include "system/testing/errors.h"

// A plate with a pocket whose corner a block fills again: their order shows in the volume.
struct Chain : Workpiece {
  Chain() {
    front = SideOf(plate);
    SetCurrent(body);
    Update();
  }

  static std::string SideOf(const Feature& prism) {  // that of the first line
    QORListValQORISpecObject_var lines = qor::DescendantsOf(prism, "QORI2DGeomReport");
    return FaceOf(prism, 0, lines[1]);
  }

  void SetCurrent(const Feature& feature) { QORIPrtManagement_var(part)->SetCurrentFeature(feature); }

  void Move(const Feature& shape, const Feature& destination) {
    QORIPrtProceduralView_var(shape)->Reorder(destination);
    SetCurrent(body);
  }

  static void Delete(const Feature& shape) { LifeCycleObject_var(shape)->remove(0); }

  static void SwitchOff(const Feature& shape) { QORIMechanicalProperties_var(shape)->InActivate(); }

  // The members of both bodies by their links, the volumes, and where two faces of the plate lie.
  std::string Tell() const {
    std::string text;
    for (const Feature& tool : {body, other}) {
      QORIShapeFeatureBody_var member = QORIMechanicalTool_var(tool)->GetFirstShapeFeature(), last;
      for (; member; last = member, member = member->GetNextShape()) text += Feature(member)->GetName().ToUtf8() + " ";
      QORIGeometricalElement_var result = tool->GetAttribute("ResultOUT")->GetSpecObject();
      QORBody_var solid = result ? result->GetBodyResult() : nullptr;
      text += std::to_string(solid ? std::lround(QORMassProperties3D(solid).volume()) : 0) + " | ";
      if (tool == body) faces = Where(top, last) + " | " + Where(front, last);
    }
    return text + faces;
  }

  Feature plate = Shape("Pad", Rectangle(0, 0, 100, 60), 20), pocket = Shape("Pocket", Rectangle(10, 10, 30, 30), 20),
          block = Shape("Pad", Rectangle(0, 0, 20, 20), 20),
          other = QORIMechanicalRootFactory_var(model.container)->CreateTool("Other"),
          cube = Shape("Pad", Rectangle(0, 0, 10, 10), 10);
  std::string top = FaceOf(plate, 2), front;
  mutable std::string faces;
};

TEST_F(Chain, IsRightAfterEveryChangeAndItsUndo) {
  const std::string whole = "0 0 20 100 60 20 | 0 0 0 100 0 20",
                    start = "Pad.1 Pocket.1 Pad.2 114000 | Pad.3 1000 | " + whole;
  ASSERT_EQ(Tell(), start);

  struct {
    const char* name;
    std::function<void()> change;
    std::string built, after;
  } cases[] = {
      {"insert",
       [&] {
         SetCurrent(plate);
         Shape("Pocket", Rectangle(90, -5, 105, 65), 20);
         SetCurrent(body);
       },
       "Sketch.5 Pocket.2 Pocket.1 Pad.2",
       "Pad.1 Pocket.2 Pocket.1 Pad.2 102000 | Pad.3 1000 | 0 0 20 90 60 20 | 0 0 0 90 0 20"},
      {"reorder", [&] { Move(pocket, block); }, "Pad.2 Pocket.1",
       "Pad.1 Pad.2 Pocket.1 112000 | Pad.3 1000 | " + whole},
      {"deactivate", [&] { SwitchOff(pocket); }, "Pad.2", "Pad.1 Pocket.1 Pad.2 120000 | Pad.3 1000 | " + whole},
      {"move an inactive one to the front of the main body, which activates it, and back",
       [&] {
         SwitchOff(block);
         Move(block, body);
         Update();
         Move(block, pocket);
       },
       "Pad.1 Pocket.1 Pad.2", start},
      {"delete what stands before an inactive one",
       [&] {
         Move(block, plate);
         SwitchOff(block);
         Delete(plate);
       },
       "Pad.2 Pocket.1", "Pad.2 Pocket.1 6000 | Pad.3 1000 | QORReportConnexityError | QORReportConnexityError"},
      {"delete", [&] { Delete(pocket); }, "Pad.2", "Pad.1 Pad.2 120000 | Pad.3 1000 | " + whole},
      {"delete all that a body has and begin anew",
       [&] {
         SetCurrent(cube);
         Delete(cube);
         Shape("Pad", Rectangle(0, 0, 5, 5), 5);
         SetCurrent(body);
       },
       "Sketch.4 Pad.3", "Pad.1 Pocket.1 Pad.2 114000 | Pad.3 125 | " + whole},
      {"move to another body", [&] { Move(block, cube); }, "Pad.2",
       "Pad.1 Pocket.1 112000 | Pad.3 Pad.2 8000 | " + whole},
  };

  auto& journal = features::Journal::Get();
  for (auto& [name, change, built, after] : cases) {
    SCOPED_TRACE(name);
    int step = journal.Begin();
    change();
    EXPECT_EQ(Update(), built);
    EXPECT_EQ(Tell(), after);
    journal.Commit();
    journal.Undo(step, step);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
    EXPECT_EQ(Tell(), start);
    journal.Redo(step, step);
    EXPECT_TRUE(part->IsUpToDate(nullptr));
    EXPECT_EQ(Tell(), after);
    journal.Undo(step, step);
    Update();
  }
}

TEST_F(Chain, AsksNothingOfInactiveShapes) {
  Feature chamfer = DressUp("Chamfer", pocket, EdgeOf(top, SideOf(pocket)), 2);
  EXPECT_EQ(Update(), "Chamfer.1");
  SwitchOff(chamfer);
  Delete(pocket);  // and the edge with it
  EXPECT_EQ(Update(), "Pad.2");
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  SwitchOff(cube);  // nothing comes in, nothing goes out
  int members = model.container->ListMembers("QORISpecObject").Size();
  QORBaseUnknown_var result;
  QORIShapeInOutAccess_var(cube)->GetResultOUTFeature(result);
  EXPECT_FALSE(result);
  EXPECT_EQ(model.container->ListMembers("QORISpecObject").Size(), members);
}

// The main body always has what it starts with.
TEST_F(Chain, LocksTheActivityOfTheFirstShape) {
  auto activityOf = [](const Feature& shape) -> QORICkeParm_var {
    return shape->GetAttribute("Activity")->GetSpecObject();
  };
  auto expectLocked = [&](const Feature& first) {
    std::string locked;
    for (auto& shape : {plate, pocket, block, cube})
      if (shape && activityOf(shape)->UserAccess() == QORCke::NoAccess) locked += shape->GetName().ToUtf8();
    EXPECT_EQ(locked, first->GetName().ToUtf8());
  };
  expectLocked(plate);
  activityOf(plate)->PutBoolean(QORCke::False);  // as a formula may do
  EXPECT_EQ(Update(), "Pad.1 Pocket.1 Pad.2");
  EXPECT_NEAR(Volume(), 114000, 1e-3);
  Move(block, body);
  expectLocked(block);
  EXPECT_TRUE(plate->IsInactive());
  Delete(block);
  expectLocked(plate);
  EXPECT_FALSE(plate->IsInactive());
  QORIPrtManagement_var(part)->SetMainTool(other);
  expectLocked(cube);
}

TEST_F(Chain, LosesNothingThatItCannotDoWithout) {
  QORICutAndPastable_var container = model.container;
  QORListValQORBaseUnknown_var selected{part, body, Face()->GetReferencePlanes()[1], pocket}, boundary;
  container->BoundaryRemove(boundary, &selected, nullptr);
  container->Remove(boundary, nullptr);
  EXPECT_EQ(Update(), "Pad.2");
  EXPECT_FALSE(pocket);
  EXPECT_NEAR(Volume(), 120000, 1e-3);
}

// Each body takes the other one in.
TEST_F(Chain, TellsOfBodiesThatNeedEachOther) {
  const std::string text = "The feature takes part in an update cycle.";
  Feature first = neighbours::MakeCombination(other, "Add");
  SetCurrent(other);
  Feature second = neighbours::MakeCombination(body, "Add");
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(Update(), " ! " + text);
    for (auto& member : {first, second}) EXPECT_EQ(ErrorOn(member), text) << member->GetName().ToUtf8();
    EXPECT_EQ(ErrorOn(plate) + ErrorOn(cube), "");
  }
  Delete(second);
  EXPECT_EQ(Update(), "BooleanOperation.1");
  EXPECT_EQ(ErrorOn(first) + ErrorOn(part), "");

  // Off, it could go into the body that it takes in without an update noticing.
  SwitchOff(first);
  EXPECT_EQ(TextOfError<QORMfErrInvalidDestination>([&] { Move(first, cube); }), "Destination is not valid ");
  EXPECT_EQ(first->GetFather(), body);
}

// With every kind of shape, a sketch on a face and a body that was taken in.
TEST_F(Chain, IsNotBuiltAgainAfterLoading) {
  Feature face = QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(plate, "Top", model.container),
          onFace = neighbours::MakeSketch(part, face);
  QORI2DWFFactory_var(onFace)->CreateCircle({30, 0}, 5);
  Shape("Pad", onFace, 10);
  DressUp("Chamfer", plate, EdgeOf(top, front), 2);
  neighbours::MakeCombination(other, "Remove");
  EXPECT_EQ(Update(), "Sketch.5 Pad.4 Chamfer.1 BooleanOperation.1");
  double volume = Volume();
  model.SaveAndLoad();
  part = model.Find("Part");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Update(), "");
  EXPECT_NEAR(Volume(), volume, 1e-6);
  neighbours::SetParameter(model.Find("Pad.3"), "FirstLength", 5);
  EXPECT_EQ(Update(), "Pad.3 BooleanOperation.1");
  EXPECT_NEAR(Volume(), volume + 500, 1e-6);
}

// What people see: direct parents < all parents | direct children < all children.
TEST_F(Workpiece, KnowsWhatUsesWhat) {
  Feature base = Rectangle(0, 0, 100, 60);
  QORListValQORISpecObject_var lines = qor::ChildrenOf(base, "QORI2DGeomReport");
  Feature length = QORI2DWFFactory_var(base)->CreateConstraint(lines[1], nullptr, nullptr, QOR2DCstType_Length, 0, 0);
  Feature pad = Shape("Pad", base, 20), pocket = Shape("Pocket", Circle(30, 30, 10), 20);
  Update();
  Feature face = QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(pad, "Top", model.container),
          onFace = neighbours::MakeSketch(part, face);
  QORI2DWFFactory_var(onFace)->CreateCircle({0, 0}, 5);
  Feature boss = Shape("Pad", onFace, 10),
          chamfer = DressUp("Chamfer", pad, EdgeOf(FaceOf(pad, 2), FaceOf(pad, 0, lines[1])), 2);
  Update();
  Feature edge = chamfer->GetAttribute("Edges")->GetSpecObject(1), plane = Face()->GetReferencePlanes()[1];

  using Question = void (QORIMechanicalFeature::*)(const char*, QORListValQORBaseUnknown_var&);
  auto ask = [](const Feature& feature, Question question) {
    QORListValQORBaseUnknown_var found;
    (*QORIMechanicalFeature_var(feature).operator->().*question)("QORISpecObject", found);
    std::set<std::string> names;  // their order says nothing
    for (const Feature one : found) names.insert(one->GetName().ToUtf8());
    std::string text;
    for (auto& name : names) text += name + " ";
    return text;
  };

  struct {
    Feature feature;
    const char *relatives, *seen;
  } cases[] = {
      {plane, "< | Sketch.1 Sketch.2 < Chamfer.1 Pad.1 Pad.2 Pocket.1 Sketch.1 Sketch.2 Sketch.3 ", "xy-plane"},
      {base, "xy-plane < xy-plane | Pad.1 < Chamfer.1 Pad.1 Pad.2 Sketch.3 ", "Sketch.1"},
      {lines[1], "< | < ", "Sketch.1"},
      {length, "< | < ", "Sketch.1"},
      {pad, "Sketch.1 < Sketch.1 xy-plane | Chamfer.1 Sketch.3 < Chamfer.1 Pad.2 Sketch.3 ", "Pad.1"},
      {pocket, "Sketch.2 < Sketch.2 xy-plane | < ", "Pocket.1"},
      {face, "Pad.1 < Pad.1 Sketch.1 xy-plane | Sketch.3 < Pad.2 Sketch.3 ", "Sketch.3"},
      {onFace, "Pad.1 < Pad.1 Sketch.1 xy-plane | Pad.2 < Pad.2 ", "Sketch.3"},
      {boss, "Sketch.3 < Pad.1 Sketch.1 Sketch.3 xy-plane | < ", "Pad.2"},
      {edge, "Pad.1 Sketch.1 < Pad.1 Sketch.1 xy-plane | Chamfer.1 < Chamfer.1 ", "Chamfer.1"},
      {chamfer, "Pad.1 Sketch.1 < Pad.1 Sketch.1 xy-plane | < ", "Chamfer.1"},
  };

  for (auto& [feature, relatives, seen] : cases) {
    EXPECT_EQ(ask(feature, &QORIMechanicalFeature::AnalyseDirectParents) + "< " +
                  ask(feature, &QORIMechanicalFeature::AnalyseParents) + "| " +
                  ask(feature, &QORIMechanicalFeature::AnalyseDirectChildren) + "< " +
                  ask(feature, &QORIMechanicalFeature::AnalyseChildren),
              relatives)
        << feature->GetName().ToUtf8();
    Feature shown = QORIMfInternalFeature_var(feature)->GetPublicFeature(nullptr);
    EXPECT_EQ(shown ? shown->GetName().ToUtf8() : "", seen);
  }
}
