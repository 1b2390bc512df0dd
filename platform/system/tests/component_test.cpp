// Objects and the interfaces that they answer, from classes here and in libraries loaded by the queries.
#include <gtest/gtest.h>

#include <functional>

#include "system/errors.h"
#include "system/lists.h"
#include "system/processes.h"
#include "system/tests/plugins/interfaces.h"

namespace {
// An object that answers a late type, as features do.
class Late : public qor::Object {
 public:
  static inline int live = 0;

  explicit Late(QORMetaClass* type) : type(type) { ++live; }

  ~Late() override { --live; }

  QORMetaClass* GetMetaObject() const override { return type; }

  int IsNull() const override { return null; }

  int null = 0, allowed = 1;

 private:
  QORMetaClass* type;
};

QORMetaClass* Type(const char* name, QORMetaClass* base = QORBaseUnknown::MetaObject()) {
  return fct_RetrieveMetaObject(name, Implementation, base, {}, "SystemTests");
}

QORBaseUnknown_var Owned(QORBaseUnknown* made) {  // the handle holds the only reference
  QORBaseUnknown_var handle = made;
  made->Release();
  return handle;
}

unsigned long Count(QORBaseUnknown* o) {
  o->AddRef();
  return o->Release();
}
}  // namespace

// The general extension is loaded, the special one only indexed: the first query must give the special one.
TEST(Component, QueriesLoadLibraries) {
  QORMetaClass* general = Type("TestType");
  ASSERT_TRUE(fct_FindMetaObject("TestGeneral"));
  auto extenders = qor::FindExtenders("TestSubType", QORITestSize::Id);
  ASSERT_EQ(extenders.size(), 1u);
  EXPECT_EQ(extenders[0].className, "TestSpecial");
  EXPECT_NE(extenders[0].library.find("libSystemTestsSpecial.so"), std::string::npos);

  QORBaseUnknown_var object = Owned(new Late(Type("TestSubType", general))), other = Owned(new Late(general));
  QORITestName_var name = object, otherName = other;
  ASSERT_TRUE(name && otherName);
  EXPECT_STREQ(name->Name(), "special");
  EXPECT_STREQ(otherName->Name(), "general");
  EXPECT_EQ(qor::FindExtenders("TestSubType", QORITestSize::Id).at(0).library, "");

  // The special class names only the derived interface; the general one answers the base exactly.
  EXPECT_EQ(QORITestSize_var(object)->Size(), 1);
  EXPECT_EQ(QORITestExactSize_var(object)->ExactSize(), 2.5);
  EXPECT_FALSE(QORITestExactSize_var(other));
}

namespace {
class TestOwn : public qor::Answers<qor::Object, QORITestSize> {
  QOR_CLASS(TestOwn, QORBaseUnknown)

  int Size() override { return 3; }
};
QOR_REGISTER(TestOwn, DataExtension, "SystemTests", "TestShared")
QOR_ANSWERS(TestOwn, QORITestSize)
}  // namespace

// Else menus, whose parts are extenders, would change with what was done before.
TEST(Component, ExtendersStandInTheOrderOfLibrariesNotOfLoading) {
  auto extenders = qor::FindExtenders("TestShared", QORITestSize::Id);
  ASSERT_EQ(extenders.size(), 2u);
  EXPECT_EQ(extenders[0].className, "TestGeneral");
}

TEST(Component, CreationByName) {
  QORBaseUnknown* made = qor::CreateByName("TestMade");
  ASSERT_TRUE(made);
  EXPECT_STREQ(made->IsA(), "TestMade");
  EXPECT_EQ(made->Release(), 0u);
  EXPECT_EQ(qor::CreateByName("TestError"), nullptr);
  EXPECT_EQ(qor::CreateByName("no such class"), nullptr);

  int argument = 0;
  ASSERT_TRUE(qor::FindCommandFactory("TestCommand"));
  EXPECT_EQ(static_cast<void*>(qor::FindCommandFactory("TestCommand")(&argument)), &argument);
  EXPECT_EQ(qor::FindCommandFactory("no such command"), nullptr);
}

namespace {
class Activity : public QORBaseUnknown {
  QOR_INTERFACE(Activity, QORBaseUnknown, "00000004-1647-11d2-a1cb-00805fc71400", "SystemTests")
  virtual int Active() = 0;
};
QOR_HANDLE(Activity)
int activityQueriesAtDeath = 0;

class AnyActivity : public qor::Answers<qor::Object, Activity> {
  QOR_CLASS(AnyActivity, QORBaseUnknown)

  int Active() override { return 1; }
};

class SlaveActivity : public qor::Answers<AnyActivity, QORITestName> {
  QOR_CLASS(SlaveActivity, AnyActivity)

  int Active() override { return 2; }

  const char* Name() override { return "slave"; }

  ~SlaveActivity() override {  // as destructors of features do
    if (QORBaseUnknown_var(GetImpl())) ++activityQueriesAtDeath;
    if (QORITestSize_var(GetImpl())) ++activityQueriesAtDeath;
  }
};

int IfAllowed(QORBaseUnknown* object, const GUID* id) {
  EXPECT_EQ(*id, Activity::Id);
  return dynamic_cast<Late*>(object)->allowed;
}

// What it does at first leads back to itself.
class Returning : public qor::Answers<qor::Object, QORITestName> {
  QOR_CLASS(Returning, QORBaseUnknown)

  Returning() {
    ++made;
    if (made < 5 && QORITestName_var(GetImpl())) ++made;
  }

  const char* Name() override { return "returning"; }

  static inline int made = 0;
};
QOR_REGISTER(Returning, DataExtension, "SystemTests", "TestReturning")
QOR_REGISTER(AnyActivity, DataExtension, "SystemTests", "TestSolid")
QOR_REGISTER(SlaveActivity, DataExtension, "SystemTests", "TestSlave")
}  // namespace
QOR_ANSWERS(Returning, QORITestName)
QOR_ANSWERS(AnyActivity, Activity)
QOR_ANSWERS_IF(SlaveActivity, Activity, IfAllowed)
QOR_ANSWERS(SlaveActivity, QORITestName)

TEST(Component, RefusalIsFinalUntilTheStateChanges) {
  auto* slave = new Late(Type("TestSlave", Type("TestSolid")));
  QORBaseUnknown_var object = Owned(slave);
  EXPECT_EQ(Activity_var(object)->Active(), 2);
  slave->allowed = 0;
  EXPECT_FALSE(Activity_var(object)) << "neither the supertype nor the base class must answer instead";
  slave->allowed = 1;
  EXPECT_EQ(Activity_var(object)->Active(), 2);
}

TEST(Component, AnExtensionIsMadeOnce) {
  QORBaseUnknown_var object = Owned(new Late(Type("TestReturning")));
  EXPECT_STREQ(QORITestName_var(object)->Name(), "returning");
  EXPECT_EQ(Returning::made, 1);
}

TEST(Component, AHandleOnAnExtensionIsNullWithItsObject) {
  auto* slave = new Late(Type("TestSlave", Type("TestSolid")));
  Activity_var activity = Owned(slave);
  EXPECT_TRUE(activity);
  slave->null = 1;  // as a removed feature
  EXPECT_FALSE(activity);
  EXPECT_TRUE(activity == nullptr);
}

TEST(Component, MissingObjectsAndElementsAreErrors) {
  QORListVal<int> none, three{1, 2, 3};
  for (auto& [text, work] : std::vector<std::pair<std::string, std::function<void()>>>{
           {"There is no QORITestName: it was not found, or not given.", [] { QORITestName_var()->Name(); }},
           {"There is no object: it was not found, or not given.", [] { QORBaseUnknown_var()->IsA(); }},
           {"The list has no element 0: it holds 3.", [&] { three[0] = 1; }},
           {"The list has no element 4: it holds 3.", [&] { three.RemovePosition(4); }},
           {"The list has no element 1: it holds 0.", [&] { none.InsertAfter(1, 5); }},
       }) {
    QORError* error = qor::Guard(work);
    ASSERT_TRUE(error) << text;
    EXPECT_EQ(error->GetNLSMessage().ToUtf8(), text);
    Flush(error);
  }
}

TEST(Component, CountsBalance) {
  int before = Late::live;
  auto* object = new Late(Type("TestSlave", Type("TestSolid")));
  {
    QORBaseUnknown_var handle = object;
    EXPECT_EQ(Count(object), 2u);
    QORITestName_var name = handle;
    EXPECT_EQ(Count(object), 3u);
    EXPECT_EQ(Count(name), 3u) << "an extension counts for its object";
    QORITestName_var copy = name;
    copy = name;
    copy = copy;
    EXPECT_EQ(Count(object), 4u);
    copy = nullptr;
    EXPECT_FALSE(QORITestExactSize_var(handle));
    EXPECT_EQ(Count(object), 3u);
    void* raw = nullptr;
    EXPECT_EQ(object->QueryInterface(IID_QORITestName, &raw), S_OK);
    EXPECT_EQ(Count(object), 4u);
    static_cast<QORBaseUnknown*>(raw)->Release();
    EXPECT_TRUE(name == handle);
    EXPECT_EQ(name->GetImpl(), object);
    EXPECT_STREQ(name->IsA(), "SlaveActivity");
    EXPECT_STREQ(name->GetImpl()->IsA(), "TestSlave");
    EXPECT_TRUE(name->IsAKindOf("TestSolid"));
  }
  EXPECT_EQ(Count(object), 1u);
  activityQueriesAtDeath = 0;
  object->Release();
  EXPECT_EQ(Late::live, before);
  EXPECT_EQ(activityQueriesAtDeath, 1) << "the dying object is still itself, but makes no new extension";
}

namespace {
class Orientation : public QORBaseUnknown {
  QOR_INTERFACE(Orientation, QORBaseUnknown, "00000005-1647-11d2-a1cb-00805fc71400", "SystemTests")
  virtual int Side() = 0;
};
QOR_HANDLE(Orientation)

class Plane : public qor::Answers<qor::Object, QORITestSize> {
  QOR_CLASS(Plane, QORBaseUnknown)

  explicit Plane(int size) : size(size) {}

  int Size() override { return size; }

  int IsNull() const override { return size < 0; }

  int size;
};

class Selection : public qor::Answers<qor::Object, Orientation> {
  QOR_CLASS(Selection, QORBaseUnknown)

  int Side() override { return -1; }
};

class FixedPlane : public Plane {  // has no pairs of its own
  QOR_CLASS(FixedPlane, Plane)

  FixedPlane() : Plane(7) {}
};
QOR_REGISTER(Plane, Implementation, "SystemTests")
QOR_REGISTER(FixedPlane, Implementation, "SystemTests")
QOR_REGISTER(Selection, Implementation, "SystemTests")
}  // namespace
QOR_ANSWERS(Plane, QORITestSize)
QOR_ANSWERS(Selection, Orientation)

TEST(Component, AClassAnswersThroughItsBase) {
  QORBaseUnknown_var plane = Owned(qor::CreateByName("FixedPlane"));
  EXPECT_EQ(QORITestSize_var(plane)->Size(), 7);
  EXPECT_FALSE(QORITestExactSize_var(plane));
}

// A plane reached through a selected face leads back to the face, yet equals the face's plane.
TEST(Component, Delegation) {
  auto* removed = new Plane(4);
  QORBaseUnknown *selection = qor::Unknown(new Selection), *plane = qor::Unknown(new Plane(3)),
                 *second = qor::Unknown(removed);
  EXPECT_EQ(selection->AddDelegatedInterface(selection), 1);
  EXPECT_EQ(selection->AddDelegatedInterface(plane), 0);
  EXPECT_EQ(selection->AddDelegatedInterface(plane), 1);
  EXPECT_EQ(Count(plane), 2u);
  {
    QORITestSize_var through = selection;
    ASSERT_TRUE(through);
    EXPECT_TRUE(through == plane);
    ASSERT_TRUE(Orientation_var(through));
    EXPECT_EQ(Orientation_var(through)->Side(), -1);
    EXPECT_FALSE(Orientation_var(plane));

    QORDelegatedInterface* chain = selection->ListDelegatedInterface();
    ASSERT_TRUE(chain && !chain->next);
    EXPECT_EQ(selection->RemoveDelegatedInterface(chain->object, 0), 0);
    delete chain;
    selection->AddDelegatedInterface(second);
    EXPECT_EQ(QORITestSize_var(through)->Size(), 3) << "a handle stays at its plane";
    EXPECT_EQ(QORITestSize_var(selection)->Size(), 4);
    removed->size = -1;  // removed geometry
    EXPECT_FALSE(QORITestSize_var(selection));
  }
  EXPECT_EQ(Count(plane), 1u);
  EXPECT_EQ(Count(second), 2u);
  selection->Release();
  EXPECT_EQ(plane->Release() + second->Release(), 0u);
}

TEST(Component, AnInvalidObjectCountsAsNull) {
  auto* object = new Late(Type("TestType"));
  QORBaseUnknown_var handle = object;
  QORListValQORBaseUnknown_var list{handle};
  EXPECT_EQ(list.Locate(handle), 1);
  object->null = 1;
  EXPECT_TRUE(!handle);
  EXPECT_TRUE(handle == NULL_var);
  EXPECT_EQ(list.Locate(NULL_var), 1);
  object->Release();
}

// Thrown in one library, caught in another.
TEST(Errors, KeepObjectAndFirstPositionWhenThrownAgain) {
  long live = QORError::LiveErrors();
  auto raise = reinterpret_cast<void (*)()>(QORGetEntryPoint("SystemTestsSpecial", "RaiseTestError"));
  ASSERT_TRUE(raise);
  QORError* first = qor::Guard(raise);
  ASSERT_TRUE(first);
  EXPECT_TRUE(first->IsAKindOf(QORInternalError::ClassName()));
  QORError* again = qor::Guard([&] { first->Throw("second.cpp", 8, 0); });
  EXPECT_EQ(again, first);
  EXPECT_STREQ(again->GetFile(), "first.cpp");
  EXPECT_EQ(again->GetLine(), 7);
  again->SetParameters(1, "Pad.1");
  EXPECT_EQ(again->GetNLSMessage(), "Feature Pad.1 failed") << "no message in a catalog: the descriptor's";
  EXPECT_THROW(qor::Guard([] { throw std::runtime_error("not ours"); }), std::runtime_error);
  Flush(again);
  EXPECT_EQ(QORError::LiveErrors(), live);
}
