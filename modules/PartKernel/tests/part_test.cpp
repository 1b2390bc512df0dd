// Parts: how they are made and updated, and what they answer.
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <memory>

#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIDensity.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/shapes/QORMfFormFeatureExt.h"
#include "PartKernel/tests/forms.h"
#include "features/LifeCycleObject.h"
#include "features/QORIModelEvents.h"
#include "features/QORINewDescendants.h"
#include "features/QORIProperty.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/paths/QORPathElement.h"
#include "features/update/QORSpecCycleError.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIKWFactRetriever.h"
#include "knowledge/QORIParmPublisher.h"
#include "products/QORIProduct.h"
#include "system/environment.h"

// A shape feature that takes another body in.
class TestUnionExt : public QORMfFormFeatureExt {
  QOR_CLASS(TestUnionExt, QORMfFormFeatureExt)

  int Build() override {
    enum { Combined, OfResult };

    BeginBuild(GetImpl());
    QORGeoFactory_var factory = QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer();
    QORISpecObject_var tool = GetAttribute("SecondOperand")->GetSpecObject();
    QORBody_var before;
    QORIShapeInOutAccess_var(GetImpl())->GetBodyIN(before);
    QORIMfProcReport_var report = GetImpl();
    report->CreateProcReport({GetImpl(), tool}, {MfKeyNone, MfKeyNone}, Combined, nullptr);
    report->StoreProcReport(
        qor::CombineBodies(factory, qor::Combination::Add, before, QORIGeometricalElement_var(tool)->GetBodyResult(),
                           report->GetCurrentJournalList()),
        1, OfResult);
    return 0;
  }
};
QOR_REGISTER(TestUnionExt, DataExtension, "Test", "BooleanOperation")
static const qor::CatalogBuilder unions(
    "TestSteps.feat",
    [](const QORIContainer_var& catalog) {
      auto above = FindStartUp("QORISpecObject", "MechanicalFormFeature", "", catalog);
      CreateStartUp("BooleanOperation", "BooleanOperation", "QORISpecObject", catalog, "MechanicalFormFeature", above)
          ->AddAttribute("SecondOperand", tk_specobject, sp_IN);
    },
    1);

// The error that a feature carries and the features that it names.
static std::string ErrorOn(const QORISpecObject_var& feature) {
  QORIUpdateError_var errors = feature;
  if (!errors->TestExistingUpdateError()) return "none";
  QORMfErrUpdate* error = errors->GetUpdateError();
  return error ? error->GetDiagnostic().ToUtf8() + ": " + Names(error->GetSickFeatures()) : "gone";
}

struct WholePart : testing::Test {
  QORIMechanicalRootFactory_var Factory() { return model.container; }

  QORISpecObject_var AddBody(const char* name) { return Factory()->CreateTool(name); }

  // At the end of a body.
  QORISpecObject_var Insert(const QORISpecObject_var& body, const QORISpecObject_var& shape) {
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    QORIPrtProceduralView_var(shape)->InsertInProceduralView(nullptr);
    return shape;
  }

  QORISpecObject_var AddBlock(const QORISpecObject_var& body, const char* name, const std::vector<double>& corners) {
    auto block = model.Make("TestForm", name);
    SetForm(block, corners);
    block->GetAttribute("Polarity")->SetString("PrtAdd");
    return Insert(body, block);
  }

  QORISpecObject_var AddCube(const QORISpecObject_var& body, const char* name, double at = 0) {
    return AddBlock(body, name, {at, 0, 0, at + 10, 10, 10});
  }

  QORISpecObject_var AddUnion(const QORISpecObject_var& body, const char* name, const QORISpecObject_var& tool) {
    auto united = model.Make("BooleanOperation", name);
    united->GetAttribute("SecondOperand")->Refer(tool->GetAttribute("ResultOUT"));
    return Insert(body, united);
  }

  QORIPrtPart_var Face() { return part; }

  // What an update does: the features that were built, and the error that came out.
  std::string Update() {
    Built();
    std::string error = TextOfError<QORMfErrUpdate>([&] { EXPECT_EQ(part->Update(nullptr), 0); });
    return Built() + (error == "no error" ? "" : " ! " + error);
  }

  PartModel model;
  QORISpecObject_var part = model.MakePart("Lever"), mainBody = Face()->GetMainTool();
};

TEST_F(WholePart, IsMadeWithPlanesMainBodyProductAndProperties) {
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Names(Face()->GetReferencePlanes()), "xy-plane yz-plane zx-plane");
  EXPECT_EQ(Children(part), "xy-plane yz-plane zx-plane " + mainBody->GetName().ToUtf8() + " MechanicalPartProperties");
  const QORMathDirection axes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  for (int i = 0; i < 3; ++i) {
    QORMathPlane plane = QORPlane_var(Face()->GetReferencePlanes()[i + 1])->GetMathPlane();
    EXPECT_EQ(plane.GetFirstDirection() * axes[i] + plane.GetSecondDirection() * axes[(i + 1) % 3], 2) << i;
  }
  EXPECT_EQ(Face()->GetCurrentTool(), mainBody);
  EXPECT_EQ(Face()->GetDefaultValuesObject()->GetType(), "DefaultValuesBag");

  QORIProduct_var product = Face()->GetRootProduct();
  ASSERT_TRUE(product);
  EXPECT_EQ(product->GetInstanceName(), "Lever");
  EXPECT_TRUE(product->ContentOf(0) == part);
  EXPECT_TRUE(QORIProperty_var(product)->is_property_defined("IsRoot"));

  QORISpecObject_var properties = Face()->GetPartProperties();
  EXPECT_EQ(Children(properties), "Volume Mass WetArea");
  for (const char* name : {"Volume", "Mass", "WetArea"}) {
    QORICkeParm_var parameter = properties->GetAttribute(name)->GetSpecObject();
    ASSERT_TRUE(parameter) << name;
    EXPECT_EQ(parameter->UserAccess(), 1);
    EXPECT_EQ(parameter->Value()->AsReal(), 0);
  }
  auto makeAnother = [&] { QORIMechanicalRootFactory_var(model.container)->CreatePart("Second", 1, nullptr); };
  EXPECT_EQ(TextOfError<QORMfErrInternalError>(makeAnother), "MechanicalPart already exists ");
}

TEST_F(WholePart, TellsProgramsTheirMistakes) {
  const struct {
    const char* told;
    std::function<void()> mistake;
  } cases[] = {{"Init was called twice", [&] { model.MakePart(); }},
               {"Load the file first, then call Init", [&] { model.document->Load("Lever.QORPart"); }},
               {"does not stand below", [&] { part->Remove(part); }},
               {"Keyword 'Tp' is unknown",
                [&] { QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(part, "Tp", model.container); }}};

  for (auto& [told, mistake] : cases) {
    QORError* error = qor::Guard(mistake);
    EXPECT_NE(error ? error->GetNLSMessage().ToUtf8().find(told) : std::string::npos, std::string::npos) << told;
    Flush(error);
  }
}

TEST_F(WholePart, UpdatesItsBodiesInOrderAndOnlyWhatChanged) {
  auto second = AddBody("Second");
  auto a = AddCube(mainBody, "A"), b = AddCube(mainBody, "B", 10), c = AddCube(second, "C"),
       d = AddCube(second, "D", 5);
  EXPECT_EQ(Update(), "A B C D");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Update(), "");
  SetForm(c, {1, 0, 0, 10, 10, 10});
  EXPECT_FALSE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Update(), "C D");
}

TEST_F(WholePart, TakesInAnotherBodyWithoutACycle) {
  auto tool = AddBody("Tool");
  auto a = AddCube(mainBody, "A"), c = AddCube(tool, "C", 5), u = AddUnion(mainBody, "U", tool),
       d = AddCube(mainBody, "D", 20);
  EXPECT_EQ(Update(), "A C U D");
  EXPECT_EQ(Names(Face()->ListTools()), mainBody->GetName().ToUtf8());
  EXPECT_EQ(QORIMechanicalTool_var(tool)->GetBooleanOperation(), u);
  EXPECT_FALSE(QORIMechanicalTool_var(mainBody)->GetBooleanOperation());

  QORListValQORISpecObject_var elements = Face()->ListGeometricalElements();
  ASSERT_EQ(elements.Size(), 4);  // the planes and what the main body gives out
  EXPECT_EQ(elements[4], mainBody->GetAttribute("ResultOUT")->GetSpecObject());

  auto e = AddCube(tool, "E", 12);  // the operation now depends on that one
  EXPECT_EQ(Update(), "E U D");
  EXPECT_EQ(Update(), "");
}

TEST_F(WholePart, TellsOfACycleOnAllItsMembersAndStaysUsable) {
  const std::string text = "The feature takes part in an update cycle.";
  auto inner = model.MakeStep("Inner"), first = model.MakeStep("First", {inner}),
       second = model.MakeStep("Second", {first}), other = model.MakeStep("Other");
  for (auto& step : {other, second, first, inner}) Append(part, step);
  EXPECT_EQ(Update(), "Other Inner First Second");
  auto inputs = At(inner)->GetKey("Inputs");
  At(inner)->SetSpecObject(inputs, second);
  other->MarkForRebuild();
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(Update(), (round ? "" : "Other") + (" ! " + text));
    EXPECT_EQ(ErrorOn(first), text + ": ");
    EXPECT_EQ(ErrorOn(second), text + ": First");
    EXPECT_EQ(ErrorOn(part), text + ": Second");
    EXPECT_EQ(ErrorOn(inner), "none");
  }
  At(inner)->SetSpecObject(inputs, part, 1);
  EXPECT_EQ(Update(), " ! " + text);
  EXPECT_EQ(ErrorOn(part), text + ": First Second");

  At(inner)->RemovePosition(inputs, 1);
  EXPECT_EQ(Update(), "Inner First Second");
  for (auto& feature : {part, first, second}) EXPECT_EQ(ErrorOn(feature), "none");
}

// The update stops at a feature that fails. Whoever switches it off gets everything else.
TEST_F(WholePart, TellsOfAFailureUpToTheTop) {
  auto second = AddBody("Second");
  AddCube(mainBody, "A");
  auto broken = AddCube(mainBody, "Broken", 5);
  AddCube(mainBody, "B", 10);
  auto c = AddCube(second, "C");
  for (const char* built : {"A Broken", "Broken"}) {
    EXPECT_EQ(Update(), std::string(built) + " ! it broke");
    EXPECT_EQ(ErrorOn(broken), "it broke: ");
    EXPECT_EQ(ErrorOn(mainBody), "it broke: Broken");
    EXPECT_EQ(ErrorOn(part), "it broke: " + mainBody->GetName().ToUtf8());
    EXPECT_FALSE(part->IsUpToDate(nullptr));
  }
  EXPECT_EQ(second->Update(nullptr), 0);
  EXPECT_EQ(Built(), "C");

  QORIMechanicalProperties_var(broken)->InActivate();
  EXPECT_EQ(Update(), "B");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(ErrorOn(part) + ErrorOn(mainBody), "nonenone");
  QORIMechanicalProperties_var(broken)->Activate();
  broken->SetName("Mended");
  EXPECT_EQ(Update(), "Mended B");
  EXPECT_EQ(ErrorOn(broken), "none");
}

// --- What the update goes through before the features ---

// A part whose constraints are solved by the test.
class TestBlocExt : public qor::Answers<qor::Object, QORIBloc> {
  QOR_CLASS(TestBlocExt, QORBaseUnknown)

  int Solve(QORIDomain_var) override {
    solve();
    return 0;
  }

  static inline std::function<void()> solve;

 private:
  using Objects = QORListValQORBaseUnknown_var;

  void AddCst(QORICst_var) override {}

  Objects ListCsts() override { return {}; }

  Objects ListInternalCsts() override { return {}; }

  Objects ListExternalCsts(Objects&, QORBaseUnknown_var) override { return {}; }

  QORBlocFix IsFixed() override { return Unfixed; }

  void SetFixed(QORBlocFix) override {}

  QORBlocRigid IsRigid() override { return QORBlocRigid_NotRigid; }

  void SetRigid(QORBlocRigid) override {}

  void AddBloc(QORIBloc_var) override {}

  Objects ListBlocs() override { return {}; }

  Objects ListInternalBlocs() override { return {}; }

  QORIBloc_var GetFatherBloc() override { return nullptr; }

  Objects ListFatherBlocs() override { return {}; }

  void UnsetFatherBloc() override {}

  int Solve(QORListValQORICst_var&, QORIDomain_var) override { return 0; }

  void ListConnectedCsts(Objects&, Objects&) const override {}

  void ListConnectedDrivingCsts(Objects&, Objects&) const override {}

  Objects GetCstsOnElement(Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(int, Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(const QORUnicodeString&, Objects&, const QORBaseUnknown_var&) override { return {}; }

  Objects GetCstsOnElement(const QORUnicodeString&, int, Objects&, const QORBaseUnknown_var&) override { return {}; }
};
QOR_REGISTER(TestBlocExt, DataExtension, "Test", "TestBlocPart")
QOR_ANSWERS(TestBlocExt, QORIBloc)
static const qor::CatalogBuilder blocPart(
    "TestSteps.feat",
    [](const QORIContainer_var& catalog) {
      auto above = FindStartUp("QORISpecObject", "MechanicalPart", "", catalog);
      CreateStartUp("TestBlocPart", "TestBlocPart", "QORISpecObject", catalog, "MechanicalPart", above);
    },
    1);

TEST(PartUpdate, ExplainsFailuresOfItsConstraints) {
  PartModel model;
  auto part = model.Make("TestBlocPart", "Part"), first = model.MakeStep("First"), second = model.MakeStep("Second"),
       inner = model.MakeStep("Inner");
  for (auto& step : {first, second, inner}) Append(part, step);
  auto failure = [](const QORISpecObject_var& feature) {
    auto* error = new QORMfErrUpdate;
    error->SetDiagnostic(1, "unsolved");
    error->SetAssociatedFeature(feature);
    return error;
  };
  auto cycle = [&] {
    auto* error = new QORSpecCycleError(first);
    for (auto& member : {inner, second, first}) error->Pass(member);
    return error;
  };

  struct {
    std::function<QORError*()> raise;
    const char *error, *onPart, *onFirst;
  } cases[] = {
      {[&] { return failure(first); }, "QORMfErrUpdate Part unsolved", "unsolved: First", "none"},
      {[&] { return failure(part); }, "QORMfErrUpdate Part unsolved", "none", "none"},
      {[&] { return cycle(); }, "QORMfErrUpdateCycle Part The feature takes part in an update cycle.",
       "The feature takes part in an update cycle.: Second First", "The feature takes part in an update cycle.: "},
      {[&] { return new QORMfErrOutOfRange("far"); }, "QORMfErrOutOfRange", "none",
       "The feature takes part in an update cycle.: "},
  };

  for (auto& [raise, text, onPart, onFirst] : cases) {
    TestBlocExt::solve = [&] { qor::Raise(raise()); };
    QORError* error = qor::Guard([&] { part->Update(nullptr); });
    auto* update = dynamic_cast<QORMfErrUpdate*>(error);
    std::string found = error ? error->IsA() : "none";
    if (update)
      found += " " + update->GetAssociatedFeature()->GetName().ToUtf8() + " " + update->GetDiagnostic().ToUtf8();
    EXPECT_EQ(found, text);
    Flush(error);
    EXPECT_EQ(ErrorOn(part), onPart) << text;
    EXPECT_EQ(ErrorOn(first), onFirst) << text;
    EXPECT_EQ(Built(), "");
  }

  // Starts anew when a step asks for it and the environment allows it.
  int rounds = 0;
  TestBlocExt::solve = [&] {
    if (++rounds < 3) qor::Raise(new QORMfErrRelaunchUpdate);
  };
  TextOfError<QORMfErrRelaunchUpdate>([&] { part->Update(nullptr); });
  EXPECT_EQ(rounds, 1);
  QORPutEnv("RELAUNCH_UPDATE=1");
  EXPECT_EQ(part->Update(nullptr), 0);
  QORPutEnv("RELAUNCH_UPDATE=");
  EXPECT_EQ(rounds, 3);
  EXPECT_EQ(Built(), "First Second Inner");
}

// --- Mass ---

class TestSteel : public qor::Answers<qor::Object, QORIDensity> {
  QOR_CLASS(TestSteel, QORBaseUnknown)

  double GetDensity() override { return 7800; }
};
QOR_REGISTER(TestSteel, Implementation, "Test")
QOR_ANSWERS(TestSteel, QORIDensity)

TEST_F(WholePart, KnowsItsMass) {
  // Two blocks: 20 x 40 x 60 at the origin and 30 x 10 x 10 beside it.
  struct Block {
    double low[3], size[3];
  } blocks[] = {{{0, 0, 0}, {20, 40, 60}}, {{20, 0, 0}, {30, 10, 10}}};

  double volume = 0, centre[3] = {}, inertia[3][3] = {};
  for (auto& [low, size] : blocks) {
    double own = size[0] * size[1] * size[2] * 1e-9;
    volume += own;
    for (int i = 0; i < 3; ++i) centre[i] += own * (low[i] + size[i] / 2) * 1e-3;
  }
  for (double& value : centre) value /= volume;
  for (auto& [low, size] : blocks) {
    double own = size[0] * size[1] * size[2] * 1e-9, away[3], square[3], distance = 0, sum = 0;
    for (int i = 0; i < 3; ++i) {
      away[i] = (low[i] + size[i] / 2) * 1e-3 - centre[i];
      square[i] = size[i] * size[i] * 1e-6 / 12;
      distance += away[i] * away[i];
      sum += square[i];
    }
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j)
        inertia[i][j] += own * ((i == j ? sum - square[i] + distance : 0) - away[i] * away[j]);
  }

  QORIMechanicalPartProperties_var properties = Face()->GetPartProperties();
  double x = 7, y = 7, z = 7;
  properties->GetCenterOfGravity(&x, &y, &z);
  EXPECT_EQ(x + y + z, 21);  // nothing there yet
  EXPECT_EQ(properties->GetVolume(), 0);
  for (auto& [low, size] : blocks)
    AddBlock(mainBody, "", {low[0], low[1], low[2], low[0] + size[0], low[1] + size[1], low[2] + size[2]});
  Update();

  auto near = [](double found, double expected, double scale) { EXPECT_NEAR(found / scale, expected / scale, 1e-9); };
  near(properties->GetVolume(), volume, volume);
  near(properties->GetWetArea(), 0.01, 0.01);
  properties->GetCenterOfGravity(&x, &y, &z);
  for (int i = 0; i < 3; ++i) near((double[]){x, y, z}[i], centre[i], 0.01);
  std::unique_ptr<QORRawColldouble> matrix(properties->GetInertiaMatrix());
  ASSERT_EQ(matrix->Size(), 9);
  for (int i = 0; i < 9; ++i) near((*matrix)[i + 1], inertia[i % 3][i / 3], inertia[0][0]);
  EXPECT_EQ(properties->GetMass(), 0);

  QORBaseUnknown_var steel = qor::Take(qor::Unknown(new TestSteel));
  part->AddDelegatedInterface(steel);
  near(properties->GetMass(), volume * 7800, volume * 7800);
  EXPECT_EQ(properties->GetDensityValue(), 7800);
  properties->SetDensity(1);
  EXPECT_EQ(properties->GetDensity(), 7800);
  EXPECT_TRUE(part->IsUpToDate(nullptr));

  auto second = AddBody("Second");
  AddCube(second, "Cube");
  Update();
  near(properties->GetVolume(), volume, volume);
  QORIPrtManagement_var(part)->SetMainTool(second);
  near(properties->GetVolume(), 1e-6, 1e-6);
}

// --- Documents ---

TEST_F(WholePart, IsUpToDateAfterLoading) {
  auto second = AddBody("Second");
  AddCube(second, "C", 5);
  AddCube(mainBody, "A");
  AddUnion(mainBody, "U", second);
  EXPECT_EQ(Update(), "A C U");
  std::string children = Children(part);
  model.SaveAndLoad();
  part = model.Find("Lever");
  mainBody = Face()->GetMainTool();
  EXPECT_EQ(Children(part), children);
  EXPECT_TRUE(part->IsUpToDate(nullptr));
  EXPECT_EQ(Update(), "");
  EXPECT_EQ(Names(Face()->GetReferencePlanes()), "xy-plane yz-plane zx-plane");
  EXPECT_TRUE(Face()->GetRootProduct());
  EXPECT_NEAR(QORIMechanicalPartProperties_var(Face()->GetPartProperties())->GetVolume(), 1.5e-6, 1e-15);
  model.Find("C")->MarkForRebuild();
  EXPECT_EQ(Update(), "C U");
}

TEST_F(WholePart, ComesBackByUndo) {
  AddCube(mainBody, "A");
  Update();
  std::string before = Children(part);
  auto& journal = features::Journal::Get();
  auto volume = [&] { return QORMassProperties3D(Face()->GetMainToolBody()).volume(); };
  int step = journal.Begin();
  auto second = AddBody("Second");
  AddCube(second, "C", 5);
  AddUnion(mainBody, "U", second);
  EXPECT_EQ(Update(), "C U");
  journal.Commit();
  for (int round = 0; round < 2; ++round) {
    EXPECT_NEAR(volume(), 1500, 1e-6);
    journal.Undo(step, step);
    EXPECT_EQ(Children(part), before);
    EXPECT_EQ(Update(), "");
    EXPECT_NEAR(volume(), 1000, 1e-6);
    journal.Redo(step, step);
    EXPECT_EQ(Update(), "");
  }
}

// The update follows the step in which the feature broke, by itself.
TEST_F(WholePart, TakesItsErrorsBackByUndo) {
  auto cube = AddCube(mainBody, "A");
  Update();
  auto& journal = features::Journal::Get();
  int broken = journal.Begin();
  cube->SetName("Broken");
  cube->MarkForRebuild();
  journal.Commit();
  EXPECT_EQ(Update(), "Broken ! it broke");
  int mended = journal.Begin();
  cube->SetName("Mended");
  cube->MarkForRebuild();
  journal.Commit();
  EXPECT_EQ(Update(), "Mended");
  auto errors = [&] { return ErrorOn(cube) + ", " + ErrorOn(mainBody) + ", " + ErrorOn(part); };
  EXPECT_EQ(errors(), "none, none, none");
  for (int round = 0; round < 2; ++round) {
    journal.Undo(mended, mended);
    EXPECT_EQ(errors(), "it broke: , it broke: Broken, it broke: " + mainBody->GetName().ToUtf8());
    journal.Undo(broken, broken);
    EXPECT_EQ(errors(), "none, none, none");
    journal.Redo(broken, broken);
    EXPECT_EQ(errors(), "it broke: , it broke: Broken, it broke: " + mainBody->GetName().ToUtf8());
    journal.Redo(mended, mended);
    EXPECT_EQ(errors(), "none, none, none");
  }
  journal.Undo(broken, broken);  // alone, when the later step belongs to another window
  journal.Redo(broken, broken);
  EXPECT_EQ(errors(), "none, none, none");
  journal.Undo(broken, broken);
  journal.Undo(mended, mended);
  EXPECT_EQ(errors(), "none, none, none");
  journal.Redo(broken, broken);
  EXPECT_EQ(errors(), "it broke: , it broke: Broken, it broke: " + mainBody->GetName().ToUtf8());
  journal.Redo(mended, mended);
  EXPECT_EQ(errors(), "none, none, none");
}

// --- Bodies, sets and children ---

TEST_F(WholePart, PlacesBodiesAndSets) {
  auto body = AddBody("Body");
  EXPECT_EQ(Face()->GetCurrentFeature(), body);
  auto cube = AddCube(body, "Cube");
  std::string start = "xy-plane yz-plane zx-plane " + mainBody->GetName().ToUtf8() + " MechanicalPartProperties ";
  auto set = Factory()->CreateHSXToolAfter("Set", body);
  EXPECT_EQ(set->GetType(), "HSXTool");
  EXPECT_EQ(Face()->GetCurrentFeature(), cube);
  auto next = Factory()->CreateToolAfter("Next", body);
  EXPECT_EQ(Face()->GetCurrentTool(), next);
  Factory()->InsertHSXTool("Last", part, 0);
  EXPECT_EQ(Children(part), start + "Body Next Set Last");
  Factory()->InsertHSXTool("Inside", body, 1);
  Factory()->InsertTool("Nested", body, 0);
  Factory()->CreateHSXToolAfter("Beside", cube);
  EXPECT_EQ(Children(body), "Cube Beside Inside Nested");
  QORListValQORISpecObject_var tools;
  QORIBasicTool_var(body)->ListBasicTools(tools);
  EXPECT_EQ(Names(tools), "Beside Inside Nested");

  QORIPrtManagement_var management = part;
  management->SetBodyForExternalReferences(next);

  struct {
    const char* text;
    std::function<void()> work;
  } refusals[] = {
      {"No destination", [&] { Factory()->InsertTool("", nullptr, 0); }},
      {"No destination", [&] { Factory()->CreateToolAfter("", nullptr); }},
      {"Invalid destination", [&] { Factory()->CreateHSXToolAfter("", next); }},
      {"No father", [&] { Factory()->CreateHSXToolAfter("", part); }},
      {"PrtTool can not aggregate an instance of PrtTool ", [&] { Factory()->CreateToolAfter("", cube); }},
      {"Destination undefined", [&] { Factory()->CreateOpenFeature("", set, nullptr); }},
      {"Body for External References already exist ", [&] { management->SetBodyForExternalReferences(body); }},
  };

  for (auto& [text, work] : refusals) EXPECT_EQ(TextOfError<QORMfErrInternalError>(work), text);
  EXPECT_EQ(Face()->GetBodyForExternalReferences(), next);

  management->SetCurrentFeature(cube);
  LifeCycleObject_var(body)->remove(0);
  EXPECT_EQ(Face()->GetCurrentFeature(), mainBody) << "work goes on there when a body goes with what was worked on";
}

TEST_F(WholePart, KeepsChildrenInFamilies) {
  auto set = Factory()->InsertHSXTool("Set", part, 0);
  set->AddAttribute("Only", tk_component, sp_IN);
  QORINewDescendants_var children = set;
  QORISpecObject_var steps[6];
  for (int i = 0; i < 6; ++i) steps[i] = model.MakeStep(std::string(1, char('A' + i)).c_str());
  auto internalError = [](auto&& work) { return TextOfError<QORMfErrInternalError>(work); };
  children->AppendChildInFamily(steps[0], "Only");
  EXPECT_EQ(internalError([&] { children->PrependChildInFamily(steps[1], "Only"); }),
            "another child has already the unique role in ");
  EXPECT_EQ(internalError([&] { children->InsertChildInFamily(steps[1], 2, "Only"); }),
            "another child has already the unique role in family ");
  for (int i = 1; i < 4; ++i) children->AppendChild(steps[i]);
  children->InsertChild(steps[4], 1);  // that place is for PrependChild
  children->InsertChild(steps[4], 3);
  children->AppendChildInFamily(steps[5], "More");
  EXPECT_EQ(Children(set), "B C E D A F");
  EXPECT_EQ(set->GetAttribute("More")->GetQuality(), sp_IN);
  EXPECT_EQ(children->GetFamilyOfChild(steps[0]), "Only");

  auto stranger = model.MakeStep("Stranger");
  EXPECT_EQ(internalError([&] { children->GetFamilyOfChild(stranger); }), "Invalid role for the child ");
  Append(part, stranger);
  EXPECT_EQ(internalError([&] { children->GetFamilyOfChild(stranger); }), "the object has a role in another family ");
  EXPECT_EQ(internalError([&] { children->RemoveChild(stranger); }),
            "the feature does not belong to the current family");
  children->ChangeFamily(steps[1], "More");
  children->MoveChild(steps[2], 3);
  children->RemoveChild(steps[4]);
  EXPECT_EQ(Children(set), "D C A F B");
}

TEST_F(WholePart, GivesOutWhatItsCurrentFeatureMade) {
  auto a = AddCube(mainBody, "A"), b = AddCube(mainBody, "B", 5);
  auto sketch = model.MakeStep("Sketch");
  QORIDescendants_var(mainBody)->InsertChild(sketch, 2);
  QORIPrtManagement_var management = part;
  QORIPrtSolidManagement_var solid = part;

  struct {
    QORISpecObject_var current, tool, owner;
  } cases[] = {{a, mainBody, a},
               {b, mainBody, b},
               {sketch, mainBody, b},
               {mainBody, mainBody, b},
               {Face()->GetReferencePlanes()[1], nullptr, nullptr}};

  for (auto& [current, tool, owner] : cases) {
    management->SetCurrentFeature(current);
    EXPECT_EQ(Face()->GetCurrentTool(), tool) << current->GetName();
    QORISpecAttribute_var result = solid->GetResultAttribute();
    EXPECT_EQ(result ? result->GetOwner() : nullptr, owner) << current->GetName();
  }
  management->SetCurrentFeature(nullptr);
  EXPECT_EQ(Face()->GetCurrentFeature(), Face()->GetReferencePlanes()[1]);

  QORIMechanicalTool_var body = mainBody;
  EXPECT_EQ(body->GetFirstShapeFeature(), a);
  EXPECT_EQ(body->GetLastValidShapeFeature(), b);
  QORIMechanicalProperties_var(b)->InActivate();
  EXPECT_EQ(body->GetLastValidShapeFeature(), a);
  a->SetName("Broken");
  Update();
  EXPECT_EQ(body->GetLastValidShapeFeature(), a);  // an invalid one rather than none

  for (auto& [removed, left] : {std::pair{b, a}, {a, QORISpecObject_var()}}) {
    QORIDescendants_var(mainBody)->RemoveChild(removed);
    QORISpecAttribute_var output = mainBody->GetAttribute("ResultOUT")->GetReferred();
    EXPECT_EQ(output ? output->GetOwner() : nullptr, left);
  }
}

TEST_F(WholePart, IsSearched) {
  auto cube = AddCube(mainBody, "Cube");
  auto set = Factory()->InsertHSXTool("Set", mainBody, 0);
  auto plane = Face()->GetReferencePlanes()[1];
  for (auto& feature : {cube, set, plane}) {
    QORListValQORISpecObject_var found;
    QORIMechanicalFeature_var(part)->SearchByName(feature->GetName(), found);
    EXPECT_EQ(Names(found), feature->GetName().ToUtf8());
  }

  QORListValQORISpecObject_var published;
  QORIParmPublisher_var(mainBody)->GetAllChildren("QORISpecObject", published);
  EXPECT_EQ(published[1], cube);  // before what it made
  EXPECT_GT(published.Size(), 2);
  EXPECT_EQ(published[published.Size()], set);
  QORListValQORBaseUnknown_var facts;
  QORIKWFactRetriever_var(mainBody)->RetrieveFacts([](const QORBaseUnknown_var&, void*) { return 1; }, nullptr, facts);
  ASSERT_EQ(facts.Size(), published.Size());
  for (int i = 1; i <= facts.Size(); ++i) EXPECT_TRUE(facts[i] == published[facts.Size() + 1 - i]) << i;
}

TEST_F(WholePart, KnowsTheEndsOfAConstruction) {
  auto set = Factory()->InsertHSXTool("Set", part, 0);
  auto point = model.Make("Point", "Point"), line = model.Make("Line", "Line"), alone = model.Make("Line", "Alone");
  for (auto& element : {point, line, alone, model.MakeStep("Step")}) Append(set, element);
  line->AddAttribute("Start", tk_specobject, sp_IN)->SetSpecObject(point);
  QORListValQORISpecObject_var roots, leaves;
  EXPECT_EQ(QORIHSXTool_var(set)->ListRootElements(roots) + QORIHSXTool_var(set)->ListLeafElements(leaves), 0);
  EXPECT_EQ(Names(roots) + " | " + Names(leaves), "Point Alone | Line Alone");

  QORIMechanicalCCP_var rules = set;
  QORPathElement ofPart(part), ofBody(mainBody);
  EXPECT_EQ(rules->IsElementValidForPaste(nullptr), 1);
  EXPECT_EQ(rules->IsElementValidForPaste(&ofPart), 1);
  EXPECT_EQ(rules->IsElementValidForPaste(&ofBody), 0);
}

// --- Notices ---

// As displays hear of it.
TEST_F(WholePart, TellsWhatChanges) {
  std::string told;
  auto listen = [&](const char*, void*, QORNotification* notice, void*, long) {
    told += std::string(notice->IsA()) + " ";
  };
  qor::Subscribe(part->GetImpl(), QORIModelEvents_var(part)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                 listen, nullptr);
  auto body = AddBody("Body");
  auto set = Factory()->InsertHSXTool("Set", part, 0);
  QORIDescendants_var(part)->RemoveChild(set);
  QORIDescendants_var(part)->AppendChild(part);  // refused
  EXPECT_EQ(told,
            "QORCreate QORMuiAppend QORMuiModifySolid QORMuiModifySolid "  // the old and the new current feature
            "QORCreate QORMuiAppend QORMuiRemove ");
}
