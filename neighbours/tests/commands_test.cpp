// Commands that make shapes from a text, as scenarios play them.
#include <cmath>
#include <filesystem>

#include "neighbours/testing/Scenario.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/services.h"

TEST_F(Scenario, MakesAPart) {
  EXPECT_EQ(Play(R"(
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY circle 30 30 10"
start Pocket "Sketch.2 20"
start Chamfer "Pad.1:Top/r1 Pad.1:Top/r3 2"
start Fillet "Pad.1:r2/r3 5"
)"),
            "");
  double hole = M_PI * 100 * 20, cut = 100 * 2, rounded = 25 * (1 - M_PI / 4);
  EXPECT_EQ(Children(body), "Pad.1 Pocket.1 Chamfer.1 Fillet.1");
  EXPECT_NEAR(Volume(), 120000 - hole - 2 * cut - rounded * 20, 10);  // the fillet ends in a chamfer
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Play("undo\nundo"), "");
  EXPECT_NEAR(Volume(), 120000 - hole, 1e-6);
  EXPECT_EQ(Play("redo"), "");
  EXPECT_NEAR(Volume(), 120000 - hole - 2 * cut, 1e-6);
}

// The same by panels: what is selected, then numbers in fields.
TEST_F(Scenario, PanelsTakeTheSelectionAndEditShapes) {
  EXPECT_EQ(Play(R"(
start Sketch "XY rectangle 0 0 100 60"
select Part\PartBody\Sketch.1
start Pad
expect panel Pad/Support Sketch.1
set Pad/FirstLength 20
press Pad/OK
view
click 100 60 10
start Fillet
expect panel Fillet/Support "1 edge"
set Fillet/Radius 10
press Fillet/OK
click 50 30 20
start Sketch
set Sketch/Drawn "circle 0 0 10"
press Sketch/OK
select Part\PartBody\Sketch.2
start Pocket
expect panel Pocket/FirstLength 0mm
expect panel Pocket/SecondLength 20mm
press Pocket/OK
)"),
            "");
  double hole = M_PI * 100, corner = 100 - 25 * M_PI;
  EXPECT_NEAR(Volume(), (6000 - hole - corner) * 20, 1e-6);

  EXPECT_EQ(Play("doubleclick Part\\PartBody\\Fillet.1\nexpect panel Fillet/Radius 10mm\nset Fillet/Radius 20\n"
                 "press Fillet/Cancel\ndoubleclick Part\\PartBody\\Pad.1\nset Pad/FirstLength 10\npress Pad/OK"),
            "");
  EXPECT_NEAR(Volume(), (6000 - hole - corner) * 10, 1e-6);
  EXPECT_EQ(Play("undo"), "");
  EXPECT_NEAR(Volume(), (6000 - hole - corner) * 20, 1e-6);

  EXPECT_EQ(Play("doubleclick Part\\PartBody\\Pocket.1\nundo\nexpect panel\nredo"), "")
      << "the panel went with the pocket";

  Play("select\nstart Chamfer\npress Chamfer/OK");
  EXPECT_EQ(Play("expect panel Error \"Select edges first.\"\npress Error/OK\nexpect panel Chamfer"), "")
      << "it stays until it is told what";
  EXPECT_EQ(Children(body), "Pad.1 Fillet.1 Pocket.1");
}

TEST_F(Scenario, PathsGoOnToFacesAndEdges) {
  EXPECT_EQ(Play(R"(
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
select PartBody\Pad.1\r2/r3
start Fillet
set Fillet/Radius 10
press Fillet/OK
select Part\PartBody\Pad.1\Top
start Sketch
set Sketch/Drawn "circle 0 0 10"
press Sketch/OK
start Pad "Sketch.2 5"
)"),
            "");
  EXPECT_NEAR(Volume(), (6000 - (100 - 25 * M_PI)) * 20 + M_PI * 100 * 5, 1e-6);
  EXPECT_NE(Play("select PartBody\\Pad.1\\Start").find("is not found"), std::string::npos);
}

TEST_F(Scenario, TurnsAndBuildsOnFaces) {
  EXPECT_EQ(Play(R"(
start Sketch "ZX rectangle 0 10 20 30 axis 0 0 1 0"
start Revolution "Sketch.1 90 90"
start Sketch "Revolution.1:Start circle 0 0 2"
start Pad "Sketch.2 7"
)"),
            "");
  EXPECT_NEAR(Volume(), M_PI * (900 - 100) * 20 / 2 + M_PI * 4 * 7, 1e-6);
}

TEST_F(Scenario, TellsWhatIsWrong) {
  EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 10 10\"\nstart Pad \"Sketch.1 10\""), "");

  struct {
    const char *line, *told;
  } cases[] = {
      {"start Sketch \"\"", "Sketch (plane drawn…): The plane is missing."},
      {"start Sketch XY rectangle 0 0 9 9", "a text with blanks stands in quotes"},
      {"start Change \"Pad.1 Firstlength 20\"", "\"Pad.1\" has no parameter \"Firstlength\""},
      {"start Change \"Pad.1 Activity false\"", "\"Activity\" cannot be changed"},
      {"formula Part\\PartBody\\Pad.1 FirstLength \"10mm +\"", "something is missing at the end"},
      {"start Sketch \"XY oval 1 2\"", "a sketch has no \"oval\""},
      {"start Sketch \"Pad.1 circle 0 0 1\"", "A sketch needs a plane."},
      {"start Pad \"Sketch.9 10\"", "the part has no \"Sketch.9\""},
      {"start Pad \"Sketch.1 ten\"", "\"ten\" is no number for the length."},
      {"start Pad \"Sketch.1 10 0 5\"", "\"5\" is too much"},
      {"start Chamfer \"Pad.1:Top 2\"", "\"Pad.1:Top\" is no edge"},
      {"start Chamfer \"Pad.1:Top/Start 2\"", "Keyword 'Start' is valid for revolute surface only"},
      {"start BooleanOperation \"PartBody Add\"", "A body cannot take itself in."},
  };

  for (auto& [line, told] : cases) {
    EXPECT_EQ(Children(body), "Pad.1");
    EXPECT_NE(Play(line).find(told), std::string::npos) << line << "\n" << log.str();
  }
  EXPECT_EQ(Play("start Fillet \"Pad.1:Top/r1 50\"\nexpect lines QORPrtUpdatePanErr/UpdateList "
                 "\"Fillet.1 | The edges cannot be rounded. / The edges leave no room\""),
            "");
  EXPECT_EQ(Children(body), "Pad.1 Fillet.1");  // it stays, to be mended
  EXPECT_EQ(model.container->ListMembers("QORISketch").Size(), 1);
  EXPECT_NE(Play("activate Part\\PartBody\\Pad.1\\Sketch.1\nstart Pad").find("A sketch is open."), std::string::npos);
}

// A knob holds the lid on which it was drawn: each pass would lift both. The refused update leaves its shape as it was.
TEST_F(Scenario, AnUpdateEndsWherePartsHoldWhatTheyStandOn) {
  EXPECT_EQ(Play(R"(
setting SelectSettings SelectLink 1
new QORPart Lid.QORPart
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 10"
new QORPart Knob.QORPart
new QORProduct Case.QORProduct
start InsertComponent Lid.QORPart
start InsertComponent Knob.QORPart
doubleclick Case\Knob.1\Knob
view top
click 50 30 10
start Sketch
set Sketch/Drawn "circle 0 0 5"
press Sketch/OK
start Pad "Sketch.1 6"
doubleclick Case
select Case\Knob.1
start FixComponent
select Case\Knob.1\Knob\PartBody\Pad.1\Top Case\Lid.1\Lid\PartBody\Pad.1\Bottom
start Coincidence
setting SelectSettings SelectLink 0
)"),
            "");
  EXPECT_NE(Play("start UpdateProduct").find("each update moves them further: Knob"), std::string::npos) << log.str();
  EXPECT_EQ(Play("expect headers UpdateProduct available\nexpect box Case\\Knob.1\\Knob \"45 25 10 55 35 16\""), "");
}

TEST_F(Scenario, AWrongFileIsTold) {
  EXPECT_EQ(Play("write Arm.wrl \"#VRML V2.0 utf8\"\nnew QORProduct Wrong.QORProduct"), "");
  for (auto [file, told] :
       {std::pair(" ", "cannot be read"), {"Nobody.QORPart", "cannot be read"}, {"Arm.wrl", "It can only be opened"}})
    EXPECT_NE(Play(std::string("start InsertComponent \"") + file + "\"").find(told), std::string::npos) << log.str();
  EXPECT_EQ(Play("close\nlose Arm.wrl"), "");
}

TEST_F(Scenario, NothingIsConstrainedTwice) {
  EXPECT_EQ(Play(std::string(Block) + R"(
start InsertComponent "Block.QORPart 0 100 0"
select Blocks\Block.1\Block\PartBody\Pad.1\Top Blocks\Block.2\Block\PartBody\Pad.1\Top
start Coincidence
select Blocks\Block.2\Block\PartBody\Pad.1\Top Blocks\Block.1\Block\PartBody\Pad.1\Top
)"),
            "");
  std::filesystem::remove("Block.QORPart");
  EXPECT_NE(Play("start Coincidence").find("These elements lie in each other already."), std::string::npos);
  EXPECT_EQ(Play("expect tree Coincidence.2 \"\"\nclose"), "");
}

// A program may change the model between two lines.
TEST_F(Scenario, StartsWorkOnAnythingThatAProgramDidSinceTheLastLine) {
  EXPECT_EQ(Play(std::string(Block) + R"(
start InsertComponent "Block.QORPart 0 0 40"
select Blocks\Block.1
start FixComponent
select Blocks\Block.1\Block\PartBody\Pad.1\Top Blocks\Block.2\Block\PartBody\Pad.1\Bottom
start Coincidence
)"),
            "");
  std::filesystem::remove("Block.QORPart");
  QORIAProduct_var blocks = VMKGiveDocRootProduct(QORFrmEditor::GetCurrentEditor()->GetDocument());
  qor::Turn::Get().Input(
      [&] { QORIMovable_var(blocks->ListProducts()[2])->PutAt(QORMathTransformation(), nullptr, 1); });
  EXPECT_EQ(Play("start UpdateProduct\nexpect place Blocks\\Block.2 \"0 0 10\"\nclose"), "");
}

TEST_F(Scenario, AScriptHearsWhichPartOfAnAssemblyFails) {
  EXPECT_EQ(Play(std::string(Block) + R"(
open Block.QORPart
call /"MechanicalTool.1"/"Pad.1"/"FirstLength" ZALVOLength.put_Value(0.0)
new QORProduct Other.QORProduct
start InsertComponent Block.QORPart
)"),
            "");
  std::filesystem::remove("Block.QORPart");
  EXPECT_NE(Play("call / ZALVOProduct.Update()").find("In Block: "), std::string::npos) << log.str();
  EXPECT_EQ(Play("close\nclose\nclose"), "");
}

TEST_F(Scenario, ARefusedConstraintLeavesNoStep) {
  EXPECT_EQ(Play(std::string(Block) + R"(
place Blocks\Block.1 0 0 50
view corner
click 100 30 55
click 50 0 55 with shift
)"),
            "");
  std::filesystem::remove("Block.QORPart");
  EXPECT_NE(Play("start Coincidence").find("Select two elements of two components."), std::string::npos);
  EXPECT_EQ(Play("undo\nexpect place Blocks\\Block.1 \"0 0 0\"\nclose"), "");
}
