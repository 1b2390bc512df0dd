#include <gtest/gtest.h>

#include <climits>
#include <memory>

#include "NumKit/services/QORSoftwareConfiguration.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/QORMfAlgoConfigServices.h"
#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/testing/models.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIConnectable.h"
#include "features/QORIProperty.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"

static QORMfErrUpdate* ErrorOn(const QORISpecObject_var& feature) {
  return QORIUpdateError_var(feature)->GetUpdateError();
}

static std::string TextOn(const QORISpecObject_var& feature) {
  QORMfErrUpdate* error = ErrorOn(feature);
  return error ? error->GetDiagnostic().ToUtf8() : "none";
}

static const char* const cycleText = "The feature takes part in an update cycle.";

TEST(MechanicalFeature, IsUpdatedAfterItsInputs) {
  Model model;
  auto first = model.MakeStep("First"), second = model.MakeStep("Second", {first}),
       third = model.MakeStep("Third", {second, first});
  EXPECT_EQ(third->Update(nullptr), 0);
  EXPECT_EQ(Built(), "First Second Third");
  first->MarkForRebuild();
  second->Update(nullptr);
  EXPECT_EQ(Built(), "First Second");
}

TEST(MechanicalFeature, MarksTheMembersOfACycleUntilItIsGone) {
  Model model;
  auto inner = model.MakeStep("Inner"), first = model.MakeStep("First", {inner}),
       second = model.MakeStep("Second", {first}), user = model.MakeStep("User", {second});
  auto inputs = At(inner)->GetKey("Inputs");
  At(inner)->SetSpecObject(inputs, second);

  // Found where the update came in, at the second one; the inner one is nothing that people see.
  QORError* error = qor::Guard([&] { user->Update(nullptr); });
  auto* cycle = dynamic_cast<QORMfErrUpdateCycle*>(error);
  ASSERT_TRUE(cycle);
  EXPECT_EQ(cycle, ErrorOn(second));
  EXPECT_EQ(Names(cycle->GetSickFeatures()), "First");
  Flush(error);
  EXPECT_EQ(TextOn(second), cycleText);
  EXPECT_EQ(TextOn(first), cycleText);
  for (auto& unmarked : {inner, user}) EXPECT_FALSE(QORIUpdateError_var(unmarked)->TestExistingUpdateError());

  At(inner)->RemovePosition(inputs, 1);
  EXPECT_EQ(user->Update(nullptr), 0);
  EXPECT_EQ(Built(), "Inner First Second User");
  for (auto& healed : {first, second}) EXPECT_FALSE(QORIUpdateError_var(healed)->TestExistingUpdateError());
}

TEST(MechanicalFeature, MarksOfACycleGoWithTheirFeatures) {
  features::Journal::Get().Forget(0, INT_MAX);  // with steps to undo, it would hold the marks
  long errors = QORError::LiveErrors();
  {
    Model model;
    auto looped = model.MakeStep("Looped"), deleted = model.MakeStep("Deleted");
    for (auto& step : {looped, deleted}) {
      At(step)->SetSpecObject(At(step)->GetKey("Inputs"), step);
      Flush(qor::Guard([&] { step->Update(nullptr); }));
      EXPECT_EQ(TextOn(step), cycleText);
    }
    LifeCycleObject_var(deleted)->remove(0);
    EXPECT_EQ(QORError::LiveErrors(), errors + 1);
  }
  EXPECT_EQ(QORError::LiveErrors(), errors);
}

TEST(MechanicalFeature, KeepsTheErrorOfItsBuildAndMergesFurtherOnes) {
  Model model;
  auto broken = model.MakeStep("Broken"), user = model.MakeStep("User", {broken});
  QORError* error = qor::Guard([&] { user->Update(nullptr); });
  EXPECT_EQ(Built(), "Broken");
  EXPECT_EQ(ErrorOn(broken), error);
  EXPECT_FALSE(broken->IsUpToDate(nullptr));

  QORMfErrUpdate further;
  further.SetDiagnostic(1, "again");
  QORIUpdateError_var errors = broken;
  errors->SetUpdateError(&further);
  EXPECT_EQ(TextOn(broken), "again / it broke");
  Flush(error);
  EXPECT_EQ(ErrorOn(broken), &further);

  broken->SetName("Mended");  // who builds a feature removes its error, not the update
  EXPECT_EQ(user->Update(nullptr), 0);
  EXPECT_EQ(TextOn(broken), "again / it broke");
  errors->UnsetUpdateError();
  EXPECT_FALSE(errors->TestExistingUpdateError());
}

TEST(MechanicalFeature, NeverFailsForItself) {
  Model model;
  auto first = model.MakeStep("First"), second = model.MakeStep("Second");
  QORMfErrUpdate early, ofFirst, late;
  QORIUpdateError_var(second)->SetUpdateError(&early);
  ofFirst.AddSickFeature(second);
  QORIUpdateError_var(first)->SetUpdateError(&ofFirst);
  late.AddSickFeature(first);
  QORIUpdateError_var(second)->SetUpdateError(&late);
  EXPECT_EQ(ErrorOn(second), &late);
  EXPECT_EQ(late.GetAllSickFeatures().Size(), 0);
  EXPECT_EQ(ofFirst.GetAllSickFeatures().Size(), 1);
}

TEST(MechanicalFeature, KnowsItsPlaceAndChangesIt) {
  Model model;
  auto part = model.Make("MechanicalPart", "Part"), body = model.Make("MechanicalRoot", "Body"),
       other = model.Make("MechanicalRoot", "Other");
  Append(part, body);
  Append(part, other);
  QORISpecObject_var steps[4];
  for (int i = 0; i < 4; ++i) Append(body, steps[i] = model.MakeStep(std::string(1, char('A' + i)).c_str()));
  auto face = [](const QORISpecObject_var& feature) { return QORIMechanicalFeature_var(feature); };

  EXPECT_EQ(face(steps[1])->GetNext(), steps[2]);
  EXPECT_EQ(face(steps[1])->GetPrevious(), steps[0]);
  EXPECT_FALSE(face(steps[0])->GetPrevious());
  EXPECT_FALSE(face(steps[3])->GetNext());
  EXPECT_FALSE(face(part)->GetNext());
  EXPECT_EQ(Names(face(steps[0])->ListMechanicalFathers()), "Body Part");

  struct {
    int moved, target;
    const char* order;
  } moves[] = {{0, 1, "B A C D"}, {0, 3, "B C D A"}, {0, 1, "B A C D"}, {3, 1, "B D A C"}};

  for (auto& [moved, target, order] : moves) {
    face(steps[moved])->InsertAfter(steps[target]);
    EXPECT_EQ(Children(body), order);
  }
  auto fresh = model.MakeStep("E");
  face(fresh)->InsertAfter(steps[3]);
  EXPECT_EQ(Children(body), "B D E A C");
  face(steps[1])->ChangeMechanicalFather(other);
  face(steps[0])->InsertAfter(steps[1]);
  EXPECT_EQ(Children(body) + " | " + Children(other), "D E C | B A");

  QORListValQORISpecObject_var family;
  face(part)->GetFamily(family);
  EXPECT_EQ(Names(family), "D E C Body B A Other");
  using List = std::unique_ptr<QORListValQORISpecObject_var>;
  QORListValQORBaseUnknown_var given{fresh, steps[2], steps[0], steps[1]};
  EXPECT_EQ(Names(*List(face(steps[3])->GetLastParents("", given))), "C A");
  EXPECT_EQ(Names(*List(face(steps[3])->GetFirstChildren("", given))), "E A");
}

TEST(MechanicalFeature, IsCalledAsPeopleCalledIt) {
  Model model;
  auto step = model.MakeStep("Step");
  QORIAlias_var alias = step;
  EXPECT_EQ(alias->GetAlias(), "Step");
  QORIProperty_var(step)->define_property("MMAlias", "Old name");
  EXPECT_EQ(alias->GetAlias(), "Old name");
  alias->SetAlias("New name");
  EXPECT_EQ(alias->GetAlias(), "New name");
  EXPECT_EQ(step->GetName(), "Step");
}

TEST(Part, OffersItsChildrenOfSomeTypes) {
  Model model;
  auto part = model.Make("MechanicalPart"), set = model.Make("HSXTool", "Set"),
       body = model.Make("MechanicalTool", "Body");
  for (auto& child : {set, model.MakeStep("Step"), body}) Append(part, child);
  Append(set, model.Make("HSXTool", "Nested"));
  QORIConnectable_var connectable = part;
  auto list = [&](const QORListValQORUnicodeString& types) {
    std::unique_ptr<QORListValQORBaseUnknown_var> found(connectable->ListConnectablesOfTypes(types));
    QORListValQORISpecObject_var features;
    for (auto& object : *found) features.Append(object);
    return Names(features);
  };
  EXPECT_EQ(list({"MechanicalTool", "HSXTool"}), "Set Body");
  EXPECT_EQ(list({}), "");
}

TEST(AutoReleaseHandle, EmptiesItselfWhenItsFeatureIsDeleted) {
  Model model;
  auto first = model.MakeStep("First"), second = model.MakeStep("Second");
  const char* event = QORISpecEvents_var(first)->GetDestructionEventName();
  auto* manager = GetDefaultCallbackManager(first);
  QORISpecObject_ARH handle;
  {
    QORISpecObject_ARH brief;
    brief = first;
  }
  EXPECT_FALSE(manager->HasClients(event));
  handle = first;
  handle = first;
  QORISpecObject_ARH copy = handle;
  EXPECT_TRUE(!!handle && copy == first);
  LifeCycleObject_var(first)->remove(0);
  QORISpecObject_var& held = handle;
  EXPECT_EQ(static_cast<QORBaseUnknown*>(held), nullptr);
  EXPECT_TRUE(!copy && copy == QORISpecObject_var());
  EXPECT_FALSE(manager->HasClients(event));
  handle = second;
  EXPECT_EQ(static_cast<const QORISpecObject_var&>(handle)->GetName(), "Second");
}

TEST(AlgorithmConfiguration, IsFrozenWhenItIsFirstStored) {
  Model model;
  auto solid = model.Make("Solid");
  using Services = QORMfAlgoConfigServices;
  using Owned = std::unique_ptr<QORSoftwareConfiguration>;
  int isCurrent = -1;
  auto get = [&] {
    QORSoftwareConfiguration* configuration;
    EXPECT_EQ(Services::GetConfiguration(solid, configuration, isCurrent), S_OK);
    return Owned(configuration);
  };
  QORSoftwareConfiguration used, unused;
  QORZRKUpdateConfiguration(&used);
  EXPECT_EQ(Services::StoreConfiguration(solid, &used), S_OK);  // lost: there is no room for it yet
  EXPECT_EQ(get()->GetModificationNb() + isCurrent, 0);

  for (int round = 0; round < 2; ++round) EXPECT_EQ(Services::CreateConfigurationData(solid), S_OK);
  get();
  EXPECT_EQ(isCurrent, 1);
  for (auto* stored : {&unused, &used}) {
    Services::StoreConfiguration(solid, stored);
    EXPECT_EQ(get()->GetModificationNb(), stored->GetModificationNb());
    EXPECT_EQ(isCurrent, 0);
  }

  static const QORSoftwareModification newer("00000000-0000-0000-0000-00000000beef"_id, 0);
  char later[21] = "N";
  std::copy_n("\xbe\xef\x01", 3, later + 15);
  QORSoftwareConfiguration ofLaterSoftware(later, 21, 0);
  Services::StoreConfiguration(solid, &ofLaterSoftware);
  QORSoftwareConfiguration* configuration = nullptr;
  QORError* error = qor::Guard([&] { Services::GetConfiguration(solid, configuration, isCurrent); });
  Owned owned(configuration);
  ASSERT_TRUE(error && owned);
  EXPECT_EQ(static_cast<QORMfError*>(error)->ErrorString(), "Algorithme Configuration non supportee");
  Flush(error);
}
