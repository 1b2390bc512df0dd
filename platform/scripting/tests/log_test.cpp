// Recording calls, writing them as text, and playing the text on another tree of features.
#include <gtest/gtest.h>

#include "features/QORIAlias.h"
#include "features/QORICatalogManager.h"
#include "features/QORIDescendants.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/startups.h"
#include "scripting/ExecutionLog.h"
#include "scripting/QORBaseObject.h"
#include "scripting/QORIExecLogEnv.h"
#include "scripting/QORIGenTrac.h"
#include "scripting/dispatch.h"

// A box holds boxes, and gives its size through an object of its own.
class ZALVOBox : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOBox, ZALVOBase, "6f0e2a54-7a52-4b0e-9d8d-3a1d0c2f7b11", "Test")
  virtual HRESULT AddBox(BSTR name, double size, ZALVOBox*& box) = 0;
  virtual HRESULT get_Size(double& size) = 0;
  virtual HRESULT put_Size(double size) = 0;
  virtual HRESULT CopySize(ZALVOBox* from) = 0;
  virtual HRESULT Delete() = 0;
  virtual HRESULT get_Inside(ZALVOCollection*& inside) = 0;
};
QOR_HANDLE(ZALVOBox)
QOR_OPERATIONS(ZALVOBox, &I::AddBox, &I::get_Size, &I::put_Size, &I::CopySize, &I::Delete, &I::get_Inside)

class ZALVOInside : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOInside, ZALVOCollection, "6f0e2a54-7a52-4b0e-9d8d-3a1d0c2f7b12", "Test")
  static constexpr const char* Alias = "Inside";
  virtual HRESULT Item(const VARIANT& index, ZALVOBox*& box) = 0;
};
QOR_HANDLE(ZALVOInside)
QOR_OPERATIONS(ZALVOInside, &I::Item)

namespace {
template <class I>
HRESULT HandOut(const QORBaseUnknown_var& object, I*& out) {
  qor::Var<I> found = object;
  if (!(out = found)) return E_FAIL;
  out->AddRef();
  return S_OK;
}
}  // namespace

class BoxScript : public qor::Answers<QORBaseObject, ZALVOBox, QORIGenTrac> {
  QOR_CLASS(BoxScript, QORBaseObject)

  QORISpecObject_var Self() { return GetImpl(); }

  HRESULT AddBox(BSTR name, double size, ZALVOBox*& box) override {
    if (size < 0) return E_FAIL;
    QORISpecObject_var made = qor::Take(Self()->GetStartUp()->Instanciate(TextOf(name), Self()->GetFeatContainer(), 0));
    QORIDescendants_var(GetImpl())->AppendChild(made);
    made->GetAttribute("Size")->SetDouble(size);
    return HandOut(made, box);
  }

  HRESULT get_Size(double& size) override {
    size = Self()->GetAttribute("Size")->GetDouble();
    return S_OK;
  }

  HRESULT put_Size(double size) override { return Self()->GetAttribute("Size")->SetDouble(size); }

  HRESULT CopySize(ZALVOBox* from) override {
    if (!from) return E_INVALIDARG;
    qor::Variant size;
    qor::Call(from, "get_Size", {}, &size);  // a nested call
    return put_Size(size.real);
  }

  HRESULT Delete() override {
    Self()->GetFather()->Remove(Self());
    return S_OK;
  }

  HRESULT get_Inside(ZALVOCollection*& inside) override { return HandOut(GetImpl(), inside); }

  QORICallTrac2* GiveTrace(QORBaseUnknown* object) override {
    if (!dynamic_cast<ZALVOInside*>(object)) return nullptr;
    QORICallTrac2* record = GenTrac();
    record->SetInterface("ZALVOBox");
    record->SetMethod("get_Inside", 1);
    record->SetReceiver(As<ZALVOBox>());
    record->SetObject(1, object, 0);
    return record;
  }
};
QOR_REGISTER(BoxScript, DataExtension, "Test", "TestBox")
QOR_ANSWERS(BoxScript, ZALVOBox)
QOR_ANSWERS(BoxScript, QORIGenTrac)

class InsideScript : public qor::Answers<QORBaseCollection, ZALVOInside> {
  QOR_CLASS(InsideScript, QORBaseCollection)

  QORListValQORBaseUnknown_var Boxes() {
    QORListValQORBaseUnknown_var boxes;
    for (auto& box : QORISpecObject_var(GetImpl())->ListComponents()) boxes.Append(box);
    return boxes;
  }

  HRESULT get_Count(long& count) override {
    count = Boxes().Size();
    return S_OK;
  }

  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override {
    QORListValQORBaseUnknown_var boxes = Boxes();
    std::vector<QORBaseUnknown*> plain(boxes.begin(), boxes.end());
    enumerator = (new QOREnumDisp(plain.data(), ZALVOBox::ClassId(), int(plain.size()), 0))->As<IEnumVARIANT>();
    return S_OK;
  }

  HRESULT Item(const VARIANT& index, ZALVOBox*& box) override {
    QORListValQORBaseUnknown_var boxes = Boxes();
    int position = qor::PositionOf(boxes, index);
    return position ? HandOut(boxes[position], box) : E_FAIL;
  }
};
QOR_REGISTER(InsideScript, DataExtension, "Test", "TestBox")
QOR_ANSWERS(InsideScript, ZALVOInside)

namespace {
using qor::ExecutionLog;
using qor::Variant;

const qor::CatalogBuilder boxes("TestBoxes.feat", [](const QORIContainer_var& container) {
  QORISpecObject_var box = CreateStartUp("TestBox", "TestBox", "QORISpecObject", container, "", nullptr);
  box->AddAttribute("_FtrList", tk_list, tk_component, sp_IN);
  box->AddAttribute("Size", tk_double, sp_IN);
});

// A document with one box, the top.
struct Tree {
  explicit Tree(const char* file = "test") : document(QORDocument::Create(file)) {
    container = ZALVOCreateRootContainer(document, "QORPrtCont", "QORIContainer", "");
    QORICatalogManager_var(container)->OpenCatalog("TestBoxes.feat", "QORIContainer");
    QORISpecObject_var startUp = FindStartUp("QORISpecObject", "TestBox", "TestBox", container);
    top = qor::Take(startUp->Instanciate("Top", container, 0));
  }

  ~Tree() { document->Close(); }

  std::string Dump() { return Dump(top); }

  static std::string Dump(const QORISpecObject_var& box) {
    std::string text = box->GetName().ToUtf8() + "=" + std::to_string(int(box->GetAttribute("Size")->GetDouble()));
    for (auto& child : box->ListComponents()) text += "(" + Dump(child) + ")";
    return text;
  }

  QORDocument* const document;
  QORBaseUnknown_var container;
  QORISpecObject_var top;
};

struct Log : testing::Test {
  ~Log() override { ExecutionLog::Stop(); }

  Variant Call(QORBaseDispatch* object, const char* name, const std::vector<Variant>& inputs = {}) {
    Variant result;
    status = qor::Call(object, name, inputs, &result);
    return result;
  }

  ZALVOBox_var Add(const ZALVOBox_var& to, const char* name, double size) {
    return Call(to, "AddBox", {name, size}).object;
  }

  Tree tree;
  ZALVOBox_var top = tree.top;
  HRESULT status = S_OK;
};

TEST_F(Log, PlaysWhatItRecorded) {
  ZALVOBox_var before = Add(top, "Old", 1);
  ExecutionLog::Start();
  ZALVOBox_var outer = Add(top, "Outer \"box\"", 5), inner = Add(outer, "Inner", 2.5);
  Call(inner, "CopySize", {static_cast<ZALVOBox*>(before)});
  Call(before, "put_Name", {"Older"});
  Call(before, "put_Size", {7});
  Add(top, "Refused", -1);
  ZALVOInside_var inside = tree.top;
  Call(inside, "Item", {1});
  Add(top, "Twin", 3);
  Add(top, "Twin", 4);
  Call(inner, "Delete");
  ExecutionLog::Stop();
  Call(outer, "put_Size", {9});

  std::string text = ExecutionLog::Text();
  EXPECT_EQ(text, R"($1 = / ZALVOBox.AddBox("Outer \"box\"", 5.0)
$2 = $1 ZALVOBox.AddBox("Inner", 2.5)
$2 ZALVOBox.CopySize(/"Old")
/"Old" ZALVOBox.put_Name("Older")
/"Older" ZALVOBox.put_Size(7)
/ ZALVOBox.AddBox("Refused", -1.0) !
$7 = / ZALVOBox.get_Inside()
$8 = $7 ZALVOInside.Item(1)
$9 = / ZALVOBox.AddBox("Twin", 3.0)
$10 = / ZALVOBox.AddBox("Twin", 4.0)
$2 ZALVOBox.Delete()
)");

  Tree other;
  Add(other.top, "Old", 1);
  EXPECT_EQ(ExecutionLog::Replay(text, other.top), "");
  Call(outer, "put_Size", {5});
  EXPECT_EQ(other.Dump(), tree.Dump());
  EXPECT_EQ(ExecutionLog::Replay("/\"Twin\"#2 ZALVOBox.put_Size(6)", other.top), "");
  EXPECT_NE(other.Dump().find("(Twin=3)(Twin=6)"), std::string::npos) << other.Dump();
}

TEST_F(Log, StopsWhereTheCallsEndOtherwise) {
  const std::pair<std::string, const char*> cases[] = {
      {"/ ZALVOBox.AddBox(\"A\", -1.0)", "line 1: AddBox of Top failed"},
      {"\n/ ZALVOBox.AddBox(\"A\", 1.0) !", "line 2: AddBox went well this time"},
      {"\xEF\xBB\xBF# by hand\r\n  / ZALVOBox.AddBox(\"A\", -1.0)", "line 2: AddBox of Top failed"},
      {"/\"Nobody\" ZALVOBox.get_Size()", "line 1: there is no \"Nobody\""},
      {"/ ZALVOInside.Item(\"Nobody\")", "line 1: Item of Top failed: there is no \"Nobody\""},
      {"/ ZALVOInside.Item(9)", "line 1: Item of Top failed: there is no number 9 of 1"},
      {"/ ZALVOBox.Open()", "line 1: Open of Top failed: the object has no such operation"},
      {"/ ZALVOBox.put_Size()", "line 1: put_Size of Top failed: it takes 1 value, not 0"},
      {"/ ZALVOBox.put_Size(\"7\")", "line 1: put_Size of Top failed: value 1 must be a number"},
      {"/ ZALVOBox.CopySize(null)", "line 1: CopySize of Top failed: value 1 is null"},
      {"$5 ZALVOBox.get_Size()", "line 1: the line that gives an object is missing"},
      {"/ ZALVOWall.get_Size()", "line 1: the object is no ZALVOWall"},
      {"/ ZALVOBox.AddBox(\"A\"", "line 1: \", \" is missing at \"\""},
      {"/ ZALVOBox.AddBox(\"B\", 1.0) / ZALVOBox.AddBox(\"C\", 1.0)",
       "line 1: \"/ ZALVOBox.AddBox(\"C\", 1.0)\" behind the call is no remark"},
      {"/ ZALVOBox.AddBox(\"B\", 1.0) # by hand\r\n/ ZALVOBox.AddBox(\"B\", -1.0) ! # twice", ""},
      {"/ ZALVOBox.AddBox(what)", "line 1: no value at \"what)\""},
      {"/ ZALVOBox.AddBox(" + std::string(100000, '['), "line 1: too many lists in one another"},
  };
  for (auto& [text, problem] : cases) EXPECT_EQ(ExecutionLog::Replay(text.c_str(), tree.top), problem);
}

// Older texts lack the folder.
TEST_F(Log, ToldApartByTheirFolder) {
  Tree small("a/twin"), large("b/twin");
  EXPECT_EQ(ExecutionLog::Replay("@\"twin\"/ ZALVOBox.put_Size(6)", tree.top),
            "line 1: several open documents are called \"twin\"");
  EXPECT_EQ(ExecutionLog::Replay("@\"twin\"/ ZALVOBox.put_Size(6)", large.top), "");
  EXPECT_EQ(ExecutionLog::Replay("@\"./a/twin\"/ ZALVOBox.put_Size(7)", tree.top, tree.document), "");
  EXPECT_EQ(small.Dump() + large.Dump(), "Top=7Top=6");
}

TEST_F(Log, FollowsUndoAndRedo) {
  auto& journal = features::Journal::Get();
  ExecutionLog::Start();
  journal.Begin();
  Add(top, "Kept", 1);
  int second = journal.Begin();
  Add(top, "Undone", 2);
  journal.Begin();
  ZALVOInside_var inside = tree.top;
  Call(inside, "Item", {2});  // of which there is only one after undo
  std::string all = ExecutionLog::Text();
  journal.Undo(second, second);
  EXPECT_EQ(ExecutionLog::Text(), "$1 = / ZALVOBox.AddBox(\"Kept\", 1.0)\n");
  journal.Begin();
  Call(inside, "Item", {1});  // the last one, which it is no more after redo
  journal.Redo(second, second);
  EXPECT_EQ(ExecutionLog::Text(), all);
}

TEST_F(Log, TakesRecordsOfCommands) {
  EXPECT_EQ(QORIExecLogEnv::QueryActiveLog2(), nullptr) << "nothing is recorded";
  ExecutionLog::Start();
  QORIExecLogEnv::InsertLogItem(QORIExecLogEnv::QueryActiveLog2());  // unfilled: adds nothing

  ZALVOBox* made = nullptr;
  top->AddBox(qor::ScriptText("Direct"), 4, made);  // a command works without Invoke, then tells the log
  ZALVOBox_var box = qor::Take(made);
  QORICallTrac2* record = QORIExecLogEnv::QueryActiveLog2();
  record->SetObject(3, box, 0);
  record->SetReal(2, 4);
  record->SetText(1, "Direct");
  record->SetReceiver(static_cast<ZALVOBox*>(top));
  record->SetInterface("ZALVOBox");
  record->SetMethod("AddBox", 3);
  QORIExecLogEnv::InsertLogItem(record);
  record = QORIExecLogEnv::QueryActiveLog2();
  record->SetInterface("ZALVOBox");
  QORIExecLogEnv::InsertLogItem(record);  // half filled: adds nothing
  Call(box, "put_Size", {5.0});
  EXPECT_EQ(ExecutionLog::Text(), "$1 = / ZALVOBox.AddBox(\"Direct\", 4.0)\n$1 ZALVOBox.put_Size(5.0)\n");
}

TEST_F(Log, CollectionsCountNameAndEnumerate) {
  Add(top, "A", 1);
  Add(top, "B", 2);
  QORIAlias_var(tree.top->ListComponents()[1])->SetAlias("First");
  ZALVOInside_var inside = tree.top;
  const std::pair<Variant, double> cases[] = {{1, 1}, {2, 2}, {"B", 2}, {"A", 1}, {"First", 1}};
  for (auto& [index, size] : cases)
    EXPECT_EQ(Call(ZALVOBox_var(Call(inside, "Item", {index}).object), "get_Size"), Variant(size));
  for (const Variant& index : {Variant(0), Variant(3), Variant(-1), Variant(1.0), Variant(true), Variant("C")}) {
    Call(inside, "Item", {index});
    EXPECT_EQ(status, E_FAIL);
  }
  EXPECT_EQ(Call(inside, "get_Name"), Variant("Inside")) << "the name of the collection in scripts";
  EXPECT_EQ(Call(inside, "get_Count"), Variant(2));

  IEnumVARIANT_var enumerator = Call(inside, "get__NewEnum").object;
  Variant first, second, third;
  unsigned long fetched = 0;
  EXPECT_EQ(enumerator->Skip(1), S_OK);
  EXPECT_EQ(enumerator->Next(1, &second.Out(), &fetched), S_OK);
  EXPECT_EQ(enumerator->Next(1, &third.Out(), &fetched), S_FALSE);
  EXPECT_EQ(fetched, 0u);
  enumerator->Reset();
  EXPECT_EQ(enumerator->Next(1, &first.Out(), nullptr), S_OK);
  EXPECT_EQ(Call(ZALVOBox_var(second.object), "get_Name"), Variant("B"));
  EXPECT_EQ(Call(ZALVOBox_var(first.object), "get_Parent"), Variant(static_cast<ZALVOBox*>(top)));
}
}  // namespace
