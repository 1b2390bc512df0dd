// What scenarios cannot show of the joint commands: numbers at their limits, and mechanisms that cannot be modified.
#include <gtest/gtest.h>

#include <filesystem>

#include "LinkageSim/checks/QORSiKinFilter.h"
#include "neighbours/kinematics/mechanisms.h"
#include "neighbours/testing/Scenario.h"
#include "products/services.h"

TEST(JointFilter, ALineLiesInAPlane) {
  const QORMathPlane plane(QORMathPoint(5, 5, 10), QORMathVector(1, 0, 0), QORMathVector(0, 1, 0));

  const struct {
    double height, slope;
    int lies;
  } cases[] = {{10, 0, 1}, {10 + 5e-7, 5e-7, 1}, {10 + 2e-6, 0, 0}, {10, 2e-6, 0}};

  for (auto& [height, slope, lies] : cases)
    EXPECT_EQ(QORSiKinFilter::LineInPlane(QORMathLine(QORMathPoint(0, 0, height), QORMathVector(1, 1, slope)), plane),
              lies)
        << height << " " << slope;
}

// Pads play mechanisms of an older generation here: they answer as one, but nobody can change them.
class TestOldMechanism : public qor::Answers<qor::Object, QORISiMechanism> {
  QOR_CLASS(TestOldMechanism, QORBaseUnknown)

  QORUnicodeString GetName() override { return "Old"; }

  int GetJointCount() override { return 0; }

  QORListValQORISiJoint_var GetJointList() override { return {}; }

  int GetCommandCount() override { return 0; }

  HRESULT GetCmdValues(QORListVal<double>&) override { return E_FAIL; }

  QORSiKiCmdType GetCmdType(int) override { return QORSiKiNoCmd; }

  QORUnicodeString GetCmdName(int) override { return ""; }

  QORISiJoint_var GetCmdJoint(int) override { return nullptr; }

  QORISiLink_var GetCmdRefPart(int) override { return nullptr; }

  QORISiLink_var GetCmdMovingPart(int) override { return nullptr; }

  QORISiLink_var GetFixedPart() override { return nullptr; }

  QORListValQORISiLink_var GetPartList() override { return {}; }

  QORListValQORISiLink_var GetLinkList() override { return {}; }

  int IsItSimulable() override { return 0; }

  HRESULT GetDimension(int&) override { return E_FAIL; }

  int GetDOF() override { return 0; }

  HRESULT PrepareMovementComputationContext() override { return E_FAIL; }

  HRESULT DirectKinematics(const QORListVal<double>&) override { return E_FAIL; }

  HRESULT CleanUpMovementComputationContext() override { return E_FAIL; }

  HRESULT GetDOFAndDOH(int&, int&, int&, int&) override { return E_FAIL; }
};
QOR_REGISTER(TestOldMechanism, DataExtension, "Test", "Prism")
QOR_ANSWERS(TestOldMechanism, QORISiMechanism)

TEST_F(Scenario, OldMechanismsAreRefused) {
  Feature old = Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  for (const char* command : {"QORSiJointRevoluteBuilder", "QORSiFixPartBuilder"}) {
    SelectAlone(old);
    EXPECT_EQ(Play(std::string("run LinkageSim ") + command), "");
    EXPECT_EQ(Read("panel"), "Information");
    EXPECT_EQ(Read("panel Information"), "The selected mechanism is of an older generation and cannot be modified.");
    EXPECT_EQ(Play("press Information/OK\nexpect panel"), "");
  }
  // Made by their names alone, these have nothing to edit.
  for (const char* command : {"QORSiEditMechBuilder", "QORSiEditJointBuilder", "QORSiEditCmdBuilder"})
    EXPECT_EQ(Play(std::string("run LinkageSim ") + command + "\nexpect panel"), "");
}

// The second block would have to go with both of the others.
TEST_F(Scenario, JointsThatCannotAllHoldAreTold) {
  EXPECT_EQ(Play(std::string(Block) + R"(
start InsertComponent "Block.QORPart 0 100 0"
start InsertComponent "Block.QORPart 0 200 0"
select Blocks\Block.1 Blocks\Block.3
start FixComponent
workbench PRDWorkshop KinCfg
view top
start NewRigid
press NewMechButton
click Blocks\Block.1
click Blocks\Block.2
press NewJointPanel/OK
line ComboListMeca 0
click Blocks\Block.2
click Blocks\Block.3
press NewJointPanel/OK
press NewJointPanel/Cancel
place Blocks\Block.1 0 0 30
)"),
            "");
  std::filesystem::remove("Block.QORPart");
  EXPECT_NE(Play("start UpdateProduct").find("Joint.2 of Mechanism.1"), std::string::npos) << log.str();
  EXPECT_EQ(Play("expect place Blocks\\Block.2 \"0 100 30\"\nclose"), "");
}

// Joints that were saved before they had a place keep what they tie as it lies in the file.
TEST_F(Scenario, ARigidJointWithoutAPlaceTakesThatOfItsParts) {
  EXPECT_EQ(Play(std::string(Block) + R"(
start InsertComponent "Block.QORPart 0 0 10"
start InsertComponent "Block.QORPart 0 80 10"
select Blocks\Block.1
start FixComponent
select Blocks\Block.1\Block\PartBody\Pad.1\Top Blocks\Block.2\Block\PartBody\Pad.1\Bottom
start Coincidence
workbench PRDWorkshop KinCfg
view top
start NewRigid
press NewMechButton
click Blocks\Block.2
click Blocks\Block.3
press NewJointPanel/OK
press NewJointPanel/Cancel
)"),
            "");
  QORISpecObject_var root = VMKGiveDocRootProduct(QORFrmEditor::GetCurrentEditor()->GetDocument());
  QORISpecObject_var mechanism = root->GetAttribute("Mechanisms")->GetSpecObject(1);
  QORISpecObject_var joint = QORISiMechanism_var(mechanism)->GetJointList()[1];
  ASSERT_TRUE(joint->GetAttribute("_partPlace"));
  joint->RemoveAttribute(joint->GetAttribute("_partPlace"));
  EXPECT_EQ(Play(R"(
save Blocks.QORProduct
close
open Blocks.QORProduct
place Blocks\Block.2 0 0 40
start UpdateProduct
expect place Blocks\Block.3 "0 80 10"
close
)"),
            "");
  for (const char* file : {"Block.QORPart", "Blocks.QORProduct"}) std::filesystem::remove(file);
}
