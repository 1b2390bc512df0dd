// What scripts do to a part where nobody can see it in a scenario.
#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "neighbours/testing/Scenario.h"
#include "scripting/dispatch.h"

namespace {
using qor::Variant;

TEST_F(Scenario, ScriptsMoveTheFrameOfTheEditor) {
  auto origin = [] {
    const QORMathPoint& point = QORFrmEditor::GetCurrentEditor()->GetCurrentLocalAxisSystem().GetOrigin();
    return qor::Driver::Write(point.GetX()) + " " + qor::Driver::Write(point.GetY()) + " " +
           qor::Driver::Write(point.GetZ());
  };
  EXPECT_EQ(Play("call $1 = / ZALVOPart.get_AxisSystems()\n"
                 "call $2 = $1 ZALVOAxisSystems.Add()\n"
                 "call $2 ZALVOAxisSystem.PutOrigin([1, 2, 3])\n"
                 "call $2 ZALVOAxisSystem.put_IsCurrent(true)\n"),
            "");
  EXPECT_EQ(origin(), "1 2 3");
  EXPECT_EQ(Play("call $2 ZALVOAxisSystem.put_IsCurrent(false)\n"), "");
  EXPECT_EQ(origin(), "0 0 0");
}

TEST_F(Workpiece, ScriptsUpdateOnlyWhatIsOutOfDate) {
  ZALVOPart_var script = part;
  Feature sketch = Rectangle(0, 0, 100, 60), pad = Shape("Pad", sketch, 20);
  EXPECT_EQ(qor::Call(script, "Update"), S_OK);
  int stamp = pad->GetUpdateStamp();
  EXPECT_EQ(qor::Call(script, "Update"), S_OK);
  EXPECT_EQ(pad->GetUpdateStamp(), stamp);
  neighbours::SetParameter(pad, "FirstLength", -20);
  EXPECT_EQ(qor::Call(script, "Update"), E_FAIL);
  EXPECT_NE(ErrorOn(pad), "");
}

// The switch is read once in a process, so it takes one of its own.
TEST(ForcedUpdateDeathTest, BuildsEveryFeature) {
  testing::GTEST_FLAG(death_test_style) = "threadsafe";
  EXPECT_EXIT(
      {
        setenv("FORCE_UPDATE", "", 1);
        struct Forced : Workpiece {
          void TestBody() override {}
        } work;
        QORISpecObject_var pad = work.Shape("Pad", work.Rectangle(0, 0, 100, 60), 20);
        work.part->Update(nullptr);
        int stamp = pad->GetUpdateStamp();
        qor::Call(ZALVOPart_var(work.part), "Update");
        std::_Exit(pad->GetUpdateStamp() > stamp ? 0 : 1);
      },
      testing::ExitedWithCode(0), "");
}

TEST_F(Workpiece, ScriptsMayGiveNothing) {
  ZALVOPart_var script = part;
  Variant nothing(static_cast<QORBaseUnknown*>(nullptr));

  const struct {
    const char* operation;
    HRESULT status;
  } calls[] = {{"put_MainBody", E_FAIL},
               {"put_InWorkObject", S_OK},
               {"CreateReferenceFromGeometry", E_INVALIDARG},
               {"CreateReferenceFromObject", E_INVALIDARG},
               {"UpdateObject", E_INVALIDARG},
               {"IsUpToDate", E_INVALIDARG},
               {"Inactivate", E_INVALIDARG},
               {"Activate", E_INVALIDARG},
               {"IsInactive", E_INVALIDARG}};

  for (auto& [operation, status] : calls) EXPECT_EQ(qor::Call(script, operation, {nothing}), status) << operation;
  EXPECT_EQ(qor::Call(script, "GetCustomerFactory", {"ZALVOBodies"}), E_FAIL);  // an interface, but no factory
}
}  // namespace
