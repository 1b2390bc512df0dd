#include "features/journal/Journal.h"
#include "knowledge/ZALVOAngle.h"
#include "knowledge/ZALVOLength.h"
#include "knowledge/ZALVOParameters.h"
#include "knowledge/ZALVORelations.h"
#include "knowledge/tests/Model.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"

namespace {
using qor::Variant;

struct Scripts : Model {
  Variant Call(QORBaseUnknown* object, const char* name, const std::vector<Variant>& inputs = {}) {
    Variant result;
    status = qor::Call(dynamic_cast<QORBaseDispatch*>(object), name, inputs, &result);
    return result;
  }

  HRESULT status = S_OK;
};

TEST_F(Scripts, SeeParametersByWhatTheyMeasure) {
  QORICkeParm_var length = Length("L", 0.02), angle = Published(factory->MakeAngle("A", 0)),
                  real = Published(factory->MakeReal("R", 2)), text = Published(factory->MakeText("T", "x"));
  Formula(angle, "90deg");
  EXPECT_TRUE(ZALVOLength_var(length));
  EXPECT_FALSE(ZALVOAngle_var(length));
  EXPECT_TRUE(ZALVOAngle_var(angle) && ZALVODimension_var(angle));
  EXPECT_TRUE(ZALVORealParam_var(real));
  EXPECT_FALSE(ZALVODimension_var(real));
  EXPECT_TRUE(ZALVOBase_var(text));
  EXPECT_FALSE(ZALVORealParam_var(text));

  ZALVOParameters_var parameters = part;
  EXPECT_EQ(Call(parameters, "get_Count"), Variant(4));
  EXPECT_EQ(Call(parameters, "get_Name"), Variant("Parameters"));
  EXPECT_EQ(Call(Call(parameters, "Item", {"A"}).object, "get_Value"), Variant(90.0));
  EXPECT_EQ(Call(Call(parameters, "GetItem", {"T"}).object, "get_Value"), Variant());
  EXPECT_EQ(status, E_FAIL);
  EXPECT_EQ(Call(ZALVORelations_var(part), "get_Count"), Variant(1));
}

// What the user did is recorded, undone and played again.
TEST_F(Scripts, PlayParametersAgain) {
  Length("L", 0.02);
  Length("M", 0);
  Formula(QORParmDictionary::VisibleParms(publisher, false)[2], "L*2");
  auto read = [&] {
    std::string values;
    for (auto& parameter : QORParmDictionary::VisibleParms(publisher, true))
      values += (parameter->Name() + "=" + parameter->AsShown() + " ").ToUtf8();
    return values;
  };
  std::string before = read();
  qor::ExecutionLog::Start();
  int step = features::Journal::Get().Begin();
  Variant length = Call(ZALVOParameters_var(part), "Item", {"L"});
  Call(length.object, "put_Value", {35.5});
  Call(length.object, "put_Name", {"Length of the pad"});
  std::string text = qor::ExecutionLog::Text();
  qor::ExecutionLog::Stop();
  Send();
  std::string after = read();
  features::Journal::Get().Undo(step, step);
  EXPECT_EQ(read(), before);

  EXPECT_EQ(qor::ExecutionLog::Replay(text, part), "") << text;
  Send();
  EXPECT_EQ(read(), after);
  EXPECT_NE(after.find("M=71mm"), std::string::npos) << after;
}
}  // namespace
