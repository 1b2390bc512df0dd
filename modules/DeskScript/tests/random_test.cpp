// Scripts may call anything on any object with anything. Whatever comes of it plays again on a copy of the part.
#include <random>

#include "PartFacets/interfaces/ZALVOPart.h"
#include "commands/history/turn.h"
#include "features/QORIDescendants.h"
#include "features/journal/Journal.h"
#include "neighbours/testing/Scenario.h"
#include "scripting/ExecutionLog.h"
#include "scripting/QORIReference.h"
#include "scripting/ZALVODocument.h"
#include "scripting/dispatch.h"

namespace {
using qor::Variant;

struct RandomCalls : Scenario {
  RandomCalls() {
    qor::Turn::Get().Input([&] {
      Shape("Pad", Rectangle(0, 0, 100, 60), 20);
      Shape("Pocket", Circle(50, 30, 8), 30);
      Update();
    });
    Play("start Point \"1 2 3\"\nstart Point \"4 5 6\"\n");
  }

  void TestBody() override {}

  int Below(int limit) { return int(random() % unsigned(limit)); }

  static Variant Ask(QORBaseUnknown* object, const char* operation, const std::vector<Variant>& inputs = {}) {
    Variant answer;
    qor::Call(dynamic_cast<QORBaseDispatch*>(object), operation, inputs, &answer);
    return answer;
  }

  // Objects are kept by their class, because the most frequent one would crowd out all others.
  void Keep(const Variant& given) {
    if (given.kind != Variant::Object || !dynamic_cast<QORBaseDispatch*>(given.object)) return;
    auto& same = objects[typeid(*given.object).name()];
    if (same.size() == 12) same.erase(same.begin() + Below(12));
    same.push_back(given);
  }

  static bool IsThere(const Variant& object) {
    QORBaseUnknown_var feature = object.object;
    if (QORIReference_var reference = feature) feature = reference->Bind();
    return bool(QORISpecObject_var(feature));
  }

  Variant Any(const std::vector<Variant>& all) { return all[std::size_t(Below(int(all.size())))]; }

  Variant AnyObject() {
    for (;;)
      if (Variant found = Any(std::next(objects.begin(), Below(int(objects.size())))->second); IsThere(found))
        return found;
  }

  Variant Anything() {
    static const char* const names[] = {"Pad.1", "Sketch.1", "xy-plane", "", "Point.1", "Face(Pad.1,1)", "2DLine.1"};
    switch (Below(9)) {
      case 0:
        return long(Below(12)) - 1;
      case 1:
        return Below(50) - 10.0;
      case 2:
        return Below(2) == 0;
      case 3:
        return names[Below(std::size(names))];
      case 4:
        return qor::VariantArray({double(Below(9)), double(Below(5)), 1.0});
      default:
        return AnyObject();
    }
  }

  void Begin() {
    QORBaseUnknown* script = ZALVOPart_var(part);
    Keep(Variant(script));
    for (const char* name : {"Point.1", "Point.2", "xy-plane", "2DCircle.1", "2DLine.1"}) {
      references.push_back(Ask(script, "CreateReferenceFromObject", {Ask(script, "FindObjectByName", {name})}));
      Keep(references.back());
    }
    for (const char* name : {"get_Constraints", "get_AxisSystems", "get_HybridBodies"}) Keep(Ask(script, name));
    Keep(Ask(Ask(script, "FindObjectByName", {"Sketch.1"}).object, "get_Constraints"));
  }

  // One operation of one object; several tries until the inputs are of the right kinds.
  void CallSomething() {
    Variant held = AnyObject();
    auto* object = dynamic_cast<QORBaseDispatch*>(held.object);
    auto& tables = qor::TablesOf(object);
    auto& operations = tables[std::size_t(Below(int(tables.size())))]->operations;
    if (operations.empty() || dynamic_cast<ZALVODocument*>(object)) return;  // documents write files
    auto& operation = operations[std::size_t(Below(int(operations.size())))];
    bool isConstraint = operation.name.ends_with("EltCst");
    qor::Turn::Get().Input([&] {
      HRESULT status = E_FAIL;
      for (int tries = 15; status < 0 && tries > 0; --tries) {
        std::vector<Variant> inputs;
        for (unsigned i = 0; i < operation.InputCount(); ++i)
          inputs.push_back(!isConstraint ? Anything() : i ? Any(references) : Variant(long(Below(27))));
        Variant result;
        status = qor::Call(object, operation.name.c_str(), inputs, &result);
        if (status >= 0) Keep(result);
        if (inputs.empty()) break;
      }
    });
  }

  std::string Tree() const {
    std::string text;
    for (const QORISpecObject_var& feature : qor::DescendantsOf(part))
      text += feature->GetName().ToUtf8() + " in " + feature->GetFather()->GetName().ToUtf8() + "\n";
    return text;
  }

  std::mt19937 random;
  std::map<std::string, std::vector<Variant>> objects;
  std::vector<Variant> references;
};

TEST(AnyCalls, PlayAgainOnACopy) {
  std::string log, tree;
  {
    RandomCalls calls;
    qor::ExecutionLog::Start();
    features::Journal::Get().Forget(0, 1 << 30);  // what was done before is no part of the log
    calls.Begin();
    for (int i = 0; i < 300; ++i) {
      calls.CallSomething();
      if (i % 10 == 9) calls.Play(i % 30 == 29 ? "redo" : "undo");
    }
    log = qor::ExecutionLog::Text();
    tree = calls.Tree();
    qor::ExecutionLog::Stop();
  }
  RandomCalls copy;
  qor::Turn::Get().Input([&] { EXPECT_EQ(qor::ExecutionLog::Replay(log, copy.part), ""); });
  EXPECT_EQ(copy.Tree(), tree);
}
}  // namespace
