// Shape features in a body: what is built when, and what becomes of those that people switch off or that fail.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "NumKit/QORMathPoint.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/tests/forms.h"
#include "features/journal/Journal.h"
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

  activity->Activate();
  ExpectUpdate("Post Hole", whole);
  EXPECT_EQ(FaceNames(), names);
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
  for (int i = 0; i < 2; ++i) QORIMfActivityRestore_var(post)->RestoreActivitySubscription();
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
    EXPECT_EQ(TextOfError<QORMfErrUpdate>([&] { model.body->Update(nullptr); }), "");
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
