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

// As "For Each" does it.
TEST_F(Workpiece, ScriptsGoThroughCollections) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 20);
  Shape("Pocket", Circle(50, 30, 8), 30);
  ZALVOPart_var script = part;

  auto ask = [](QORBaseUnknown* object, const char* operation) {
    Variant answer;
    EXPECT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(object), operation, {}, &answer), S_OK) << operation;
    return answer;
  };
  auto namesIn = [&](const Variant& collection) {
    IEnumVARIANT_var members = ask(collection.object, "get__NewEnum").object;
    std::string names;
    for (Variant member; members->Next(1, &member.Out(), nullptr) == S_OK;)
      names += ask(member.object, "get_Name").GetText().ToUtf8() + " ";
    return names;
  };

  ask(ask(script, "get_AxisSystems").object, "Add");
  EXPECT_EQ(namesIn(ask(ask(script, "get_MainBody").object, "get_Shapes")), "Pad.1 Pocket.1 ");
  EXPECT_EQ(namesIn(ask(script, "get_GeometricElements")), "xy-plane yz-plane zx-plane ");
  EXPECT_EQ(namesIn(ask(script, "get_AxisSystems")), "AxisSystem.1 ");
  EXPECT_EQ(namesIn(ask(script, "get_Constraints")), "");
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

// A reference plane may lie in a set, which people cannot delete then.
TEST_F(Scenario, ScriptsCannotLoseReferencePlanes) {
  EXPECT_EQ(Play("call $1 = / ZALVOPart.get_HybridBodies()\n"
                 "call $2 = $1 ZALVOHybridBodies.Add()\n"
                 "call $3 = / ZALVOPart.FindObjectByName(\"yz-plane\")\n"
                 "call $2 ZALVOHybridBody.Append($3)\n"
                 "select Part\\Open_body.1\n"
                 "expect headers Delete unavailable\n"
                 "select Part\\Open_body.1 \"Part\\zx plane\"\n"
                 "answer 1\n"
                 "start Delete\n"),
            "");
  for (const Feature& plane : Face()->GetReferencePlanes()) EXPECT_TRUE(plane);
}

// What one part took over from another would be gone after saving.
TEST_F(Workpiece, ScriptsKeepPartsApart) {
  PartModel second;
  ZALVOPart_var script = part, other = second.MakePart("Other");
  Variant theirs, sets, set;
  ASSERT_EQ(qor::Call(other, "get_MainBody", {}, &theirs), S_OK);
  for (const char* operation : {"put_MainBody", "put_InWorkObject", "CreateReferenceFromObject"})
    EXPECT_EQ(qor::Call(script, operation, {theirs}), E_INVALIDARG) << operation;
  ASSERT_EQ(qor::Call(script, "get_HybridBodies", {}, &sets), S_OK);
  ASSERT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(sets.object), "Add", {}, &set), S_OK);
  EXPECT_EQ(qor::Call(dynamic_cast<QORBaseDispatch*>(set.object), "Append", {theirs}), E_FAIL);
}
}  // namespace
