// Who uses whom in a part that people make, what a deletion does to others, and what takes the place of what.
#include <gtest/gtest.h>

#include <memory>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartVerbs/interfaces/QORIReplaceSelect.h"
#include "PartVerbs/relations/QORMcoImpactGraph.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "features/QORIPathAccess.h"
#include "features/QORIReplace.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORCell.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "neighbours/testing/Workpiece.h"

using Objects = QORListValQORBaseUnknown_var;
using Relations = QORMcoRelationsAnalyse;

namespace {
constexpr double Pi = 3.14159265358979;

// A plate with a boss on its top and a hole, each from a sketch of its own, and a sketch that nothing uses.
struct Plate : Workpiece {
  Plate() {
    plate = Named(Shape("Pad", Named(Rectangle(0, 0, 100, 60), "PlateSketch"), 10), "Plate");
    bossSketch = Named(Circle(50, 30, 10), "BossSketch");
    boss = Named(Shape("Pad", bossSketch, 30), "Boss");
    holeSketch = Named(Circle(15, 15, 5), "HoleSketch");
    hole = Named(Shape("Pocket", holeSketch, 10), "Hole");
    spare = Named(Circle(15, 15, 8), "Spare");
    Update();
  }

  static Feature Named(const Feature& feature, const char* name) {
    feature->SetDisplayName(name);
    return feature;
  }

  static std::string Names(const Objects& objects) {
    std::string text;
    for (const QORISpecObject_var feature : objects)
      text += (text.empty() ? "" : " ") + feature->GetDisplayName().ToUtf8();
    return text;
  }

  static QORPathElement_var PathOf(const QORIPathAccess_var& feature) { return qor::Take(feature->GetPathElement()); }

  using Computation = int (*)(Objects&, Objects&, int);

  static std::string Compute(Computation compute, Objects selection, int mode = Relations::AllLevels) {
    Objects found;
    compute(selection, found, mode);
    return Names(found);
  }

  Feature plate, boss, bossSketch, hole, holeSketch, spare;
};

std::string Numbers(int* owned, int count) {
  std::unique_ptr<int[]> numbers(owned);
  std::string text;
  for (int i = 0; i < count; ++i) text += (i ? " " : "") + std::to_string(numbers[i]);
  return text;
}
}  // namespace

TEST_F(Plate, ParentsGoAlongWhenNobodyElseUsesThem) {
  EXPECT_EQ(Compute(Relations::ComputeUnsharedParents, {boss}), "BossSketch");
  EXPECT_EQ(Compute(Relations::ComputeUnsharedParents, {hole, boss}), "HoleSketch BossSketch");
  EXPECT_EQ(Compute(Relations::ComputeBranchParents, {hole, boss}), "HoleSketch BossSketch");
  EXPECT_EQ(Compute(Relations::ComputeBranchParents, {hole, holeSketch}), "");
  EXPECT_EQ(Compute(Relations::ComputeChildren, {holeSketch, bossSketch}), "Hole Boss");

  Feature second = Named(Shape("Pocket", holeSketch, 5), "Second");
  EXPECT_EQ(Compute(Relations::ComputeUnsharedParents, {hole}), "");
  EXPECT_EQ(Compute(Relations::ComputeUnsharedParents, {hole, second}), "HoleSketch");
}

// Each level of these doubles the ways from the last feature up to the first one.
TEST(Relations, ManyWaysUpAreNotFollowedOneByOne) {
  PartModel model;
  QORISpecObject_var first = model.MakeStep("First"), last = first;
  for (int level = 0; level < 40; ++level) {
    QORISpecObject_var left = model.MakeStep("Left", {last}), right = model.MakeStep("Right", {last});
    last = model.MakeStep("Last", {left, right});
  }
  Objects begins, ends;
  Relations(last).FindBeginEndNodes({first, last}, last, begins, ends);
  EXPECT_TRUE(begins.Locate(last) && ends.Locate(first));
  begins.RemoveAll();
  Relations(last).FindBeginEndNodes({last}, last, begins, ends);
  EXPECT_TRUE(begins.Size() == 1 && !ends.Size());
}

TEST_F(Plate, AnotherSketchTakesThePlaceOfAProfile) {
  QORMcoCCPServices services(holeSketch, nullptr);

  struct {
    QORBaseUnknown_var candidate;
    const char* refusal;
  } cases[] = {{Face()->GetReferencePlanes()[1], "Hole does not accept this element for replace"},
               {hole, "Hole does not accept this element for replace"},
               {spare, ""}};

  for (const auto& one : cases) {
    int ok = 0;
    QORUnicodeString message;
    services.CanBeReplacedBy(one.candidate, ok, message);
    EXPECT_EQ(message, one.refusal);
    EXPECT_EQ(ok, !*one.refusal);
  }

  QORPathElement_var picked = PathOf(spare), edited = PathOf(holeSketch);
  QORBaseUnknown* replacing = nullptr;
  QORIReplaceSelect_var(hole)->GetReplacingElement("Profile", holeSketch, spare, picked, edited, replacing);
  EXPECT_TRUE(qor::Take(replacing) == spare);

  double before = Volume();
  EXPECT_EQ(services.ReplaceBy(QORBaseUnknown_var(spare)), S_OK);
  Update();
  EXPECT_NEAR(Volume(), before - (64 - 25) * Pi * 10, 1e-3);
  EXPECT_TRUE(holeSketch->GetFather() == body && spare->GetFather() == hole);
  EXPECT_EQ(services.ReplaceBy(QORBaseUnknown_var(spare)), E_FAIL);  // nothing uses it any more
}

TEST_F(Plate, SketchesMoveToAnotherPlane) {
  Feature xy = Face()->GetReferencePlanes()[1], yz = Face()->GetReferencePlanes()[2];
  QORMcoCCPServices services(xy, nullptr);
  EXPECT_EQ(services.NumberOfReplacePointingElements(), 4);
  int ok = 1;
  QORUnicodeString message;
  services.CanBeReplacedBy(QORBaseUnknown_var(plate), ok, message);
  EXPECT_EQ(message, "PlateSketch cannot stand on this element");
  EXPECT_EQ(services.ReplaceBy(QORBaseUnknown_var(plate)), E_FAIL);
  EXPECT_EQ(services.ReplaceBy(QORBaseUnknown_var(yz)), S_OK);
  EXPECT_TRUE(QORISketch_var(spare)->GetSupport() == yz);
}

// They may be faces, as far as these are not made from the sketch itself.
TEST_F(Plate, ASketchMovesToAFace) {
  auto pickFlatFaceAt = [&](double height) -> QORBaseUnknown_var {
    QORBody_var solid = Face()->GetMainToolBody();
    for (const QORCell_var& cell : solid->cells(2)) {
      double x1, x2, y1, y2, z1, z2;
      cell->box().GetExtremities(x1, x2, y1, y2, z1, z2);
      if (std::abs(z1 - height) + std::abs(z2 - height) < 1e-3)
        return QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Face()->GetMainToolResult()),
                                             QORMfTopoServices::GetBRepAccessElementType(cell, solid));
    }
    return nullptr;
  };
  QORIReplace_var axis = QORISketch_var(bossSketch)->GetAxis();
  Feature old = Face()->GetReferencePlanes()[1];
  EXPECT_EQ(axis->Replace("GenerElts", pickFlatFaceAt(30), old), E_FAIL);
  double before = Volume();
  EXPECT_EQ(axis->Replace("GenerElts", pickFlatFaceAt(10), old), S_OK);
  Update();
  EXPECT_NEAR(Volume(), before + 1000 * Pi, 1e-3);
  EXPECT_EQ(ErrorOn(boss), "");
}

TEST_F(Plate, WhatADeletionAffectsFollowsTheDecisions) {
  Objects selection{holeSketch, bossSketch}, paths, rows, rowPaths, children, childPaths;
  for (const QORISpecObject_var feature : selection) paths.Append(PathOf(feature));
  QORMcoImpactGraph graph;
  graph.BuildWithReplace(selection, paths, rows, rowPaths, children, childPaths);
  EXPECT_EQ(Names(rows) + " | " + Names(children), "HoleSketch BossSketch | Hole Boss");
  EXPECT_TRUE(rowPaths.Size() == 2 && childPaths.Size() == 2);

  Objects withHole{holeSketch, hole, bossSketch};  // the hole goes itself
  QORMcoImpactGraph().BuildWithReplace(withHole, paths, rows, rowPaths, children, childPaths);
  EXPECT_EQ(Names(rows) + " | " + Names(children), "BossSketch | Boss");

  const int first[] = {0}, both[] = {0, 1};
  auto state = [&] {
    return Numbers(graph.GetRowStatus(both, 2), 2) + " | " + Numbers(graph.GetChildStatus(both, 2), 2);
  };

  struct {
    void (QORMcoImpactGraph::*set)(const int*, int, int, int*&, int&);
    int value;
    const char *touched, *state;
  } steps[] = {
      {&QORMcoImpactGraph::SetRowStatus, 1, "0", "1 -1 | 0 -1"},    // replaced: its child is safe
      {&QORMcoImpactGraph::SetRowStatus, 0, "0", "-1 -1 | -1 -1"},  // and no more
      {&QORMcoImpactGraph::SetChildStatus, 1, "0", "0 -1 | 1 -1"},  // deleted: its row affects nobody
      {&QORMcoImpactGraph::SetRowStatus, 1, "", "1 -1 | 1 -1"},
      {&QORMcoImpactGraph::SetChildStatus, 0, "0", "1 -1 | 0 -1"},  // kept, and its row is still replaced
  };

  EXPECT_EQ(state(), "-1 -1 | -1 -1");
  for (const auto& step : steps) {
    int *touched = nullptr, count = 0;
    (graph.*step.set)(first, 1, step.value, touched, count);
    EXPECT_EQ(Numbers(touched, count), step.touched);
    EXPECT_EQ(state(), step.state);
  }
}
