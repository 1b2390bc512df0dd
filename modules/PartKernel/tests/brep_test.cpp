// Features that stand for faces, edges and vertices: they find them again after whatever happens to the part.
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/testing/Written.h"
#include "PartKernel/tests/forms.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORINamingContext.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORIOrientation.h"
#include "naming/QORBrpScope.h"
#include "naming/QORReportErrors.h"

namespace {
// The corners of its box: no two cells of the test part have the same, but for a face and its round border.
using Place = std::array<long, 7>;

Place PlaceOf(const QORCell_var& cell) {
  double x1, x2, y1, y2, z1, z2;
  cell->box().GetExtremities(x1, x2, y1, y2, z1, z2);
  auto rounded = [](double value) { return std::lround(value * 100); };
  return {cell->GetDimension(), rounded(x1), rounded(x2), rounded(y1), rounded(y2), rounded(z1), rounded(z2)};
}

struct BRepFeatures : testing::Test {
  struct Selected {
    std::string name;
    Place place;
  };

  using Moves = std::map<long, long>;  // of walls along x

  QORISpecAttribute_var Result() { return model.body->GetAttribute("ResultOUT"); }

  static QORIGeometricalElement_var SolidOf(const QORISpecObject_var& shape) {
    return shape->GetAttribute("ResultOUT")->GetSpecObject();
  }

  QORCell_var CellAt(const Place& place, const QORIGeometricalElement_var& solid) {
    for (const QORCell_var& cell : solid->GetBodyResult()->cells(short(place[0])))
      if (PlaceOf(cell) == place) return cell;
    return nullptr;
  }

  QORIMfBRep_var Select(const char* type, const QORCell_var& cell, const QORBaseUnknown_var& support,
                        const char* name = "", QORMfBRepBuildType body = BodyMode::Temporary,
                        QORMfBRepBuildError error = BuildError::Stored) {
    QORISpecAttribute_var attribute = support;
    QORISpecObject_var feature = model.Make(type, name);
    QORIGeometricalElement_var solid = attribute ? attribute->GetSpecObject() : QORISpecObject_var(support);
    int kind = std::string(type).find("FeatureR") == 0 ? BRepType::Relimited : BRepType::Functional;
    std::unique_ptr<QORReportSelect> selector(QORMfBRepResolve::GetSelector(solid->GetScope(), cell, kind));
    QORIMfBRep_var brep = feature;
    brep->Init(QORMfBRepResolve::GetExtendedLabel(selector.get()), support, kind, body, error, SupportMode::ByKind);
    return brep;
  }

  void SelectAll() {
    const std::vector<const char*> kinds[] = {
        {"FeatureFVERTEX"}, {"FeatureFEDGE", "FeatureREDGE"}, {"FeatureFSUR", "FeatureRSUR"}};
    QORIGeometricalElement_var solid = Result()->GetSpecObject();
    for (int dimension : {2, 1, 0})
      for (const QORCell_var& cell : solid->GetBodyResult()->cells(dimension))
        for (const char* kind : kinds[dimension]) {
          std::string name = kind + std::to_string(selected.size());
          Select(kind, cell, Result(), name.c_str(), selected.size() % 2 ? BodyMode::Permanent : BodyMode::Temporary);
          selected.push_back({name, PlaceOf(cell)});
        }
  }

  void ExpectAll(const char* when, const Moves& moves = {}) {
    SCOPED_TRACE(when);
    ASSERT_EQ(model.body->Update(nullptr), 0);
    for (auto [name, place] : selected) {
      QORISpecObject_var feature = model.Find(name.c_str());
      ASSERT_EQ(feature->Update(nullptr), 0);
      for (int x : {1, 2})
        if (auto move = moves.find(place[x]); move != moves.end()) place[x] = move->second;
      ExpectCell(feature, place);
    }
  }

  static void ExpectCell(const QORIMfBRep_var& brep, const Place& place) {
    SCOPED_TRACE(QORISpecObject_var(brep)->GetName().ToUtf8());
    QORListPtrQORCell cells = brep->ListCells(nullptr);
    ASSERT_EQ(cells.Size(), 1);
    QORCell_var cell = qor::Take(cells[1]);
    EXPECT_EQ(PlaceOf(cell), place);
  }

  BodyModel model;
  QORISpecObject_var block = model.Add("Block", {0, 0, 0, 100, 60, 40}),
                     pocket = model.Cut("Pocket", {20, 20, 10, 50, 45, 40}),
                     hole = model.Cut("Hole", {75, 30, 0, 8, 40});
  std::vector<Selected> selected;
};
}  // namespace

TEST_F(BRepFeatures, FindTheirCellsAgain) {
  model.body->Update(nullptr);
  SelectAll();
  EXPECT_EQ(selected.size(), 2u * 12 + 2u * 26 + 16);
  ExpectAll("as selected");

  auto& journal = features::Journal::Get();
  int resized = journal.Begin();
  SetForm(block, {0, 0, 0, 120, 60, 40});
  Moves longer{{10000, 12000}};
  ExpectAll("after a change of size", longer);
  journal.Commit();
  journal.Undo(resized, resized);
  ExpectAll("after undo");
  journal.Redo(resized, resized);
  ExpectAll("after redo", longer);

  auto blind = model.Make("Blind", {110, 25, 15, 130, 35, 25}, "PrtRemove", block);
  ExpectAll("after a form was inserted", longer);
  QORIPrtProceduralView_var(pocket)->Reorder(hole);
  ExpectAll("after forms changed places", longer);

  model.SaveAndLoad();
  model.body = model.Find("Body");
  for (auto [name, place] : selected) {
    QORIMfBRep_var brep = model.Find(name.c_str());
    for (int x : {1, 2})
      if (place[x] == 10000) place[x] = 12000;
    ExpectCell(brep, place);
  }
  ExpectAll("after loading", longer);
  SetForm(model.Find("Block"), {0, 0, 0, 130, 60, 40});
  ExpectAll("after loading and a change", {{10000, 13000}});
}

TEST_F(BRepFeatures, ThatAreLostCarryAnError) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  QORCell_var front = CellAt({1, 0, 0, 0, 0, 0, 4000}, solid),
              back = CellAt({1, 10000, 10000, 6000, 6000, 0, 4000}, solid);
  auto stored = Select("FeatureREDGE", front, Result()),
       raised = Select("FeatureFEDGE", front, Result(), "", BodyMode::Temporary, BuildError::Raised),
       sound = Select("FeatureREDGE", back, Result());
  auto usesStored = model.MakeStep("UsesStored", {stored}), usesRaised = model.MakeStep("UsesRaised", {raised}),
       usesSound = model.MakeStep("UsesSound", {sound});
  auto corner = model.Cut("Corner", {0, 0, 0, 10, 10, 40});

  EXPECT_EQ(usesSound->Update(nullptr), 0);
  EXPECT_EQ(usesStored->Update(nullptr), 0);
  QORError* error = qor::Guard([&] { usesRaised->Update(nullptr); });
  ASSERT_TRUE(error);
  EXPECT_TRUE(error->IsAKindOf(QORMfErrBRepUpdate::ClassName()));
  Flush(error);
  for (const QORIMfBRep_var& lost : {stored, raised}) {
    QORIUpdateError_var errors = lost;
    ASSERT_TRUE(errors->GetUpdateError());
    EXPECT_EQ(errors->GetUpdateError()->GetDiagnostic(), QORReportConnexityError().GetNLSMessage());
    EXPECT_FALSE(lost->IsSolvable(nullptr));
    EXPECT_FALSE(lost->GetBody());
    EXPECT_TRUE(lost->GetStoredBodyOnError());  // where it was
    error = qor::Guard([&] { lost->ListCells(nullptr); });
    EXPECT_TRUE(error && error->IsAKindOf(QORReportConnexityError::ClassName()));
    Flush(error);
  }
  ExpectCell(sound, PlaceOf(back));

  QORIDescendants_var(model.body)->RemoveChild(corner);
  EXPECT_EQ(usesRaised->Update(nullptr), 0);
  for (const QORIMfBRep_var& found : {stored, raised}) {
    EXPECT_EQ(QORISpecObject_var(found)->Update(nullptr), 0);
    EXPECT_FALSE(QORIUpdateError_var(found)->TestExistingUpdateError());
    ExpectCell(found, {1, 0, 0, 0, 0, 0, 4000});
  }
}

TEST_F(BRepFeatures, KeepHowTheyAreMade) {
  using Flags = std::tuple<int, int, int, unsigned long, int>;
  constexpr unsigned long Single = MfSimpleBRep | MfSBWithoutSecondaryInit;
  constexpr unsigned long Several = MfSuperBRep | MfSBWithMonoBody | MfSBWithoutSecondaryInit;
  auto all = [](const BRepFlags& flags) {
    return Flags(flags.type, flags.bodyMode, flags.withoutBuildError, flags.superBRepKind, flags.supportMode);
  };

  struct {
    BRepFlags made;
    unsigned long word;
    Flags read;
  } cases[] = {
      {{1, 0, 0, MfSimpleBRep, 3}, 0x201240, {1, 0, 0, Single, 2}},
      {{3, 1, 1, MfSimpleBRep, 0}, 0x102500, {3, 1, 1, Single, 0}},
      {{2, 2, 1, MfSuperBRep, 4}, 0x812880, {2, 2, 1, Several, 4}},
      {{0, 0, 1, MfSBWithoutSecoursInit, 1}, 0x416220, {0, 0, 1, Several | MfSBWithoutSecoursInit, 1}},
      {{0, 0, 1, MfIntersectionBRep | MfSBWithSecondaryInits, 1},
       0x4c2220,
       {0, 0, 1, MfIntersectionBRep | MfSBWithSecondaryInits, 1}},
  };

  for (auto& [made, word, read] : cases) {
    EXPECT_EQ(made.EncodeFlags(2), word) << std::hex << made.EncodeFlags(2);
    BRepFlags flags;
    EXPECT_EQ(flags.DecodeFlags(word), 1);
    EXPECT_EQ(all(flags), read);
  }
  BRepFlags old;
  EXPECT_EQ(old.DecodeFlags(13), 2);
  EXPECT_EQ(all(old), Flags(3, 1, 1, Single, 3));
  EXPECT_EQ(old.DecodeFlags(32), 1);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { old.DecodeFlags(0x4000); }),
            "Decodage Flag feature brep impossible");

  QORIMfBRep_var face = model.Make("FeatureFSUR");
  EXPECT_EQ(face->GetBRepType(), BRepType::Functional);
  EXPECT_EQ(QORISpecObject_var(face)->GetAttribute("BRepType")->GetInteger(), 0x102220);
  EXPECT_EQ(face->GetBRepVersion(), MFBRepVersion_JWR3_SP2);
  EXPECT_FALSE(face->IsSuperBRepType(MfSimpleBRep));
}

// Features that belong to a shape feature: relimited ones follow what goes into it, others stay with what they select.
TEST_F(BRepFeatures, FollowTheShapeTheyBelongTo) {
  auto owner = model.Cut("Owner", {90, 50, 30, 100, 60, 40});
  model.body->Update(nullptr);
  QORIGeometricalElement_var before = SolidOf(hole);
  Place side{2, 0, 0, 0, 6000, 0, 4000};
  auto relimited = Select("FeatureRSUR", CellAt(side, before), before),
       functional = Select("FeatureFSUR", CellAt(side, before), before);
  for (const QORIMfBRep_var& feature : {relimited, functional}) {
    EXPECT_TRUE(feature->GetSupport() == before);
    Append(owner, feature);
  }
  EXPECT_TRUE(relimited->IsSupportChained());
  EXPECT_TRUE(relimited->GetChainedSupport() == owner);
  EXPECT_TRUE(functional->GetSupport() == block);
  ExpectCell(relimited, side);
  ExpectCell(functional, side);

  auto bump = model.Make("Bump", {-10, 0, 0, 0, 60, 50}, "PrtAdd", hole);
  SetForm(block, {0, 0, 0, 100, 60, 45});
  model.body->Update(nullptr);
  for (QORISpecObject_var feature : {relimited, functional}) EXPECT_EQ(feature->Update(nullptr), 0);
  EXPECT_TRUE(relimited->GetSupport() == SolidOf(bump));
  EXPECT_TRUE(functional->GetSupport() == block);
  ExpectCell(functional, {2, 0, 0, 0, 6000, 0, 4500});
}

// The edge between the pocket and the top, and one of its corners.
TEST_F(BRepFeatures, KnowWhatLiesAround) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  Place rim{1, 2000, 5000, 2000, 2000, 4000, 4000}, top{2, 0, 10000, 0, 6000, 4000, 4000},
      wall{2, 2000, 5000, 2000, 2000, 1000, 4000};
  auto edge = Select("FeatureREDGE", CellAt(rim, solid), Result()),
       corner = Select("FeatureFVERTEX", CellAt({0, 2000, 2000, 2000, 2000, 4000, 4000}, solid), Result()),
       face = Select("FeatureFSUR", CellAt(wall, solid), Result());
  auto places = [](const QORListPtrQORCell& cells) {
    std::set<Place> found;
    for (QORCell* owned : cells) found.insert(PlaceOf(qor::Take(owned)));
    return found;
  };
  EXPECT_EQ(places(edge->ListFaces(0)), (std::set{top, wall}));
  EXPECT_EQ(places(edge->ListFaces(1)).size() + places(edge->ListFaces(2)).size(), 2u);
  EXPECT_EQ(places(edge->ListEdges(nullptr)), std::set{rim});
  EXPECT_EQ(places(corner->ListFaces(0)).size(), 3u);
  EXPECT_EQ(places(corner->ListEdges(nullptr)).size(), 3u);
  EXPECT_EQ(face->ListEdges(nullptr).Size(), 4);
  EXPECT_EQ(face->GetCard() + edge->GetCard() + corner->GetCard(), 1 + 2 + 3);
  EXPECT_EQ(face->GetConnexity(nullptr), 1);

  QORRawCollint orientations;
  EXPECT_EQ(QORIMfRedge_var(edge)->ListOrientedEdges(orientations).Size(), 1);
  ASSERT_EQ(orientations.Size(), 1);
  EXPECT_EQ(std::abs(orientations[1]), 1);
  EXPECT_EQ(QORIMfRedge_var(edge)->IsSharp(nullptr), 1);
  EXPECT_EQ(QORIOrientation_var(face)->GetOrientation(nullptr),
            QORIOrientation_var(face)->GetOrientation(solid->GetBodyResult()));
  EXPECT_NE(QORIOrientation_var(face)->GetOrientation(nullptr), 0);

  auto made = [](const QORIMfBRep_var& feature) { return Names(feature->ListFeatures()); };
  EXPECT_EQ(made(face), "Pocket");
  EXPECT_EQ(made(corner), "");
  EXPECT_NE(made(edge).find("Pocket"), std::string::npos);
}

TEST_F(BRepFeatures, AreComparedByWhatTheyName) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  Place place{1, 0, 0, 0, 0, 0, 4000};
  auto edge = Select("FeatureREDGE", CellAt(place, solid), Result()),
       same = Select("FeatureFEDGE", CellAt(place, solid), solid),
       other = Select("FeatureREDGE", CellAt({1, 10000, 10000, 6000, 6000, 0, 4000}, solid), Result());
  EXPECT_TRUE(edge->IsSameBRep(same));
  EXPECT_TRUE(edge->IsSameLabel(same->GetExtendedLabel()));
  EXPECT_FALSE(edge->IsSameBRep(other));
  EXPECT_FALSE(edge->IsSameBRep(QORBaseUnknown_var(block)));
  EXPECT_TRUE(edge->IsImpactedBy(block));
  EXPECT_FALSE(edge->IsImpactedBy(pocket));
  EXPECT_EQ(Names(edge->GetNecessaryFeatures()), Names({block, solid, model.body}));
}

TEST_F(BRepFeatures, TakeAnotherCellWhenAsked) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  Place left{1, 0, 0, 0, 0, 0, 4000}, right{1, 10000, 10000, 0, 0, 0, 4000}, top{2, 0, 10000, 0, 6000, 4000, 4000};
  auto selectionOf = [&](const Place& place) {
    QORCell_var cell = CellAt(place, solid);
    return QORMfBRepUtils::GetBRepAccess(cell, solid->GetScope(), cell->GetDimension() == 2 ? 0 : 1);
  };
  auto edge = Select("FeatureREDGE", CellAt(left, solid), Result());
  EXPECT_TRUE(edge->IsSameBRep(selectionOf(left)));
  EXPECT_EQ(edge->Modify(selectionOf(left)), 0);
  EXPECT_EQ(TextOfError<QORMfErrInternalError>([&] { edge->Modify(selectionOf(top)); }),
            "selected Object not compatible with BrepFeature to modify");

  auto& journal = features::Journal::Get();
  int modified = journal.Begin();
  EXPECT_EQ(edge->Modify(selectionOf(right)), 1);
  ExpectCell(edge, right);  // before the update, too
  EXPECT_EQ(QORISpecObject_var(edge)->Update(nullptr), 0);
  journal.Commit();
  ExpectCell(edge, right);
  EXPECT_TRUE(edge->IsSameBRep(selectionOf(right)));
  journal.Undo(modified, modified);
  ExpectCell(edge, left);
  EXPECT_TRUE(edge->ResolveBRep(nullptr)[1] == selectionOf(left));

  QORIMfBRep_var made = model.Make("FeatureFSUR");
  made->Init(QORBaseUnknown_var(selectionOf(top)), block, BRepType::Functional, BodyMode::Temporary, BuildError::Stored,
             0);
  ExpectCell(made, top);
  EXPECT_TRUE(made->GetSupport() == block);
}

TEST_F(BRepFeatures, HaveTheBodiesThatWereAskedFor) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  QORCell_var top = CellAt({2, 0, 10000, 0, 6000, 4000, 4000}, solid);
  auto bare = Select("FeatureRSUR", top, Result(), "", BodyMode::WithoutBody),
       face = Select("FeatureRSUR", top, Result());
  EXPECT_FALSE(bare->GetBody());
  EXPECT_FALSE(QORISpecObject_var(bare)->GetImplementationValue("QORBody"));
  ASSERT_TRUE(face->GetBody());
  EXPECT_EQ(face->GetBody()->cells(2).Size(), 1);
  EXPECT_FALSE(face->GetBodyOnError());
  EXPECT_EQ(face->GetBodyMode(), BodyMode::Temporary);
  EXPECT_TRUE(face->GetBody(BodyMode::Permanent));
  EXPECT_EQ(face->GetBodyMode(), BodyMode::Permanent);
  ExpectCell(face, PlaceOf(top));
  EXPECT_EQ(face->GetHighDimension(), 3);

  // New results take the place of old ones.
  QORINamingContext_var geometry = model.Geometry();
  auto rebuild = [&](double height) {
    SetForm(block, {0, 0, 0, 100, 60, height});
    for (QORISpecObject_var feature : {face, bare}) feature->Update(nullptr);
    return geometry->CountConnectors();
  };
  int size = rebuild(50);
  for (double height : {60, 70, 80}) EXPECT_EQ(rebuild(height), size);
}

// "=" is the feature itself, "" nothing, all else the type of a new one.
TEST_F(BRepFeatures, BecomeFeaturesOfOtherKinds) {
  constexpr unsigned long New = MfDuplicateFeature, Same = MfNoDuplicateFeature;
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  Place places[] = {{0, 0, 0, 0, 0, 0, 0}, {1, 0, 0, 0, 0, 0, 4000}, {2, 0, 10000, 0, 6000, 4000, 4000}};

  struct {
    const char* type;
    int dimension;
    const char *functional, *newFunctional, *relimited, *newRelimited;
  } cases[] = {
      {"FeatureFSUR", 2, "=", "FeatureFSUR", "FeatureRSUR", "FeatureRSUR"},
      {"FeatureRSUR", 2, "FeatureFSUR", "FeatureFSUR", "=", "FeatureRSUR"},
      {"FeatureFEDGE", 1, "=", "FeatureFEDGE", "FeatureREDGE", "FeatureREDGE"},
      {"FeatureREDGE", 1, "FeatureFEDGE", "FeatureFEDGE", "=", "FeatureREDGE"},
      {"FeatureFVERTEX", 0, "=", "FeatureFVERTEX", "", ""},
  };

  for (auto& [type, dimension, functional, newFunctional, relimited, newRelimited] : cases) {
    SCOPED_TRACE(type);
    Place place = places[dimension];
    QORISpecObject_var feature = Select(type, CellAt(place, solid), Result());
    auto tell = [&](const QORISpecObject_var& made) -> std::string {
      if (!made || made == feature) return made ? "=" : "";
      ExpectCell(made, place);
      return made->GetType().ToUtf8();
    };
    QORIFeaturize_var conversion = feature;
    EXPECT_EQ(tell(conversion->FeaturizeF()), functional);
    EXPECT_EQ(tell(conversion->FeaturizeF(New | Same)), newFunctional);
    EXPECT_EQ(tell(conversion->FeaturizeR()), relimited);
    EXPECT_EQ(tell(conversion->FeaturizeR(solid, New)), newRelimited);
    EXPECT_EQ(tell(conversion->FeaturizeBorder(New)) + tell(conversion->FeaturizeWire(New)), "");
  }
}

TEST_F(BRepFeatures, ShowDevelopersWhatTheyAre) {
  model.body->Update(nullptr);
  QORIGeometricalElement_var solid = Result()->GetSpecObject();
  QORISpecObject_var edge = Select("FeatureREDGE", CellAt({1, 0, 0, 0, 0, 0, 4000}, solid), Result(), "Edge");
  edge->GetAttribute("BRepType")->SetInteger(0x2240);
  Written written;
  edge->Dump(0);
  for (const char* line : {"Edge (", " Relimited jwr3_sp2 ", "--> Basic BRep <-- \n", "{master Support : Hole",
                           " MfBRepFlag :  Relimited  WithTemporaryBody  WithoutError  <JWR3.SP1> \n", " <Stockage> "})
    EXPECT_NE(written.text.find(line), std::string::npos) << line << "\n" << written.text;
  EXPECT_EQ(written.text.find("ERROR"), std::string::npos) << written.text;
}
