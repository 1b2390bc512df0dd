// Shape features in a body: what is built when, and what becomes of those that people switch off or that fail.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/QORMechanicalNotification.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "PartKernel/interfaces/QORIMfShapeAccess.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/shapes/QORMfSolidGeom.h"
#include "PartKernel/tests/doubles.h"
#include "PartKernel/tests/forms.h"
#include "features/QORINamingContext.h"
#include "features/QORINewDescendants.h"
#include "features/QORIProperty.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeometryTmp.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeParm.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportAppliElt.h"

static double Cylinder(double radius, double height) { return std::numbers::pi * radius * radius * height; }

static QORISpecObject_var ResultOf(const QORISpecObject_var& feature) {
  return feature->GetAttribute("ResultOUT")->GetSpecObject();
}

struct Shapes : testing::Test {
  // What was built to bring the body up to date, and the volume of its result.
  void ExpectUpdate(const char* built, double volume) const {
    EXPECT_EQ(model.body->Update(nullptr), 0);
    EXPECT_EQ(Built(), built);
    EXPECT_NEAR(VolumeOf(ResultOf(model.body)), volume, 1e-3);
  }

  std::string FaceNames() const {
    std::string names;
    QORBrpScope* scope = QORIGeometricalElement_var(ResultOf(model.body))->GetScope();
    QORReportAppliElt(scope, 0).Check(scope->GetGraph());
    for (int i = 1; i <= scope->Size(); ++i) names += scope->GetNode(i)->GetEtiquette()->Characters() + "\n";
    return names;
  }

  // What happens while it lives is one step.
  struct Step {
    int number = features::Journal::Get().Begin();

    ~Step() { features::Journal::Get().Commit(); }
  };

  BodyModel model;
  QORISpecObject_var block = model.Add("Block", {0, 0, 0, 20, 20, 10}), post = model.Add("Post", {10, 10, 0, 4, 30}),
                     hole = model.Cut("Hole", {10, 10, 0, 2, 30});
  const double whole = 4000 + Cylinder(4, 20) - Cylinder(2, 30), withoutPost = 4000 - Cylinder(2, 10);
};

TEST_F(Shapes, AreBuiltOnceInOrder) {
  ExpectUpdate("Block Post Hole", whole);
  ExpectUpdate("", whole);
  std::string names = FaceNames();
  SetForm(post, {10, 10, 0, 5, 30});
  ExpectUpdate("Post Hole", 4000 + Cylinder(5, 20) - Cylinder(2, 30));
  EXPECT_EQ(FaceNames(), names);
}

TEST_F(Shapes, InactiveOnesArePassedOver) {
  ExpectUpdate("Block Post Hole", whole);
  std::string names = FaceNames();
  auto& journal = features::Journal::Get();
  QORIMechanicalProperties_var activity = post;
  ASSERT_TRUE(activity);
  int off = 0;
  {
    Step step;
    off = step.number;
    activity->InActivate();
    EXPECT_TRUE(activity->IsInactive());
    ExpectUpdate("Hole", withoutPost);
  }
  EXPECT_EQ(QORISpecObject_var(QORIShapeFeatureBody_var(block)->GetNextShape()), post);
  EXPECT_EQ(QORISpecObject_var(QORIShapeFeatureBody_var(hole)->GetPreviousShape()), post);

  journal.Undo(off, off);
  EXPECT_FALSE(activity->IsInactive());
  ExpectUpdate("", whole);
  EXPECT_EQ(FaceNames(), names);
  journal.Redo(off, off);
  EXPECT_TRUE(activity->IsInactive());
  ExpectUpdate("", withoutPost);

  QORINamingContext_var geometry = model.Geometry();
  int size = geometry->CountConnectors();
  for (int i = 0; i < 2; ++i) {
    activity->Activate();
    ExpectUpdate("Post Hole", whole);
    EXPECT_EQ(FaceNames(), names);
    activity->InActivate();
    ExpectUpdate("Hole", withoutPost);
    EXPECT_EQ(geometry->CountConnectors(), size) << "old bodies must go";
  }
}

TEST_F(Shapes, FollowTheirParameterWhoeverChangesIt) {
  ExpectUpdate("Block Post Hole", whole);
  auto parameterOf = [](const QORISpecObject_var& shape) -> QORICkeParm_var {
    return shape->GetAttribute("Activity")->GetSpecObject();
  };
  auto copy = qor::Take(post->Instanciate("Copy", model.container, 0));
  EXPECT_FALSE(parameterOf(copy) == parameterOf(post));
  parameterOf(copy)->PutBoolean(QORCke::False);  // concerns nobody else
  EXPECT_EQ(ResultOf(copy), ResultOf(block));
  ExpectUpdate("", whole);
  parameterOf(post)->PutBoolean(QORCke::False);
  ExpectUpdate("Hole", withoutPost);

  int made = features::Journal::Get().Begin();
  auto late = model.Add("Late", {0, 0, 0, 1, 1, 20});
  features::Journal::Get().Commit();
  features::Journal::Get().Undo(made, made);
  EXPECT_FALSE(late);
  features::Journal::Get().Redo(made, made);
  parameterOf(late)->PutBoolean(QORCke::False);
  ExpectUpdate("", withoutPost);

  model.SaveAndLoad();
  model.body = model.Find("Body");
  post = model.Find("Post");
  ExpectUpdate("", withoutPost);
  QORIMfActivityRestore_var(post)->RestoreActivitySubscription();  // again
  EXPECT_TRUE(QORIMechanicalProperties_var(post)->IsInactive());
  parameterOf(post)->PutBoolean(QORCke::True);
  ExpectUpdate("Post Hole", whole);
}

TEST_F(Shapes, SomeStayActive) {
  auto other = model.Make("MechanicalTool", "Other");
  Append(model.part, other);
  auto first = model.Make("First", {0, 0, 0, 1, 1, 1}, "PrtAdd", other), inner = model.Make("TestForm", "Inner");
  Append(first, inner);
  auto import = model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {1, 1, 1}), "Import");
  Append(other, import);

  struct {
    QORISpecObject_var feature;
    bool canBeSwitched;
    QORISpecObject_var master = {};
  } cases[] = {{block, false},
               {post, true},
               {first, true},
               {inner, false, first},
               {ResultOf(post), false, post},
               {ResultOf(inner), false, first},
               {import, true}};

  for (auto& [feature, canBeSwitched, master] : cases) {
    std::string name = feature->GetName().ToUtf8();
    EXPECT_EQ(bool(QORIMechanicalProperties_var(feature)), canBeSwitched) << name;
    QORISlaveGeometry_var slave = feature;
    EXPECT_EQ(bool(slave), bool(master)) << name;
    EXPECT_TRUE(!slave || slave->IsSlaveTo() == master) << name;
  }
  // Whatever its parameter says.
  QORICkeParm_var(inner->GetAttribute("Activity")->GetSpecObject())->PutBoolean(QORCke::False);
  EXPECT_FALSE(inner->IsInactive());
}

TEST_F(Shapes, StandOnImportedSolidsThatCanBeHidden) {
  auto other = model.Make("MechanicalTool", "Other"),
       import = model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {10, 10, 10}), "Import");
  Append(model.part, other);
  Append(other, import);
  auto next = model.Make("Next", {20, 0, 0, 21, 1, 1}, "PrtAdd", import);
  other->Update(nullptr);
  EXPECT_NEAR(VolumeOf(ResultOf(next)), 1001, 1e-6);

  auto* solid = dynamic_cast<QORMfSolidGeom*>(QORIMfActivityRestore_var(import).Get());
  QORICkeParm_var parameter, same;
  solid->SetActivityParameter(parameter);
  solid->SetActivityParameter(same);
  EXPECT_TRUE(parameter && parameter == same);
  QORBrpScope* scope = solid->GetScope();
  solid->InActivate();
  EXPECT_FALSE(solid->GetScope());
  EXPECT_FALSE(next->IsUpToDate(nullptr));
  other->Update(nullptr);
  EXPECT_NEAR(VolumeOf(ResultOf(next)), 1, 1e-6);
  solid->Activate();
  EXPECT_EQ(solid->GetScope(), scope);
  other->Update(nullptr);
  EXPECT_NEAR(VolumeOf(ResultOf(next)), 1001, 1e-6);
}

TEST_F(Shapes, KeepTheErrorsOfTheirUpdateAndOfTheirForm) {
  ExpectUpdate("Block Post Hole", whole);
  auto& journal = features::Journal::Get();
  auto textOf = [](QORMfErrUpdate* error) { return error ? error->GetDiagnostic().ToUtf8() : ""; };

  struct {
    QORISpecObject_var shape;
    std::vector<double> good, bad;
    const char *updateError, *formError;
  } cases[] = {{post, {10, 10, 0, 4, 30}, {10, 10, 0, -4, 30}, "", "no form"},
               {hole, {10, 10, 0, 2, 30}, {10, 10, 0, 90, 30}, "nothing left", ""}};

  for (auto& [shape, good, bad, updateError, formError] : cases) {
    QORIUpdateError_var errors = shape;
    int step = journal.Begin();
    SetForm(shape, bad);
    EXPECT_EQ(TextOfError<QORMfErrUpdate>([&] { model.body->Update(nullptr); }), std::string(updateError) + formError);
    journal.Commit();
    EXPECT_EQ(textOf(errors->GetUpdateError()), updateError);
    EXPECT_EQ(textOf(errors->GetFormUpdateError()), formError);
    EXPECT_FALSE(shape->IsUpToDate(nullptr));
    EXPECT_EQ(VolumeOf(ResultOf(shape)), 0);
    journal.Undo(step, step);
    Built();
    ExpectUpdate("", whole);
    EXPECT_FALSE(errors->GetUpdateError() || errors->GetFormUpdateError());
  }
}

// --- Members of a chain ---

TEST_F(Shapes, KnowWhatComesInAndWhoIsNext) {
  model.body->Update(nullptr);
  auto member = [](const QORISpecObject_var& feature) { return QORIShapeFeatureBody_var(feature); };
  auto access = [](const QORISpecObject_var& feature) { return QORIShapeInOutAccess_var(feature); };
  EXPECT_EQ(Names(member(block)->ListNextShapeFeatures()), "Post Hole");
  EXPECT_EQ(Names(member(hole)->ListPreviousShapeFeatures()), "Post Block");
  EXPECT_FALSE(member(block)->GetPreviousShape());
  EXPECT_FALSE(member(hole)->GetNextShape());

  QORISpecObject_var before;
  QORBody_var none, in, out;
  access(block)->GetBodyIN(none);
  EXPECT_FALSE(none);
  access(hole)->GetBodyIN(in);
  access(post)->GetBodyOUT(out);
  EXPECT_TRUE(in && in == out);
  access(hole)->GetPreviousShapeFeature(before);
  EXPECT_EQ(before, post);

  member(hole)->SetBodyIN(block);
  EXPECT_EQ(Names(member(hole)->ListPreviousShapeFeatures()), "Block");
  member(hole)->SetBodyIN(post->GetAttribute("ResultOUT"));
  EXPECT_EQ(Names(member(hole)->ListPreviousShapeFeatures()), "Post Block");
  member(block)->SetBodyIN(hole);
  EXPECT_EQ(Names(member(block)->ListNextShapeFeatures()), "Post Hole") << "a loop must end";
  member(hole)->SetBodyIN(QORISpecObject_var());
  EXPECT_FALSE(member(hole)->GetPreviousShape());
}

TEST_F(Shapes, GetTheirResultWhenItIsMissing) {
  auto member = QORIShapeFeatureBody_var(post);
  int children = QORIDescendants_var(post)->GetNumberOfChildren();
  post->GetAttribute("ResultOUT")->ClearValue();
  EXPECT_EQ(member->SetBodyOUT(static_cast<QORListValQORBaseUnknown_var*>(nullptr)), 0);
  EXPECT_FALSE(ResultOf(post));
  QORListValQORBaseUnknown_var empty;
  member->SetBodyOUT(&empty);
  EXPECT_TRUE(ResultOf(post));
  EXPECT_EQ(member->GetResultOUT(), ResultOf(post));
  EXPECT_EQ(QORIDescendants_var(post)->GetNumberOfChildren(), children + 1);
}

TEST_F(Shapes, OfferPlugsByTheirKind) {
  std::pair<QORISpecObject_var, const char*> cases[] = {
      {post, "1 1 1 1 1 1"}, {model.Make("OpenFeature"), "1 1 1 1 1 1"}, {model.Make("Solid"), "0 0 0 0 0 0"}};
  for (auto& [feature, counts] : cases) {
    QORIShapeInOutPlugs_var plugs = feature;
    QORListValQORISpecAttribute_var lists[6];  // inputs, outputs, both in pairs, both towards the next member
    plugs->GetPlugsIN(lists[0]);
    plugs->GetPlugsOUT(lists[1]);
    plugs->GetPlugsINOUT(lists[2], lists[3]);
    plugs->GetPlugsWithNext(hole, lists[4], lists[5]);
    std::string found;
    for (auto& list : lists) found += (found.empty() ? "" : " ") + std::to_string(list.Size());
    EXPECT_EQ(found, counts) << feature->GetType();
  }
}

class TestSelection : public EmptySelection {
  QOR_CLASS(TestSelection, QORBaseUnknown)

  int RetargetSupport() override { return ++told; }

  int told = 0;
};
QOR_REGISTER(TestSelection, Implementation, "Test")
QOR_ANSWERS(TestSelection, QORIMfBRep)

TEST_F(Shapes, TellSelectionsThatTheyWereTakenIn) {
  for (const char* type : {"MechanicalShapeFeature", "MechanicalInternalFeature", "OpenFeature", "Solid"}) {
    auto father = model.Make(type);
    auto* selection = new TestSelection;
    QORBaseUnknown_var held = qor::Take(qor::Unknown(selection));
    auto child = model.Make("TestStep"), other = model.Make("TestStep");
    child->AddDelegatedInterface(held);
    Append(father, other);
    QORINewDescendants_var(father)->AppendChildInFamily(child, "Edges");
    EXPECT_EQ(selection->told, 1) << type;
  }
}

// --- Where elements stand ---

TEST_F(Shapes, AndElementsKnowWhereTheyStand) {
  auto set = model.Make("HSXTool", "Set");
  auto import = model.MakeDatum(qor::CreateBox(model.Geometry(), {0, 0, 0}, {1, 1, 1}), "Import");
  auto under = [&](const QORISpecObject_var& father, const char* type) {
    auto element = model.Make(type);
    Append(father, element);
    return element;
  };
  auto marked = under(set, "GeometricalElement3D");
  QORIProperty_var(marked)->define_property("FromGen7ToJW", short(1));
  QORIProperty_var(post)->define_property("FromGen7ToJW", short(1));
  Append(model.body, import);
  model.body->Update(nullptr);

  struct {
    const char* what;
    QORISpecObject_var feature;
    bool inBody, inSet, isDatum;
    QORISpecObject_var body = {};  // of solids
  } cases[] = {{"under the part", under(model.part, "GeometricalElement3D"), false, false, true},
               {"without geometry", under(model.body, "GeometricalElement3D"), true, false, true},
               {"marked", marked, false, true, true},
               {"shape", post, true, false, false, model.body},
               {"result", ResultOf(post), false, false, false, model.body},
               {"import", import, true, false, true, model.body},
               {"lost solid", model.Make("Solid"), false, false, true}};

  auto yes = [](HRESULT answer) { return answer == S_OK; };
  for (auto& [what, feature, inBody, inSet, isDatum, body] : cases) {
    QORIMf3DBehavior_var behavior = feature;
    EXPECT_EQ(yes(behavior->IsASolid()), inBody) << what;
    EXPECT_EQ(yes(behavior->IsAShape()), inSet) << what;
    EXPECT_EQ(yes(behavior->IsADatum()), isDatum) << what;
    QORIMfSolidBodyAccess_var solid = feature;
    QORBaseUnknown_var found;
    EXPECT_EQ(solid && yes(solid->GetSolidBody(found)), bool(body)) << what;
    EXPECT_EQ(found, body) << what;
  }
  QORListValQORISpecObject_var operations;
  EXPECT_EQ(QORIMfShapeAccess_var(model.body)->GetShapeFeatures(operations), S_OK);
  EXPECT_EQ(operations.Size(), 0);
}

// --- Blocs and constraints ---

TEST(Activity, OfBlocsAndConstraints) {
  struct Listener : qor::Object {
    void OnModify(const char*, void*, QORNotification* change, void*, long) {
      modified.Append(dynamic_cast<QORMechanicalNotification*>(change)->GetInterfaceObject());
    }

    QORListValQORBaseUnknown_var modified;
  } listener;

  Model model("TestProducts", "QORProdCont");
  QORIMechanicalEvents_var events = model.container;
  ASSERT_TRUE(events);
  AddCallback(&listener, events, events->GetModifyCstEventName(), &Listener::OnModify);
  for (const char* type : {"Bloc", "ConstraintPRT"}) {
    auto feature = model.Make(type);
    QORIMechanicalProperties_var activity = feature;
    auto parameters = [&] { return At(feature)->Size(At(feature)->GetKey("_FtrList")); };
    EXPECT_FALSE(activity->IsInactive()) << type;
    EXPECT_EQ(parameters(), 0) << type;
    activity->InActivate();
    EXPECT_TRUE(activity->IsInactive()) << type;
    activity->Activate();
    EXPECT_FALSE(activity->IsInactive()) << type;
    EXPECT_EQ(parameters(), 1) << type;
    EXPECT_EQ(listener.modified.Size(), type == std::string("Bloc") ? 0 : 2);
    EXPECT_TRUE(listener.modified.Size() == 0 || listener.modified[1] == feature);
  }
}

// --- Transformed geometry ---

class TestFace : public qor::Answers<qor::Object, QORIOrientation> {
  QOR_CLASS(TestFace, QORBaseUnknown)

  int GetOrientation(const QORBody_var& body) override {
    if (body) qor::Raise(new QORInputError);
    return -1;
  }

  QORMathPoint GetCenter(const QORBody_var&) override { return {1, 0, 0}; }
};
QOR_REGISTER(TestFace, Implementation, "Test")
QOR_ANSWERS(TestFace, QORIOrientation)

TEST(TransformedGeometry, IsOrientedLikeWhatItWasMadeFrom) {
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  const QORMathTransformation up(QORMathVector(0, 0, 5));
  auto seen = [&](const QORGeometry_var& geometry) -> QORIOrientation_var {
    return qor::Take(qor::Unknown(GetInstance(geometry, up)));
  };
  auto surface = [](const QORBody_var& body) { return body->cells(2).Next()->geometry(); };
  const QORMathAxis at({1, 2, 3}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  QORPlane_var plane = factory->createPlane(QORMathPlane({7, 8, 9}, QORMathDirection(0, 0, 1)));
  std::pair<QORGeometry_var, QORMathPoint> cases[] = {
      {plane, {7, 8, 14}},
      {surface(qor::CreateSphere(factory, at, 5)), {6, 2, 8}},
      {factory->createLine({0, 0, 0}, QORMathPoint(4, 0, 0)), {2, 0, 5}},
      {factory->createPoint({1, 1, 1}), {1, 1, 6}},
  };
  for (auto& [geometry, point] : cases) {
    EXPECT_EQ(seen(geometry)->GetOrientationPoint(nullptr), point);
    EXPECT_EQ(seen(geometry)->GetOrientation(nullptr), 0);
  }

  QORBaseUnknown_var face = qor::Take(qor::Unknown(new TestFace));
  face->AddDelegatedInterface(plane);
  QORIOrientation_var instance = seen(QORGeometry_var(face));
  EXPECT_EQ(instance->GetOrientation(nullptr), -1);
  EXPECT_EQ(instance->GetOrientationPoint(nullptr), QORMathPoint(1, 0, 5));
  EXPECT_EQ(instance->GetOrientation(qor::CreateSphere(factory, at, 5)), 0) << "an error means no orientation";
}
