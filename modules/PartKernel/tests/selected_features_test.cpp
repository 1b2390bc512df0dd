// Features made from the cells of a solid, a sheet and a wire, and what is asked about features and their history.
#include <gtest/gtest.h>

#include <set>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathVector.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/tests/forms.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORDomain.h"
#include "geometry/QORFace.h"
#include "geometry/QORTopBodyTools.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORNamingReference.h"

using Utils = QORMfBRepUtils;
using Services = QORMfTopoServices;

namespace {
struct SelectedFeatures : testing::Test, BodyModel {
  QORISpecObject_var block = Add("Block", {0, 0, 0, 100, 60, 40});
  QORISpecObject_var pocket = Cut("Pocket", {30, -5, 20, 70, 30, 45});

  SelectedFeatures() { part->Update(nullptr); }

  QORISpecObject_var Result() { return QORIPrtPart_var(part)->GetMainToolResult(); }

  QORIMfBRepFactory_var Factory() { return container; }

  QORISpecObject_var MakeElement(int dimension, int count) {  // on the first cells of the solid
    QORListPtrQORCell cells;
    for (const QORCell_var& cell : Utils::GetElementBody(Result())->cells(dimension))
      if (cells.Size() < count) cells.Append(cell);
    QORBody_var body;
    QORTopBodyTools::BuildBody(Geometry(), cells, {}, body);
    QORISpecObject_var element = Make("GeometricalElement3D");
    QORIMfScopeAccess_var(element)->CreateScopeAndNodes(body);
    return element;
  }

  static std::vector<QORIBRepAccess_var> SelectAll(const QORISpecObject_var& element) {
    std::vector<QORIBRepAccess_var> selections;
    QORBrpScope* scope = Utils::GetScope(element);
    QORBody_var body = Utils::GetBodyOfScope(scope);
    for (const QORCell_var& cell : body->cells(-1))
      if (cell->GetDimension() < 3)
        selections.push_back(Utils::GetBRepAccess(cell, scope, Services::GetBRepAccessElementType(cell, body)));
    return selections;
  }
};

std::string TypeOf(const QORISpecObject_var& feature) { return feature ? feature->GetType().ToUtf8() : ""; }

QORCell_var CellOf(const QORIMfBRep_var& brep) {
  QORListPtrQORCell cells = brep->ListCells(nullptr);
  return cells.Size() == 1 ? qor::Take(cells[1]) : nullptr;
}
}  // namespace

TEST_F(SelectedFeatures, AreOfTheKindThatGoesWithTheCell) {
  const struct {
    const char *functional, *relimited, *border, *wire;
  } kinds[] = {{"FeatureFSUR", "FeatureRSUR", "", ""},
               {"FeatureFEDGE", "FeatureREDGE", "", ""},
               {"FeatureFVERTEX", "FeatureFVERTEX", "", ""},
               {"FeatureBORDERREDGE", "FeatureBORDERREDGE", "FeatureBORDERREDGE", ""},
               {"FeatureBORDERFVERTEX", "FeatureBORDERFVERTEX", "FeatureBORDERFVERTEX", ""},
               {"FeatureWIREREDGE", "FeatureWIREREDGE", "", "FeatureWIREREDGE"},
               {"FeatureWIREFVERTEX", "FeatureWIREFVERTEX", "", "FeatureWIREFVERTEX"}};

  std::set<int> types;
  for (auto& element : {Result(), MakeElement(2, 2), MakeElement(1, 3)})
    for (const QORIBRepAccess_var& selection : SelectAll(element)) {
      ASSERT_TRUE(selection);
      int type = selection->GetBRepElementType();
      SCOPED_TRACE(type);
      types.insert(type);
      QORIFeaturize_var make = selection;
      QORISpecObject_var made[] = {make->FeaturizeF(), make->FeaturizeR(), make->FeaturizeBorder(),
                                   make->FeaturizeWire()};
      const char* expected[] = {kinds[type].functional, kinds[type].relimited, kinds[type].border, kinds[type].wire};
      for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(TypeOf(made[i]), expected[i]);
        if (!made[i]) continue;
        EXPECT_EQ(made[i]->Update(nullptr), 0);
        QORIMfBRep_var brep = made[i];
        EXPECT_TRUE(brep->IsSameBRep(selection)) << expected[i];
        // A functional feature answers with the cell as it was made first.
        bool isTrimmed = CellOf(brep) != selection->GetSelectingCell();
        EXPECT_TRUE(!isTrimmed || (type < 3 && brep->GetBRepType() == 0)) << expected[i];
      }

      // A feature of that kind is there now; only on demand it becomes another one.
      make = made[0];
      EXPECT_TRUE(make->FeaturizeF() == made[0]);
      QORISpecObject_var duplicate = make->FeaturizeF(MfDuplicateFeature);
      EXPECT_TRUE(duplicate && duplicate != made[0]);
      EXPECT_EQ(TypeOf(duplicate), expected[0]);
      EXPECT_TRUE(CellOf(duplicate) == CellOf(made[0]));
    }
  EXPECT_EQ(types, (std::set{0, 1, 2, 3, 4, 5, 6}));
}

TEST_F(SelectedFeatures, AreMadeAsTheFlagsSay) {
  QORIBRepAccess_var wall;
  for (const QORIBRepAccess_var& selection : SelectAll(Result()))
    if (selection->GetBRepElementType() == 0 && selection->GetReferenceInitialFeature() == pocket) wall = selection;
  ASSERT_TRUE(wall);
  auto initial = wall->GetInitialFeature();

  const struct {
    unsigned long flags;
    int bodyMode, withoutBuildError;
    QORISpecObject_var functionalSupport, relimitedSupport;
  } cases[] = {{0, 0, 1, initial, Result()},
               {MfPermanentBody | MfWithBuildError, 1, 0, initial, Result()},
               {MfWithBuildError | MfWithoutBuildError | MfSelectingFeatureSupport, 0, 1, Result(), Result()},
               {MfInitialFeatureSupport, 0, 1, initial, Utils::GetResultFeature(initial)}};

  for (auto& [flags, bodyMode, withoutBuildError, functionalSupport, relimitedSupport] : cases) {
    QORIMfBRep_var functional = Factory()->CreateFsur(wall, flags, nullptr),
                   relimited = Factory()->CreateRsur(wall, flags, nullptr);
    EXPECT_EQ(functional->GetBodyMode(), bodyMode) << flags;
    EXPECT_EQ(QORIMfBRepPriv_var(functional)->GetBuildErrorMode(), withoutBuildError) << flags;
    EXPECT_TRUE(functional->GetSupport() == functionalSupport) << flags;
    EXPECT_TRUE(relimited->GetSupport() == relimitedSupport) << flags;
  }
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { Factory()->CreateFsur(nullptr, 0, nullptr); }), "!!brep");
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { Utils::GetRelimitedSupport(wall, Geometry(), 0); }),
            "support not recognized ");
}

TEST_F(SelectedFeatures, KnowWhichSideTheirMaterialIsOn) {
  int count = 0;
  for (const QORIBRepAccess_var& selection : SelectAll(Result())) {
    QORFace_var face = selection->GetSelectingCell();
    if (!face) continue;
    ++count;
    QORISpecObject_var feature = Factory()->CreateRsur(selection, 0, nullptr);
    int orientation = Utils::GetSurfaceOrientation(feature, nullptr);
    QORMathPoint beside = Utils::GetSurfaceCenter(feature, nullptr) +
                          QORMathVector(Services::GetPlane(face).GetNormal()) * (orientation * 0.1);
    auto within = [&](QORMathPoint low, QORMathPoint high) {
      return low.GetX() < beside.GetX() && beside.GetX() < high.GetX() && low.GetY() < beside.GetY() &&
             beside.GetY() < high.GetY() && low.GetZ() < beside.GetZ() && beside.GetZ() < high.GetZ();
    };
    EXPECT_TRUE(!within({0, 0, 0}, {100, 60, 40}) || within({30, -5, 20}, {70, 30, 45}));
    EXPECT_EQ(Utils::GetSurfaceOrientation(feature, Utils::GetElementBody(Result())), orientation);
    EXPECT_TRUE(Utils::GetFaceOfFeature(feature) == face);
  }
  EXPECT_EQ(count, 10);
}

// A feature with a permanent body names that body's cells, so that they can be selected in turn.
TEST_F(SelectedFeatures, HaveBodiesOfTheirOwn) {
  for (const QORIBRepAccess_var& selection : SelectAll(Result())) {
    QORISpecObject_var feature = QORIFeaturize_var(selection)->FeaturizeR(MfPermanentBody);
    ASSERT_EQ(feature->Update(nullptr), 0);
    QORBrpScope* scope = Utils::GetFeatureScope(feature, nullptr);
    ASSERT_TRUE(scope);
    EXPECT_EQ(Utils::GetBodyOfScope(scope)->cells(selection->GetCellDimension()).Size(), 1);
    EXPECT_EQ(scope->Size(), QORMfGetGNCells(Utils::GetBodyOfScope(scope)).Size());
    EXPECT_TRUE(QORMfFindFeature(scope) == feature);
    for (int i = 1; i <= scope->Size(); ++i) {
      QORCell_var cell = scope->GetNode(i)->GetAssociatedObject(1);
      int type = Services::GetBRepAccessElementType(cell, Utils::GetBodyOfScope(scope));
      EXPECT_TRUE(Utils::GetBRepAccess(cell, scope, type)) << type;
    }
  }
}

TEST_F(SelectedFeatures, AreMadeOfPlainCells) {
  QORBody_var solid = Utils::GetElementBody(Result());
  for (const QORCell_var& cell : solid->cells(-1)) {
    if (cell->GetDimension() == 3) continue;
    QORIMfBRep_var functional = QORMfFeaturizeF(cell, solid, container),
                   relimited = QORMfFeaturizeR(cell, solid, container);
    EXPECT_TRUE(functional && relimited);
    if (cell->GetDimension()) {
      EXPECT_TRUE(CellOf(relimited) == cell);
    }
  }
  QORFace_var face = solid->cells(2).Next();
  for (const QORCell_var& edge : face->boundary()) {
    Services::Cells faces = Services::GetBoundedCells({edge}, solid);
    QORIMfBRep_var between = QORMfFeaturizeFedge(faces[1], faces[2], container, nullptr);
    EXPECT_TRUE(between && between->IsSameBRep(QORBaseUnknown_var(QORMfFeaturizeF(edge, solid, container))));
  }
  EXPECT_TRUE(
      QORMfFeaturizeFsur(face, container)->IsSameBRep(QORBaseUnknown_var(QORMfFeaturizeF(face, solid, container))));
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { QORMfFeaturizeF(face, nullptr, container); }), "Body != NULL_var");
}

// An edge can also stand for all places where two shapes intersect. Read back from a log it does so where it did.
TEST_F(SelectedFeatures, StandForIntersectionsOfShapes) {
  constexpr int OnRim = 6;  // the pocket is open at the top and in front
  auto countCells = [](const QORIMfBRep_var& brep) {
    QORListPtrQORCell cells = brep->ListCells(nullptr);
    for (QORCell* cell : cells) cell->Release();
    return cells.Size();
  };
  int count = 0;
  for (const QORIBRepAccess_var& selection : SelectAll(Result())) {
    QORISpecObject_var made = QORIFeaturize_var(selection)->FeaturizeIntersection();
    if (!made) continue;
    ++count;
    QORISpecObject_var duplicate = QORIFeaturize_var(made)->FeaturizeIntersection(MfDuplicateFeature);
    for (const QORISpecObject_var& feature : {made, duplicate}) {
      QORIMfBRep_var brep = feature;
      EXPECT_TRUE(brep->IsIntersectionBRep());
      ASSERT_EQ(feature->Update(nullptr), 0);
      EXPECT_EQ(countCells(brep), OnRim);
    }
  }
  EXPECT_EQ(count, OnRim);

  Cut("Slot", {45, -5, -5, 55, 65, 45});
  part->Update(nullptr);
  for (const QORIBRepAccess_var& selection : SelectAll(Result())) {
    QORIMfBRep_var made = QORIFeaturize_var(selection)->FeaturizeIntersection();
    if (!made) continue;
    QORNamingReference* reference = made->GetNamingReference();
    QORIMfBRep_var again = Factory()->CreateBRepFromNamingReference(reference, made->GetSupport());
    reference->Release();
    EXPECT_TRUE(again->IsSameBRep(made));
    EXPECT_EQ(countCells(again), countCells(made));
  }
}

TEST_F(SelectedFeatures, AreMadeAgainFromWhatLogsKeep) {
  for (auto& element : {Result(), MakeElement(2, 2), MakeElement(1, 3)})
    for (const QORIBRepAccess_var& selection : SelectAll(element))
      for (QORIMfBRep_var feature :
           {QORIFeaturize_var(selection)->FeaturizeF(), QORIFeaturize_var(selection)->FeaturizeR()}) {
        std::string type = TypeOf(feature);
        auto* reference = feature->GetNamingReference();
        ASSERT_TRUE(reference) << type;
        QORIMfBRep_var again = Factory()->CreateBRepFromNamingReference(reference, feature->GetSupport());
        reference->Release();
        EXPECT_EQ(TypeOf(again), type);
        EXPECT_TRUE(again != feature && again->IsSameBRep(feature)) << type;
        EXPECT_TRUE(again->GetSupport() == feature->GetSupport()) << type;
        EXPECT_TRUE(CellOf(again) == CellOf(feature)) << type;
      }
}

TEST_F(SelectedFeatures, TurnIntoOthersForTheSameCells) {
  for (const QORIBRepAccess_var& selection : SelectAll(Result())) {
    QORISpecObject_var functional = QORIFeaturize_var(selection)->FeaturizeF(),
                       relimited = QORIFeaturize_var(functional)->FeaturizeR(Result());
    EXPECT_EQ(bool(relimited), selection->GetCellDimension() > 0);  // vertices stay what they are
    if (!relimited) continue;
    EXPECT_EQ(TypeOf(relimited), TypeOf(QORIFeaturize_var(selection)->FeaturizeR()));
    QORISpecObject_var back = QORIFeaturize_var(relimited)->FeaturizeF();
    EXPECT_EQ(TypeOf(back), TypeOf(functional));
    EXPECT_TRUE(CellOf(back) == CellOf(functional)) << TypeOf(back);
  }
}

TEST_F(SelectedFeatures, StandBesideOthersWithAndWithoutScope) {
  auto make = [&](const char* type, const char* above, const QORISpecObject_var& father = nullptr) {
    if (!FindStartUp("QORISpecObject", "", type, container))
      CreateStartUp(type, type, "QORISpecObject", container, above,
                    FindStartUp("QORISpecObject", "", above, container));
    QORISpecObject_var made = Make(type);
    if (father) Append(father, made);
    return made;
  };
  auto folded = make("FplRoot", "MechanicalFeature");
  auto unused = make("GeometricalElement3D", "", folded), used = make("GeometricalElement3D", "", folded);
  make("FplUser", "MechanicalFeature")->AddAttribute("ResultOUT_FplUMFP", tk_specobject, sp_IN)->SetSpecObject(used);

  const struct {
    const char* what;
    QORISpecObject_var feature;
    int expected;
  } cases[] = {{"nothing", nullptr, 0},
               {"datum", make("GeometricalElement3D", ""), 1},
               {"result of a shape", Result(), 1},
               {"contour", make("Contour", "GeometricalElement3D"), 0},
               {"axis system", make("AxisSystem", "GeometricalElement3D"), 0},
               {"folded part", folded, 0},
               {"unused result of a folded part", unused, 3},
               {"used result of a folded part", used, 1},
               {"constraint", make("Constraint", ""), 0}};

  for (auto& [what, feature, expected] : cases) EXPECT_EQ(Utils::IsElemWithScope(feature), expected) << what;

  QORBrpScope* scope = Utils::GetScope(block);
  EXPECT_TRUE(QORISpecObject_var(Utils::GetPartOfScope(scope)) == part);
  auto textOf = [](QORBrpScope* tested) {
    return TextOfError<QORMfErrInternalError>([&] { Utils::GetBodyOfScope(tested); });
  };
  QORBrpScope* empty = Graph()->CreateScope(12345);
  EXPECT_EQ(textOf(nullptr), "scope NULL");
  EXPECT_EQ(textOf(empty), "no Solid Associated to scope");
  empty->AddAssociatedObject(Geometry()->createPoint({}));
  EXPECT_EQ(textOf(empty), "invalid Solid Associated to scope");
  empty->AddAssociatedObject(Utils::GetBodyOfScope(scope));
  EXPECT_EQ(textOf(empty), "too many Solid Associated to scope");
}

// --- History ---

namespace {
// In the main body a block, a union with a body of two forms, and a pocket; another body stands alone.
struct History : testing::Test, BodyModel {
  QORISpecObject_var block = Add("Block", {0, 0, 0, 100, 60, 40});
  QORISpecObject_var tool = MakeBody("Tool"), post = Add("Post", {20, 20, 30, 40, 40, 60}),
                     notch = Cut("Notch", {20, 20, 50, 30, 40, 60});
  QORISpecObject_var other = MakeBody("Other"), alone = Add("Alone", {200, 0, 0, 210, 10, 10});
  QORISpecObject_var united = Unite(tool), pocket = Cut("Pocket", {60, 0, 20, 80, 60, 40});

  History() { part->Update(nullptr); }

  QORISpecObject_var MakeBody(const char* name) {
    QORISpecObject_var made = Make("MechanicalTool", name);
    Append(part, made);
    QORIPrtManagement_var(part)->SetCurrentFeature(made);
    return made;
  }

  QORISpecObject_var Unite(const QORISpecObject_var& second) {
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    QORISpecObject_var made = Make("BooleanOperation", "Union");
    made->GetAttribute("SecondOperand")->Refer(second->GetAttribute("ResultOUT"));
    QORIPrtProceduralView_var(made)->InsertInProceduralView(nullptr);
    return made;
  }
};
}  // namespace

TEST_F(History, GoesThroughTheBodiesThatAreCombined) {
  const struct {
    QORISpecObject_var earlier, later;
  } cases[] = {{block, united}, {block, pocket}, {post, notch},   {post, united},
               {notch, united}, {block, notch},  {notch, pocket}, {block, Utils::GetResultFeature(pocket)}};

  for (auto& [earlier, later] : cases) {
    EXPECT_GT(Utils::CompareFeatures(earlier, later), 0) << Names({earlier, later});
    EXPECT_LT(Utils::CompareFeatures(later, earlier), 0) << Names({earlier, later});
    EXPECT_EQ(Utils::CompareFeatures(later, later), 0);
  }
  EXPECT_EQ(Utils::CompareFeatures(block, alone), 0);

  Utils::Features sorted;
  EXPECT_EQ(Utils::SortFeatures({alone, pocket, notch, united, block, post, pocket}, sorted), 6);
  EXPECT_EQ(Names(sorted), Names({alone, block, post, notch, united, pocket}));
  QORISpecObject_var earliest;
  EXPECT_EQ(Utils::GetEarliestFeature({pocket, united, notch}, earliest), 3);
  EXPECT_TRUE(earliest == notch);
}

TEST_F(History, TellsWhereFacesMeet) {
  auto resultOf = [](const QORISpecObject_var& shape) { return Utils::GetResultFeature(shape); };

  const struct {
    Utils::Features makers;
    QORISpecObject_var initial;
  } cases[] = {{{block, block}, block},
               {{block, pocket}, resultOf(pocket)},
               {{pocket, block}, resultOf(pocket)},
               {{post, notch}, resultOf(notch)},
               {{block, notch}, resultOf(united)}};

  for (auto& [makers, initial] : cases) {
    EXPECT_TRUE(Utils::GetInitialFeatureOfFedge(makers[1], makers[2]) == initial) << Names(makers);
    EXPECT_TRUE(Utils::GetInitialFeatureOfFvertex(makers) == initial) << Names(makers);
  }
  EXPECT_TRUE(Utils::GetInitialFeatureOfFvertex({post, block, pocket}) == resultOf(pocket));
  EXPECT_TRUE(Utils::GetInitialFeatureOfFvertex({alone, block}) == alone);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { Utils::GetInitialFeatureOfFedge(block, alone); }),
            "initial feature not found for this Fedge");
}

// Functional features stand where their cells were made, so later features may come and go.
TEST_F(History, LeavesFunctionalFeaturesTheirCells) {
  QORISpecObject_var result = QORIPrtPart_var(part)->GetMainToolResult();
  QORBrpScope* scope = Utils::GetScope(result);
  QORBody_var solid = Utils::GetBodyOfScope(scope);
  std::vector<QORIMfBRep_var> made;
  for (const QORCell_var& cell : solid->cells(-1)) {
    if (cell->GetDimension() == 3) continue;
    auto selection = Utils::GetBRepAccess(cell, scope, Services::GetBRepAccessElementType(cell, solid));
    made.push_back(QORIFeaturize_var(selection)->FeaturizeF());
    EXPECT_EQ(QORISpecObject_var(made.back())->Update(nullptr), 0);
    EXPECT_TRUE(CellOf(made.back())) << Names({made.back()->GetSupport()});
  }
}

// Selections on the pocket and the edges around it are lost with it, those on the block alone are not.
TEST_F(History, TellsWhatADeletionHits) {
  QORBrpScope* scope = Utils::GetScope(QORIPrtPart_var(part)->GetMainToolResult());
  QORBody_var solid = Utils::GetBodyOfScope(scope);
  std::set<QORBaseUnknown*> expected, found;
  for (const QORCell_var& cell : solid->cells(-1)) {
    if (cell->GetDimension() == 3) continue;
    auto selection = Utils::GetBRepAccess(cell, scope, Services::GetBRepAccessElementType(cell, solid));
    QORIMfBRep_var feature = QORIFeaturize_var(selection)->FeaturizeF();
    if (feature->IsImpactedBy(pocket)) expected.insert(feature->GetImpl());
  }
  QORListPtrQORBaseUnknown impacted;
  int count = QORMfBRepAnalyseImpact(QORISpecAttrAccess_var(pocket), impacted);
  EXPECT_EQ(count, impacted.Size());
  for (QORBaseUnknown* feature : impacted) {
    EXPECT_TRUE(found.insert(feature->GetImpl()).second);
    feature->Release();
  }
  EXPECT_GT(expected.size(), 10u);
  EXPECT_EQ(found, expected);
}
