// Selections are found again in later results, and know which features they come from.
#include <gtest/gtest.h>

#include <functional>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/tests/forms.h"
#include "features/QORINamingContext.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"
#include "naming/QORReportErrors.h"

using Resolver = QORMfBRepResolve;
using Objects = Resolver::Objects;
using Nodes = Resolver::Nodes;
using Selector = std::unique_ptr<QORReportSelect>;

namespace {
enum Report { Modification, Generation, Covering };

QORBrpScope* ScopeOf(const QORISpecObject_var& form) { return QORMfBRepUtils::GetScope(form); }

QORBody_var BodyOf(const QORISpecObject_var& form) { return QORMfBRepUtils::GetBodyOfScope(ScopeOf(form)); }

Selector Select(const QORISpecObject_var& form, const QORCell_var& cell) {
  return Selector(Resolver::GetSelector(ScopeOf(form), cell, BRepType::Functional));
}

template <class Work>
bool IsLost(Work&& work) {
  QORError* error = qor::Guard(work);
  bool isLost = error && error->IsAKindOf(QORReportConnexityError::ClassName());
  Flush(error);
  return isLost;
}

// A block with a pocket from above, a hole through it and one upright edge cut away. Faces of a block by number: 1 and
// 2 at the ends of x, 3 and 4 of y, 5 and 6 of z.
struct Resolution : testing::Test {
  Resolution() {
    model.body->Update(nullptr);
    QORCellTable edges = BodyOf(hole)->cells(1);
    int position = 1;
    for (const QORCell_var& edge : edges) {
      if (edge->box().IsContaining({100, 0, 20}, 0.001)) break;
      ++position;
    }
    chamfer = model.Add("Chamfer", {double(position), 5});
    model.body->Update(nullptr);
  }

  // The face that a form made, seen in the result of a later one.
  static QORIBRepAccess_var Face(const QORISpecObject_var& form, const char* number, const QORISpecObject_var& viewer) {
    Objects found;
    Resolver::ResolveBRep(form, number, ScopeOf(viewer), found, Modification);
    return found.Size() == 1 ? found[1] : NULL_var;
  }

  BodyModel model;
  QORISpecObject_var block = model.Add("Block", {0, 0, 0, 100, 60, 40}),
                     pocket = model.Cut("Pocket", {20, 20, 10, 50, 45, 40}),
                     hole = model.Cut("Hole", {75, 30, 0, 8, 40}), chamfer;
};
}  // namespace

TEST_F(Resolution, FindsEveryCellInLaterResults) {
  std::vector<QORISpecObject_var> forms{block, pocket, hole, chamfer};
  for (std::size_t from = 0; from < forms.size(); ++from)
    for (std::size_t to = from; to < forms.size(); ++to) {
      SCOPED_TRACE(forms[from]->GetName() + " in " + forms[to]->GetName());
      QORBrpScope* scope = ScopeOf(forms[to]);
      QORBody_var body = BodyOf(forms[to]);
      int lost = 0;
      for (int dimension : {2, 1, 0})
        for (const QORCell_var& cell : BodyOf(forms[from])->cells(dimension)) {
          Selector selector = Select(forms[from], cell);
          Objects cells, selections;
          if (!Resolver::IsSolvable(selector.get(), scope)) {
            ++lost;
            EXPECT_TRUE(IsLost([&] { Resolver::ResolveBRep(selector.get(), scope, selections); }));
            EXPECT_TRUE(IsLost([&] { Resolver::Resolve(selector.get(), scope, cells); }));
            EXPECT_FALSE(Resolver::GetInitialFeature(selector.get(), scope, Modification));
            continue;
          }
          Resolver::Resolve(selector.get(), scope, cells);
          Resolver::ResolveBRep(selector.get(), scope, selections);
          ASSERT_EQ(cells.Size(), 1);
          ASSERT_EQ(selections.Size(), 1);
          QORCell_var found = cells[1];
          EXPECT_TRUE(QORIBRepAccess_var(selections[1])->GetSelectingCell() == found);
          EXPECT_EQ(QORIBRepAccess_var(selections[1])->GetBRepElementType(), 2 - dimension);
          bool isUntouched = false;
          for (const QORCell_var& other : body->cells(dimension)) isUntouched |= other == cell;
          EXPECT_TRUE(!isUntouched || found == cell);
          QORMathBox whole = cell->box();
          whole.Inflate(0.001);
          EXPECT_TRUE(whole.IsContaining(found->box()));
        }
      EXPECT_EQ(lost, to == 3 && from < 3 ? 3 : 0);  // the edge that was cut away and its ends
    }
}

TEST_F(Resolution, KnowsWhichFeaturesMadeAndChangedWhatIsSelected) {
  auto solidOf = [](const QORISpecObject_var& form) { return QORMfBRepUtils::GetResultFeature(form); };

  struct {
    const char* what;
    std::vector<std::pair<QORISpecObject_var, const char*>> faces;
    QORISpecObject_var initial, last;
  } cases[] = {
      {"untouched face", {{block, "1"}}, block, block},
      {"trimmed face", {{block, "6"}}, block, solidOf(chamfer)},
      {"wall of the pocket", {{pocket, "1"}}, pocket, solidOf(pocket)},
      {"edge of the block", {{block, "1"}, {block, "4"}}, block, block},
      {"rim of the pocket", {{block, "6"}, {pocket, "1"}}, solidOf(pocket), solidOf(chamfer)},
      {"corner of the block", {{block, "1"}, {block, "4"}, {block, "6"}}, block, solidOf(chamfer)},
      {"corner of the pocket", {{block, "6"}, {pocket, "1"}, {pocket, "3"}}, solidOf(pocket), solidOf(chamfer)},
  };

  for (auto& [what, faces, initial, last] : cases) {
    SCOPED_TRACE(what);
    Resolver::Features features, elements;
    QORListValQORUnicodeString keywords;
    for (auto& [form, number] : faces) {
      features.Append(form);
      keywords.Append(number);
      elements.Append(nullptr);
    }
    Objects found;
    Resolver::ResolveBRep(features, keywords, elements, ScopeOf(chamfer), found, Covering);
    ASSERT_EQ(found.Size(), 1);
    QORIBRepAccess_var selection = found[1];
    EXPECT_EQ(Names({selection->GetInitialFeature(), selection->GetLastFeature()}), Names({initial, last}));
    Selector selector(Resolver::GetSelector(QORMfCreateGNExtendedLabel(features, keywords, elements)));
    EXPECT_TRUE(Resolver::GetInitialFeature(selector.get(), ScopeOf(chamfer), Modification) == initial);
    EXPECT_TRUE(Resolver::GetInitialFeature(selector.get(), QORINamingContext_var(model.container)) == initial);
  }
}

// Every way to name the rim of the pocket leads to the same edge.
TEST_F(Resolution, FindsWhatIsNamedInOtherWays) {
  QORBrpScope* scope = ScopeOf(chamfer);
  QORINamingContext_var context = model.container;
  Objects supports{Face(block, "6", chamfer), Face(pocket, "1", chamfer)};
  Objects rim;
  Resolver::ResolveBRep(supports, nullptr, 1, rim);
  ASSERT_EQ(rim.Size(), 1);
  QORIBRepAccess_var edge = rim[1];

  auto reference = qor::Take(edge->GetNamingReference()), selection = qor::Take(edge->GetNamingReference(1, 0));
  QORUnicodeString mechanicalLabel = "B" + edge->GetExtendedLabel();
  std::function<void(Objects&)> ways[] = {
      [&](Objects& found) { Resolver::ResolveBRep(supports, scope, 1, found); },
      [&](Objects& found) { Resolver::ResolveBRep(block, "6", nullptr, pocket, "1", nullptr, scope, found, Covering); },
      [&](Objects& found) { Resolver::ResolveMechanicalExtendedLabel(mechanicalLabel, scope, found); },
      [&](Objects& found) { Resolver::ResolveBRep(selection, context, found); },
      [&](Objects& found) { Resolver::ResolveBRep(reference, context, scope, found); },
  };
  for (auto& way : ways) {
    SCOPED_TRACE(&way - ways);
    Objects found;
    way(found);
    ASSERT_EQ(found.Size(), 1);
    EXPECT_TRUE(QORIBRepAccess_var(found[1])->GetSelectingCell() == edge->GetSelectingCell());
  }
  Objects none;
  Resolver::ResolveMechanicalExtendedLabel("P" + edge->GetExtendedLabel(), scope, none);
  EXPECT_EQ(none.Size(), 0);

  Objects corner{supports[1], supports[2], Face(pocket, "3", chamfer)};
  auto refusal = [&](Objects& faces, int dimension) {
    return TextOfError<QORMfErrInternalError>([&] { Resolver::ResolveBRep(faces, scope, dimension, none); });
  };
  EXPECT_EQ(refusal(supports, 2), "invalid Entry dimension ");
  EXPECT_EQ(refusal(corner, 1), "Intersction Cell not found for breps Appuis");
  EXPECT_EQ(TextOfError<QORMfErrNotYetImplemented>([&] { Resolver::ResolveBRep(supports, scope, 0, none); }),
            "impossible vertex creation wtih rsurs appuis");
}

TEST_F(Resolution, GivesTheFacesOfAnElementByKeyword) {
  QORIMfGeometryAccess_var faces = block;
  QORIGeometricalElement_var last = chamfer;
  Objects own, later, changed;
  EXPECT_EQ(faces->GetCells("1", own), 1);
  EXPECT_EQ(faces->GetCells("1", last, later), 1);
  EXPECT_TRUE(own[1] == later[1]);
  EXPECT_EQ(faces->GetBReps("2", last, changed), 2);  // what is left, and the face that was cut from it
}

// A slot cuts the top in two, and with it an edge.
TEST_F(Resolution, PicksFromTheNodesOfAnEdge) {
  auto slot = model.Cut("Slot", {60, -1, 30, 65, 61, 41});
  model.body->Update(nullptr);
  QORBrpScope* scope = ScopeOf(slot);
  Selector edge(Resolver::GetSelector(QORMfCreateGNExtendedLabel(block, "3", nullptr, block, "6", nullptr)));
  Selector corner(Resolver::GetSelector(
      QORMfCreateGNExtendedLabel({block, block, block}, {"1", "4", "6"}, {nullptr, nullptr, nullptr})));
  Objects pieces;
  Resolver::ResolveBRep(edge.get(), scope, pieces);
  EXPECT_EQ(pieces.Size(), 2);
  EXPECT_EQ(Resolver::GetCard(edge.get(), scope), 2);
  EXPECT_EQ(Resolver::GetCard(corner.get(), scope), 3);

  QORBrpObject* side = Face(block, "3", slot)->GetBrpObject();
  auto pick = [&](const Selector& selector, int selection) {
    Nodes nodes;
    Resolver::ResolveBrpObject(selector.get(), scope, selection, nodes);
    return nodes;
  };
  EXPECT_EQ(pick(edge, 0).Size(), 4);
  EXPECT_EQ(pick(edge, 1), (Nodes{side, side}));
  EXPECT_EQ(pick(edge, 2).Locate(side), 0);
  EXPECT_EQ(pick(edge, -1).Size(), 3);
  EXPECT_EQ(pick(corner, 3), (Nodes{pick(corner, 0)[3]}));
  EXPECT_EQ(TextOfError<QORMfErrOutOfRange>([&] { pick(edge, 3); }), "numSur = 3 not in [1...2]");
  EXPECT_EQ(TextOfError<QORMfErrOutOfRange>([&] { pick(corner, 4); }), "nCard = 4 not in [0...3]");

  Nodes once{side};
  for (int i = 0; i < 2; ++i) Resolver::ResolveUniqueBrpObject(edge.get(), scope, once);
  EXPECT_EQ(once.Size(), 3);
}

// --- Ancestry ---

TEST_F(Resolution, FollowsNodesThroughModificationsAndGenerations) {
  QORBrpObject *top = Face(block, "6", block)->GetBrpObject(), *trimmed = Face(block, "6", chamfer)->GetBrpObject(),
               *side = Face(block, "2", block)->GetBrpObject(), *cut = nullptr;
  QORBrpScope* scope = ScopeOf(chamfer);
  for (int i = 1; i <= scope->Size(); ++i)
    if (scope->GetNode(i)->GetCreatingScope() == scope && Resolver::GetReportType(scope->GetNode(i)) == Generation)
      cut = scope->GetNode(i);
  ASSERT_TRUE(cut);
  QORISpecObject_var maker = QORMfBRepUtils::GetResultFeature(chamfer);
  QORIBRepAccess_var selected = cut;
  EXPECT_EQ(Names({selected->GetInitialFeature(), selected->GetLastFeature()}), Names({maker, maker}));

  struct {
    QORBrpObject *node, *ancestor;
    int inModes[3];
  } cases[] = {{top, top, {1, 1, 1}}, {trimmed, top, {1, 1, 1}}, {top, trimmed, {0, 0, 0}}, {cut, side, {0, 1, 1}}};

  for (auto& [node, ancestor, inModes] : cases)
    for (int mode : {Modification, Generation, Covering})
      EXPECT_EQ(Resolver::IsDescendantOf(node, ancestor, mode), inModes[mode]);

  Nodes ancestors;
  EXPECT_EQ(Resolver::GetAllAncestors(nullptr, trimmed, ancestors), 4);  // one for each result
  EXPECT_TRUE(ancestors[1] == trimmed && ancestors[4] == top);
  EXPECT_TRUE(Resolver::IsAncestor(nullptr, trimmed, ScopeOf(block)));
  EXPECT_FALSE(Resolver::IsAncestor(nullptr, cut, ScopeOf(block)));  // the way ends where a node was made
  EXPECT_EQ(scope->GetNode(Resolver::IsInScope(trimmed, scope)), trimmed);
  EXPECT_EQ(Resolver::IsInScope(top, scope), 0);
  EXPECT_FALSE(Resolver::ScopeWithSameNodes(scope, ScopeOf(hole)));
}

// Of a face merged from two the way goes on with the one that is selected, else with the earlier one.
TEST(MergedFaces, LeadBackToWhatIsSelected) {
  BodyModel model;
  auto first = model.Add("First", {0, 0, 0, 10, 10, 10}), second = model.Add("Second", {10, 0, 0, 20, 10, 10});
  model.body->Update(nullptr);
  QORBrpScope* scope = ScopeOf(second);
  Selector top1(Resolver::GetSelector(QORMfCreateGNExtendedLabel(first, "6"))),
      top2(Resolver::GetSelector(QORMfCreateGNExtendedLabel(second, "6")));
  Nodes merged;
  Resolver::ResolveBrpObject(top1.get(), scope, merged);
  Resolver::ResolveUniqueBrpObject(top2.get(), scope, merged);
  ASSERT_EQ(merged.Size(), 1);
  ASSERT_EQ(merged[1]->GetNbParents(), 2);
  std::pair<QORReportSelect*, QORISpecObject_var> ways[] = {
      {nullptr, first}, {top1.get(), first}, {top2.get(), second}};
  for (auto& [selector, origin] : ways) {
    Nodes ancestors;
    ASSERT_EQ(Resolver::GetAllAncestors(selector, merged[1], ancestors), 2);
    EXPECT_EQ(ancestors[2]->GetCreatingScope(), QORIGeometricalElement_var(origin)->GetScope());
  }
}
