#include <cmath>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecEvents.h"
#include "features/journal/Journal.h"
#include "features/startups.h"
#include "knowledge/QORCkeNaming.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORParmNotification.h"
#include "knowledge/tests/Model.h"

namespace {

TEST_F(Model, NumbersHaveTheUnitsOfTheirReaders) {
  struct {
    const char* magnitude;
    double mks, stored;
    const char* shown;
  } cases[] = {
      {"Length", 0.02, 20, "20mm"},         {"LENGTH", 0.00397, 3.97, "3.97mm"}, {"ANGLE", M_PI, 180, "180deg"},
      {"Volume", 1e-6, 1e-6, "1e-06m3"},    {"Mass", 2.5, 2.5, "2.5kg"},         {"Real", 0.1 + 0.2, 0.1 + 0.2, "0.3"},
      {"Density", 1000, 1000, "1000kg_m3"}, {"InertiaMatrix", 3, 3, "3kgxm2"},   {"Integer", 4, 4, "4"},
  };

  for (auto& [name, mks, stored, shown] : cases) {
    QORICkeMagnitude_var magnitude = QORParmDictionary::FindMagnitude(name);
    QORICkeParm_var parameter = factory->MakeOfMagnitude(magnitude, "P", mks);
    QORIParmAsStored_var asStored = parameter;
    EXPECT_NEAR(asStored->Get(), stored, 1e-12 * stored) << name;
    EXPECT_EQ(parameter->AsShown(), shown);
    EXPECT_EQ(QORKweServices::MKSToModel(mks, magnitude), asStored->Get());
    asStored->Set(2 * stored);
    EXPECT_NEAR(Value(parameter), 2 * mks, 1e-12 * mks) << name;
  }
  EXPECT_EQ(factory->MakeLength("Remainder", 3e-18)->AsShown(), "0mm");
  QORIParmAsStored_var(factory->MakeLength("L", 0))->Set(5);
  EXPECT_EQ(QORKweServices::ModelToMKS(5, QORParmDictionary::LengthType()), 0.005);
  EXPECT_FALSE(QORParmDictionary::FindMagnitude("Colour"));
}

struct Listener : QOREventSubscriber {
  void Hear(const char*, void*, QORNotification* notification, void*, long) {
    ++heard;
    QORICkeParm_var parameter = static_cast<QORParmNotification*>(notification)->GetInterfaceObject();
    last = parameter->AsShown().ToUtf8();
    if (leaves) RemoveSubscriberCallbacks(parameter);
  }

  long To(const QORICkeParm_var& parameter, const char* event) {
    return AddCallback(parameter, event, &Listener::Hear);
  }

  int heard = 0;
  std::string last;
  bool leaves = false;
};

TEST_F(Model, OneChangeIsOneEvent) {
  QORICkeParm_var length = Length("L", 0.01);
  QORIParmEvents_var events = length;
  Listener listener;
  listener.To(length, events->GetValueEventName());
  auto& journal = features::Journal::Get();
  int change = journal.Begin();
  length->PutReal(0.02);
  EXPECT_EQ(listener.heard, 1) << "before the write returns";
  EXPECT_EQ(listener.last, "20mm");
  QORIParmAsStored_var(length)->Set(20);
  EXPECT_EQ(listener.heard, 1) << "an equal value is no change";
  journal.Undo(change, change);
  EXPECT_EQ(length->AsShown(), "10mm");
  journal.Redo(change, change);
  EXPECT_EQ(length->AsShown(), "20mm");
  EXPECT_EQ(listener.heard, 1) << "undo and redo are silent";

  listener.leaves = true;
  length->PutReal(0.03);
  length->PutReal(0.04);
  EXPECT_EQ(listener.heard, 2);

  Listener deleted;
  deleted.To(length, events->GetDeleteEventName());
  publisher->RemoveChild(length);
  EXPECT_EQ(deleted.heard, 1);
}

TEST_F(Model, AChangeReachesThoseBuiltFromIt) {
  QORICkeParm_var length = Length("L", 0.01), measure = Length("M", 0);
  QORISpecObject_var built = Shape("Built", length), other = Shape("Other", Length("Own", 0.01));
  Set(built, "Measure", measure);
  part->Update(nullptr);
  EXPECT_EQ(Value(measure), 0.1);
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  measure->PutReal(5);
  EXPECT_TRUE(built->IsUpToDate(nullptr)) << "it only writes the measure";
  part->Update(nullptr);
  EXPECT_EQ(Builds(built), 1);

  length->PutReal(0.02);
  EXPECT_FALSE(built->IsUpToDate(nullptr));
  EXPECT_FALSE(part->IsUpToDate(nullptr));
  EXPECT_TRUE(other->IsUpToDate(nullptr));
  part->Update(nullptr);
  EXPECT_EQ(Builds(built), 2);
  EXPECT_EQ(Builds(other), 1);
  EXPECT_EQ(Value(measure), 0.2);
}

TEST_F(Model, EveryKindTakesItsOwnValues) {
  QORISpecObject_var shape = Shape("S");
  QORICkeParm_var real = factory->MakeReal("R", 1.5), integer = factory->MakeInteger("I", 2),
                  flag = factory->MakeBoolean("B", QORCke::True), text = factory->MakeText("T", "steel");
  EXPECT_EQ(integer->PutReal(2.6), S_OK);
  EXPECT_EQ(integer->AsShown(), "3");
  EXPECT_EQ(flag->PutBoolean(QORCke::False), S_OK);
  EXPECT_EQ(flag->Value()->AsBoolean(), QORCke::False);
  EXPECT_EQ(text->PutText("Stahl, weiß"), S_OK);
  EXPECT_EQ(text->AsShown(), "Stahl, weiß");
  for (HRESULT status : {real->PutText("2"), real->PutReal(NAN), flag->PutReal(1), flag->PutBoolean(QORCke::Undecided),
                         text->PutReal(1), text->PutObject(shape), integer->PutBoolean(QORCke::True)})
    EXPECT_EQ(status, E_INVALIDARG);
  EXPECT_EQ(Value(real), 1.5);
  EXPECT_FALSE(QORIParmAsStored_var(text));
  EXPECT_FALSE(QORIParmTolerance_var(flag));
}

TEST_F(Model, EnumerationsStartWithTheirDefault) {
  QORIEnumere_var side = FindStartUp("QORISpecObject", "Side", "Side", container);
  EXPECT_EQ(side->Default(), "Undefined");
  QORICkeParm_var made = factory->MakeEnum(side, "side");
  EXPECT_EQ(made->AsShown(), "Undefined");
  EXPECT_EQ(made->UserAccess(), QORCke::NoAccess);
  EXPECT_EQ(made->Type()->Name(), "Side");
  EXPECT_EQ(made->PutText("Left"), E_INVALIDARG);
  EXPECT_EQ(made->PutText("Negative"), S_OK);
  EXPECT_EQ(made->Value()->AsText(), "Negative");
  EXPECT_EQ(QORIEnumere_var(made)->Values().Size(), 3);

  QORIEnumere_var own = factory->MakeEnumType("Fit", {"Loose", "Tight"});
  EXPECT_EQ(factory->MakeEnum(own, "fit")->Value()->AsText(), "Loose") << "the first value, unless one is chosen";
}

class Renamer : public QORCkeNaming {
  QOR_CLASS(Renamer, QORCkeNaming)

  QORUnicodeString Show() override { return "MeasuredBy " + Name(); }
};
QOR_REGISTER(Renamer, DataExtension, "Test", "TestShape")
QOR_ANSWERS(Renamer, QORICkeNaming)

TEST_F(Model, NamesFollowTheNamingObjectAndThePlace) {
  QORISpecObject_var shape = Shape("Pad"), set = QORICkeRelationFactory_var(container)->MakeParameterSet("Set");
  publisher->Append(set);
  QORICkeParm_var length = factory->MakeLength("L", 0.01);
  QORIParmPublisher_var(set)->Append(length);
  EXPECT_EQ(length->RelativeName(set), "L");
  EXPECT_EQ(length->RelativeName(publisher), "Set\\L");

  length->SetNaming(shape, QORCke::True);
  EXPECT_EQ(length->ShownName(), "MeasuredBy Pad");
  EXPECT_EQ(QORIAlias_var(length)->GetAlias(), "MeasuredBy Pad");
  EXPECT_EQ(length->Name(), "L");
  length->SetNaming(nullptr, QORCke::True);
  EXPECT_EQ(length->ShownName(), "L");
}

TEST_F(Model, VolatileParametersLiveWithTheirHandles) {
  QORICkeParm_var diameter = QORParmDictionary::GetVolatileFactory()->MakeLength("Diameter", 0);
  EXPECT_EQ(diameter->Manipulator(), nullptr);
  diameter->SetManipulator(factory->MakeRange(1, 0, 50));
  EXPECT_EQ(diameter->Manipulator()->upper, 50);
  diameter->SetManipulator({.step = 0, .lower = 0, .upper = 60, .lowerOn = false, .upperOn = true});
  ASSERT_TRUE(diameter->Manipulator()) << "bounds without a step";
  Listener listener;
  listener.To(diameter, QORIParmEvents_var(diameter)->GetValueEventName());
  QORIParmAsStored_var(diameter)->Set(80);
  EXPECT_EQ(listener.last, "80mm") << "bounds are for editors";
  EXPECT_EQ(diameter->Name(), "Diameter");
  EXPECT_FALSE(QORISpecObject_var(diameter));
  EXPECT_FALSE(diameter->IsReadOnly());
}

TEST_F(Model, ParametersComeBackFromTheFile) {
  QORICkeParm_var length = Length("L", 0.01), twice = Length("Twice", 0);
  QORICkeRelationExp_var formula = Formula(twice, "2*L");
  QORICkeParm_var side = Published(factory->MakeEnum(FindStartUp("QORISpecObject", "Side", "", container), "side"));
  side->PutText("Positive");
  length->SetKind(QORICkeParm::PartMaterial);
  QORIParmTolerance_var(length)->SetMaximum(0.5);
  std::string path = testing::TempDir() + "knowledge_test.QORPart";
  document->Save(path.c_str());
  document->Close();

  document = QORDocument::Create(path.c_str(), "QORPart");
  document->Load(path.c_str());
  QORIContainer_var loaded = qor::Take(document->GetRootContainer("QORIContainer"));
  QORListValQORBaseUnknown_var found = loaded->ListMembers(QORICkeParm::ClassName());
  QORICkeParmFactory_var(loaded)->RestoreAll();
  length = found[1];
  twice = found[2];
  side = found[found.Size()];
  EXPECT_EQ(side->AsShown(), "Positive");
  EXPECT_EQ(side->PutText("Left"), E_INVALIDARG);
  EXPECT_EQ(length->AsShown(), "10mm");
  EXPECT_EQ(length->Kind(), QORICkeParm::PartMaterial);
  EXPECT_EQ(QORIParmTolerance_var(length)->Maximum(), 0.5);
  EXPECT_TRUE(twice->IsReadOnly());
  length->PutReal(0.03);
  QORISpecObject_var(twice)->Update(nullptr);
  EXPECT_EQ(twice->AsShown(), "60mm");
}
}  // namespace
