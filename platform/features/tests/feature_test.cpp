#include <gtest/gtest.h>

#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIProperty.h"
#include "features/QORISpecEvents.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/tests/Shapes.h"
#include "system/errors.h"

using namespace shapes;

template <class T>
static std::string Names(std::unique_ptr<T> list) {
  std::string text;
  for (auto& item : *list) text += (text.empty() ? "" : " ") + QORISpecObject_var(item)->GetName().ToUtf8();
  return text;
}

static std::string Pointing(const QORISpecObject_var& feature) {
  return Names(std::unique_ptr<QORListValQORBaseUnknown_var>(At(feature)->ListPointingFeatures("QORISpecObject")));
}

static std::string Children(const QORISpecObject_var& feature) {
  auto list = std::make_unique<QORListValQORISpecObject_var>();
  QORIDescendants_var(feature)->GetAllChildren("QORISpecObject", *list);
  return Names(std::move(list));
}

TEST(Attributes, AKeyServesEveryFeatureForGood) {
  QORISpecAttrKey *key = nullptr, *other = nullptr;
  {
    Part part;
    auto first = part.Make("TestFeature");
    QORSpecGetCatalogKey(At(first), "TestShapes", "Note", &key);
    QORSpecGetCatalogKey(At(first), "TestShapes", "Note", &other);
    At(first)->SetString(key, "one");
    EXPECT_EQ(At(first)->GetString(key), "one");
    LifeCycleObject_var(first)->remove(0);
  }
  Part part;
  auto shape = part.Make("TestShape"), parameter = part.Make("TestParameter");
  EXPECT_EQ(At(shape)->SetString(key, "two"), S_OK);
  EXPECT_EQ(At(shape)->GetString(At(shape)->GetKey("Note")), "two");
  EXPECT_EQ(At(parameter)->SetString(key, "three"), E_FAIL);
  EXPECT_EQ(At(parameter)->GetString(key), "");
  EXPECT_NE(key, other);
  EXPECT_EQ(QORBaseUnknown_var(key), QORBaseUnknown_var(other));
  for (auto* owned : {key, other}) owned->Release();
  QORSpecGetCatalogKey(nullptr, "TestShapes", "Nowhere", &other);
  EXPECT_FALSE(other);
}

TEST(Attributes, DefaultsShowUntilSomethingIsWritten) {
  Part part;
  auto shape = part.Make("TestShape"), other = part.Make("TestShape");
  auto* active = Key("Active");
  EXPECT_TRUE(At(shape)->GetBoolean(active) && !At(shape)->TestAttributeValue(active));
  At(shape)->SetBoolean(active, 0);
  EXPECT_TRUE(!At(shape)->GetBoolean(active) && At(shape)->TestAttributeValue(active));
  At(shape)->Unset(active);
  EXPECT_FALSE(At(shape)->GetBoolean(active) || At(shape)->TestAttributeValue(active));

  // What a start-up declares later shows on existing instances; lists are there from the beginning.
  shape->GetStartUp()->AddAttribute("Late", tk_list, tk_double, sp_NEUTRAL);
  auto late = At(shape)->GetKey("Late");
  EXPECT_TRUE(At(shape)->TestAttributeValue(late));
  for (double value : {1., 2., 3.}) At(shape)->SetDouble(late, value);
  EXPECT_EQ(At(shape)->SetDouble(late, 5, 2), S_OK);
  EXPECT_EQ(At(shape)->SetDouble(late, 5, 5), E_FAIL);
  EXPECT_EQ(At(shape)->GetDouble(late, 2) + At(shape)->GetDouble(late, 3), 8);

  // The first edit of an inherited list starts from what it shows, whatever the edit.
  auto row = shape->GetStartUp()->AddAttribute("Row", tk_list, tk_double, sp_NEUTRAL);
  for (double value : {1., 2., 3.}) row->SetDouble(value);
  auto key = At(shape)->GetKey("Row");
  EXPECT_EQ(At(shape)->SetDouble(key, 7, 2), S_OK);
  EXPECT_EQ(At(shape)->GetDouble(key, 1) + At(shape)->GetDouble(key, 2), 8);
  EXPECT_EQ(At(other)->RemovePosition(key, 1), S_OK);
  EXPECT_EQ(At(other)->Size(key), 2);
}

// Behaviour comes from the most specific type, also of one that was made at run time.
struct SpecialExt : QORSpecObjectExt {
  QOR_CLASS(SpecialExt, QORSpecObjectExt)

  int Build() override {
    built.push_back("special");
    return 0;
  }
};
QOR_REGISTER(SpecialExt, DataExtension, "Test", "TestSpecialShape")
QOR_ANSWERS(SpecialExt, QORISpecObject)

TEST(Types, AgreeHoweverTheyAreAsked) {
  Part part;
  auto above = FindStartUp("QORISpecObject", "TestShape", "TestShape", part.container);
  CreateStartUp("Special", "TestSpecialShape", "QORISpecObject", part.container, "TestShape", above);
  EXPECT_TRUE(FindStartUp("QORISpecObject", "TestSpecialShape", "Special", part.container));  // type before name
  auto special = part.Make("Special"), user = part.Make("TestConstraint", "User");
  for (const char* type : {"TestSpecialShape", "TestShape", "TestSolid", "TestFeature", "QORSpecObject"})
    EXPECT_TRUE(special->IsSubTypeOf(type) && special->GetImpl()->IsAKindOf(type)) << type;
  EXPECT_FALSE(special->IsSubTypeOf("TestBody") || special->GetImpl()->IsAKindOf("TestBody"));
  EXPECT_STREQ(special->GetImpl()->IsA(), "TestSpecialShape");
  EXPECT_TRUE(part.container->GetImpl()->IsAKindOf("QORFeatCont"));

  Set(user, "Measured", special);
  user->Update(nullptr);
  EXPECT_EQ(Built(), "special User");
}

TEST(Links, ADeletedElementLeavesItsPlaceAndComesBackWithIt) {
  Part part;
  auto cst = part.Make("TestConstraint", "Cst"), late = part.Make("TestConstraint", "Late");
  QORISpecObject_var a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B"),
                     c = part.Make("TestFeature", "C");
  QORIDescendants_var(part.root)->AppendChild(b);
  for (auto& f : {a, b, c}) Set(cst, "Elements", f);
  Set(late, "Elements", b);
  Set(cst, "Measured", b);
  auto* record = b->GetImpl();
  int deaths = 0;

  struct Watcher : QOREventSubscriber {
    void Died(const char*, void*, QORNotification*, void* count, long) { ++*static_cast<int*>(count); }
  } watcher;

  watcher.AddCallback(record, QORISpecEvents_var(b)->GetDestructionEventName(), &Watcher::Died, &deaths);

  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  part.root->Remove(b);
  journal.Commit();
  EXPECT_TRUE(!b && !Get(cst, "Elements", 2) && !At(cst)->TestAttributeValue(Key("Measured")));
  EXPECT_EQ(Get(cst, "Elements", 3), c);
  EXPECT_EQ(Children(part.root), "");
  Set(cst, "Note", nullptr);
  LifeCycleObject_var(record)->remove(0);  // a second time: nothing

  journal.Undo(step, step);
  EXPECT_EQ(Get(cst, "Elements", 2)->GetImpl(), record);
  EXPECT_EQ(At(cst)->Locate(Key("Elements"), b), 2);
  EXPECT_EQ(Pointing(b), "Part Cst Late Cst");
  EXPECT_EQ(Children(part.root), "B");
  EXPECT_EQ(deaths, 1);
  journal.Redo(step, step);
  EXPECT_EQ(deaths, 2);
}

TEST(Links, AnAttributeReadsThroughThoseItRefersTo) {
  Part part;
  auto body = part.AddBody("Body"), length = part.MakeParameter(1);
  auto first = part.AddShape(body, "First", length), second = part.AddShape(body, "Second", length);
  part.root->Update(nullptr);
  EXPECT_EQ(Get(body, "ResultOUT"), Get(second, "ResultOUT"));
  QORISpecObject_var owner;
  EXPECT_EQ(At(second)->GetReferred(Key("ResultIN"), owner)->GetName(), "ResultOUT");
  EXPECT_EQ(owner, first);
  std::unique_ptr<QORListValQORISpecAttribute_var> users(
      first->GetAttribute("ResultOUT")->InverseAttrLink("QORISpecObject", ""));
  ASSERT_EQ(users->Size(), 1);
  EXPECT_EQ((*users)[1], second->GetAttribute("ResultIN"));

  // A list shows the elements of another one, which alone can be edited.
  auto some = part.Make("TestConstraint", "Some"), same = part.Make("TestConstraint", "Same");
  for (auto& f : {first, second}) Set(some, "Elements", f);
  Refer(same, "Elements", some, "Elements");
  EXPECT_EQ(At(same)->Append(Key("Elements"), body), E_FAIL);
  EXPECT_EQ(At(same)->SetSpecObject(Key("Elements"), body), E_FAIL);
  EXPECT_EQ(At(same)->RemoveValue(Key("Elements"), first), E_FAIL);
  EXPECT_EQ(At(same)->MoveToPosition(Key("Elements"), first, 2), E_FAIL);
  EXPECT_EQ(Get(same, "Elements", 1), first);

  Refer(first, "ResultOUT", second, "ResultOUT");  // a loop reads as empty
  Refer(second, "ResultOUT", first, "ResultOUT");
  EXPECT_FALSE(Get(body, "ResultOUT"));
}

TEST(Copies, LeadAmongThemselvesAndKeepTheirOutsideInputs) {
  Part part;
  auto length = part.MakeParameter(4), body = part.AddBody("Body");
  auto first = part.AddShape(body, "First", length), second = part.AddShape(body, "Second", length);
  part.root->Update(nullptr);
  QORIProperty_var(body)->define_property("Origin", "here");

  QORISpecObject_var copy = qor::Take(body->Instanciate("", part.container, 0));
  EXPECT_EQ(copy->GetName(), "TestBody.1");
  EXPECT_FALSE(copy->GetFather());
  EXPECT_EQ(copy->GetReference(), body);
  EXPECT_EQ(QORIProperty_var(copy)->get_property_value("Origin").GetText(), "here");
  EXPECT_EQ(At(copy)->GetQuality(Key("_FtrList")), sp_IN);
  auto firstCopy = Get(copy, "_FtrList", 1), secondCopy = Get(copy, "_FtrList", 2);
  EXPECT_EQ(firstCopy->GetReference(), first);
  QORISpecObject_var owner;
  At(secondCopy)->GetReferred(Key("ResultIN"), owner);
  EXPECT_EQ(owner, firstCopy);
  At(copy)->GetReferred(Key("ResultOUT"), owner);
  EXPECT_EQ(owner, secondCopy);
  EXPECT_EQ(Get(secondCopy, "ResultOUT")->GetFather(), secondCopy);
  EXPECT_EQ(Get(firstCopy, "Length"), length);

  Built();
  copy->Update(nullptr);
  EXPECT_EQ(Built(), "TestShape.1 TestShape.2 TestBody.1");
  EXPECT_EQ(Built(), "");

  QORISpecObject_var twin = second->InstanciateForCopy("Twin", nullptr, "QORISpecObject");
  EXPECT_EQ(twin->GetReference(), second->GetStartUp());
  At(second)->SetString(Key("Note"), "new");
  second->SynchronizeAllInstances();
  EXPECT_EQ(At(secondCopy)->GetString(Key("Note")) + At(twin)->GetString(Key("Note")), "new4");
}

TEST(Names, CountAboveThoseInUseUntilSomebodyGivesOne) {
  Part part;
  auto a = part.Make("TestFeature"), b = part.Make("TestFeature");
  EXPECT_EQ(a->GetName() + " " + b->GetName(), "TestFeature.1 TestFeature.2");
  a->SetName("TestFeature.7");
  EXPECT_EQ(part.Make("TestFeature")->GetName(), "TestFeature.8");
  EXPECT_EQ(QORIAlias_var(a)->GetAlias(), "TestFeature.7");
  QORIAlias_var(a)->SetAlias("Mine");
  EXPECT_EQ(a->GetDisplayName() + " " + a->GetName(), "Mine TestFeature.7");
}

TEST(Children, FollowTheCommonRules) {
  Part part;
  QORIDescendants_var root = part.root;
  QORISpecObject_var a = part.Make("TestFeature", "A"), b = part.Make("TestFeature", "B"),
                     c = part.Make("TestFeature", "C"), d = part.Make("TestFeature", "D");
  root->AppendChild(a);
  root->PrependChild(b);
  root->InsertChild(c, 3);
  root->InsertChild(d, 1);  // no place for an insertion
  EXPECT_EQ(Children(part.root), "B A C");
  QORIDescendants_var(a)->AppendChild(d);
  root->MoveChild(c, 1);
  EXPECT_EQ(Children(part.root), "C B D A");
  QORError* error = qor::Guard([&] { root->RemoveChild(d); });
  ASSERT_TRUE(error);
  EXPECT_EQ(error->GetMessageText(), "the feature does not belong to the current family");
  Flush(error);
  d->ChangeFather("_FtrList", part.root, "_FtrList");
  EXPECT_EQ(Children(part.root), "C B A D");
  EXPECT_EQ(At(a)->SetSpecObject(Key("_FtrList"), part.root), E_FAIL);  // nobody holds his own ancestor
  root->RemoveChild(a);
  EXPECT_EQ(Children(part.root), "C B D");
  EXPECT_FALSE(a);
}
