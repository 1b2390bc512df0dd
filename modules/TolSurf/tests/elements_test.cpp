// Classified surfaces by themselves: what they hold, and what may take its place.
#include "NumKit/QORMathTransformation.h"
#include "TolSurf/association/QORTTRSServices.h"
#include "TolSurf/association/QORTTRSTraces.h"
#include "TolSurf/elements/QORMFRGEFactory.h"
#include "TolSurf/elements/early_values.h"
#include "TolSurf/surfaces/QORTTRSListImpl.h"
#include "TolSurf/tests/TolerancedPlate.h"
#include "features/LifeCycleObject.h"
#include "features/early/QOREarlySpecAttr.h"
#include "features/records/catalogs.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORPrimitives.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "system/traces.h"

using Feature = QORISpecObject_var;

struct SurfaceElements : TolerancedPlate {
  Feature Plane(double z, const QORMathVector& normal = QORMathK) {
    return Make()->CreatePlane(QORMathPlane({0, 0, z}, normal), "");
  }

  QORIHSXFactory_var Make() { return model.container; }

  QORIRGE_var Combine(const Feature& point, const Feature& line, const Feature& plane) {
    auto* factory = dynamic_cast<QORMFRGEFactory*>(static_cast<QORIRGEFactory*>(QORIRGEFactory_var(model.container)));
    QORPoint_var itsPoint = point;
    QORLine_var itsLine = line;
    QORPlane_var itsPlane = plane;
    QORIRGE_var rge;
    factory->CreateRGE(itsPoint, itsLine, itsPlane, rge, 1);
    return rge;
  }

  static HRESULT Replace(const QORIRGE_var& rge, const Feature& geometry) {
    QORBaseUnknown_var given = geometry;
    return rge->ReplaceReferencedGeometry(given);
  }
};

TEST_F(SurfaceElements, KeepThePlacesOfTheirPointLineAndPlane) {
  Feature point = Make()->CreatePoint({1, 2, 3}, ""), line = Make()->CreateLine({1, 2, 3}, {1, 2, 4}, "");
  QORIRGE_var revolute = Combine(point, line, nullptr);
  EXPECT_EQ(Describe(revolute), "revolute, point 1 2 3, line 1 2 3 / 0 0 1");
  EXPECT_FALSE(Combine(point, nullptr, Plane(0)));
  QORBaseUnknown_var geometry;
  EXPECT_EQ(revolute->GetReferencedGeometry(geometry), S_OK);
  EXPECT_FALSE(geometry);  // there are two

  // So do copies, and those that lose one of them.
  Feature copy = Feature(revolute)->InstanciateForCopy("", nullptr, QORISpecObject::ClassName());
  EXPECT_NE(copy->GetName(), Feature(revolute)->GetName());
  LifeCycleObject_var(point)->remove(0);
  copy->SetName("Copy");
  Feature(revolute)->SetName("Original");
  model.SaveAndLoad();
  for (auto& [name, hasPoint] : {std::pair("Copy", true), std::pair("Original", false)}) {
    QORIEarlySpec_var places = model.Find(name);
    EXPECT_EQ(places->SelectAttribute("AgregatedGeom"), S_OK);
    EXPECT_FALSE(places->GetSpecObject(1));
    EXPECT_EQ(bool(places->GetSpecObject(2)), hasPoint);
    EXPECT_TRUE(places->GetSpecObject(3));
  }
  QORIRGE_var(model.Find("Original"))->GetReferencedGeometry(geometry);
  EXPECT_TRUE(QORLine_var(geometry));
}

TEST_F(SurfaceElements, TakeAnotherGeometryForTheSameSurface) {
  QORIRGE_var flat = Classify(Plane(0)), used = Classify(Plane(5)), spot = Classify(Make()->CreatePoint({0, 0, 0}, ""));
  EXPECT_EQ(Replace(flat, Plane(1, {0, 1, 1})), E_FAIL);
  EXPECT_EQ(Replace(flat, Make()->CreatePoint({0, 0, 0}, "")), E_FAIL);
  QORBaseUnknown_var taken;
  used->GetReferencedGeometry(taken);
  EXPECT_EQ(Replace(flat, taken), E_FAIL);
  EXPECT_EQ(Replace(flat, Plane(10)), S_OK);
  EXPECT_EQ(Describe(flat), "planar, plane 0 0 10 / 0 0 1");
  EXPECT_EQ(Replace(spot, Make()->CreatePoint({0, 0, 0.0001}, "")), E_FAIL);
  EXPECT_EQ(Replace(Combine(nullptr, nullptr, Plane(0)), Plane(3)), S_OK);

  // Of the classes with several elements too, as long as one geometry gives them.
  auto wave = [this](double z) {
    QORGeoFactory_var geometry = model.Geometry();
    QORBody_var wire =
        QORWireOperator(geometry, geometry->createSpline({{5, 0, z}, {7, 0, z + 4}, {5, 0, z + 9}})).GetResult();
    return model.MakeDatum(qor::CreatePrism(geometry, wire, {0, 8, 0}));
  };
  QORIRGE_var waved = Classify(wave(0));
  ASSERT_TRUE(waved);
  EXPECT_EQ(Replace(waved, wave(20)), S_OK);
  EXPECT_EQ(Describe(waved).substr(0, 23), "prismatic, line 5 0 20 ");
  Feature line = Make()->CreateLine({0, 0, 0}, {0, 1, 0}, "");
  EXPECT_EQ(Replace(Combine(nullptr, line, Plane(0)), wave(40)), E_FAIL);
}

TEST_F(SurfaceElements, GroupsChangeWithinTheirClass) {
  QORIRGE_var low = Classify(Plane(0)), middle = Classify(Plane(4)), high = Classify(Plane(10));
  QORITTRS_var group = Group({low}), other = Group({low, high});
  QORBaseUnknown_var first = low, second = middle, third = high;
  EXPECT_EQ(group->AddComponent(third), E_FAIL);  // that group exists
  EXPECT_EQ(group->AddComponent(second), S_OK);
  EXPECT_EQ(Describe(group), "planar, plane 0 0 2 / 0 0 1");
  int members = CountMembers();
  EXPECT_EQ(group->RemoveComponent(third), E_FAIL);
  EXPECT_EQ(group->RemoveComponent(first), S_OK);
  EXPECT_EQ(Describe(group), "planar, plane 0 0 4 / 0 0 1");
  EXPECT_LT(CountMembers(), members);  // the reference of the two is gone
  EXPECT_EQ(group->RemoveComponent(second), E_FAIL);

  EXPECT_EQ(group->AddConstructedRGE(low), S_OK);
  QORIRGE_var tilted = Classify(Plane(0, {1, 0, 0}));
  EXPECT_EQ(group->AddConstructedRGE(tilted), E_FAIL);
  QORListValQORBaseUnknown_var constructed, components{group, other};
  EXPECT_EQ(group->GetConstructedRGEs(constructed), S_OK);
  EXPECT_EQ(constructed.Size(), 1);

  QORITTRS_var light;
  QORITTRSFactory_var(model.container)->CreateLightTTRS(components, light, nullptr);
  EXPECT_EQ(Describe(light), "none");
  EXPECT_TRUE(light->IsValid());
  QORBaseUnknown_var any = Group({tilted});
  EXPECT_EQ(light->AddComponent(any), S_OK);
  EXPECT_EQ(Describe(Group({light, any})), "none");
}

// What was deleted leaves no trace in the group, nor do later components take the place of those that are left.
TEST_F(SurfaceElements, GroupsOutliveTheirComponents) {
  int members = CountMembers();
  Feature low = Plane(0), middle = Plane(4), high = Plane(10), higher = Plane(20);
  QORITTRS_var group = Group({Classify(low), Classify(middle), Classify(high)});
  LifeCycleObject_var(low)->remove(0);
  QORBaseUnknown_var next = Classify(higher);
  EXPECT_EQ(group->AddComponent(next), S_OK);
  QORListValQORBaseUnknown_var components;
  group->GetComponents(components);
  EXPECT_EQ(components.Size(), 3);
  for (const Feature& plane : {middle, higher}) LifeCycleObject_var(plane)->remove(0);
  EXPECT_EQ(Feature(group)->Build(), 0);
  EXPECT_EQ(Describe(group), "planar, plane 0 0 10 / 0 0 1");
  LifeCycleObject_var(group)->remove(0);
  LifeCycleObject_var(high)->remove(0);
  EXPECT_EQ(CountMembers(), members);

  QORITTRS_var mixed = Group({Hole(20), Classify(low = Plane(0))});
  LifeCycleObject_var(low)->remove(0);
  EXPECT_FALSE(mixed->IsValid());  // a hole alone is not revolute
}

TEST_F(SurfaceElements, HaveFeaturesForTheirAxis) {
  QORMmrTTRSClass type;
  QORBaseUnknown_var point, line, plane;
  Feature hole = FaceAt({15, 25, 0, 25, 35, 10});
  EXPECT_EQ(QORTTRSServices::GetRGEProperties(hole, type, point, line, plane), S_OK);
  EXPECT_EQ(type, QORMmrTTRSClass_Cylindrical);
  Feature axis = line;
  ASSERT_TRUE(axis);
  axis->Update(nullptr);
  EXPECT_NEAR(QORLine_var(axis)->GetOrigin().GetX(), 20, 1e-6);
  EXPECT_FALSE(point || plane);
}

TEST_F(SurfaceElements, StandInLists) {
  QORITTRS_var groups[] = {Group({Classify(Plane(0))}), Group({Classify(Plane(1))}), Group({Classify(Plane(2))})};
  QORITTRSList *list = nullptr, *copy = nullptr;
  ASSERT_EQ(QORCreateQORITTRSList(nullptr, &list), S_OK);
  EXPECT_EQ(list->InsertItem(1, groups[0]), E_FAIL);
  for (int i : {0, 2}) list->InsertItem(0, groups[i]);
  list->InsertItem(1, groups[1]);
  EXPECT_EQ(QORCreateQORITTRSList(list, &copy), S_OK);
  EXPECT_EQ(list->RemoveItem(groups[1]), S_OK);
  EXPECT_EQ(list->RemoveItem(groups[1]), E_FAIL);
  list->Release();
  for (int i = 0; i < 3; ++i) {
    QORITTRS* item = nullptr;
    EXPECT_EQ(copy->GetItem(i, &item), S_OK);
    EXPECT_EQ(qor::Take(item), groups[2 - i]);
  }
  QORITTRS* none = nullptr;
  EXPECT_EQ(copy->GetItem(3, &none), E_FAIL);
  copy->Release();
}

TEST_F(SurfaceElements, ValuesAreCopiedByMode) {
  auto* owner = static_cast<QOREarlySpecAttr*>(features::FeatureOf(Classify(Plane(0))));
  Feature plane = Plane(1);
  auto copyOf = [&](QOREarlyData* value, int mode) {
    QOREarlyAttribute attribute{"Any"};
    return static_cast<QOREasyEarlyData*>(value->Copy(owner, &attribute, mode));
  };
  auto* integers = static_cast<QOREasyEarlyData*>(QOREarlyDataRGEInteger::Create());
  int *numbers, count;
  integers->GetIntegerListRef(numbers, count);
  EXPECT_EQ(count, 2);
  numbers[1] = 7;
  auto* copy = copyOf(integers, 1);
  integers->Erase();
  copy->GetIntegerListRef(numbers, count);
  EXPECT_EQ(numbers[1], 7);
  copy->Erase();

  enum { None, Same, Another };

  struct {
    int mode, referred, owned;
  } cases[] = {{0, Another, Another}, {1, Same, Same}, {2, Same, None}, {3, Another, None}};

  for (auto& [mode, referred, owned] : cases) {
    auto* reference = static_cast<QOREasyEarlyData*>(QOREarlyDataRGESpecObject::Create());
    auto* component = static_cast<QOREasyEarlyData*>(QOREarlyDataRGEComponent::Create());
    QORListValQORISpecObject_var* list;
    reference->GetSpecObjectListRef(list);
    (*list)[1] = plane;
    component->SetComponentListRef(new QORListValQORISpecObject_var{plane});
    auto kindOf = [&](const QORListValQORISpecObject_var* held) {
      return !held ? None : (*held)[1] == plane ? Same : Another;
    };
    auto *copy1 = copyOf(reference, mode), *copy2 = copyOf(component, mode);
    copy1->GetSpecObjectListRef(list);
    EXPECT_EQ(kindOf(list), referred) << mode;
    copy2->GetComponentListRef(list);
    EXPECT_EQ(kindOf(list), owned) << mode;
    for (auto* value : {reference, component, copy1, copy2}) value->Erase();
  }
}

TEST(SurfaceTraces, AreIndentedByLevel) {
  QORTrace channel("TTRS");
  std::string text;
  auto write = [] {
    QORTTRSTraces::TraceTTRS("first", 1);
    QORTTRSTraces::TraceTTRS("second", 2, 0);
    QORTTRSTraces::TraceTTRS("third", QORUnicodeString("x"), 0);
    QORTTRSTraces::TraceTTRS("last", -1);
  };
  qor::SetTraceSink([&](const char*, const char* line) { text += line; });
  write();
  EXPECT_EQ(text, "");
  channel.Activate();
  write();
  write();
  channel.Unactivate();
  qor::SetTraceSink({});
  std::string once = "IN  first\n       second 2\n       third x\nOUT last\n";
  EXPECT_EQ(text, once + once);
}
