// Selections of faces, edges and vertices: of every cell of a block with a pocket and a chamfer, of a sheet and a wire.
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <random>
#include <set>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORBRepAccessImpl.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORNamingPart.h"
#include "PartKernel/testing/Written.h"
#include "PartKernel/tests/forms.h"
#include "features/CORBAAny.h"
#include "features/QORIAlias.h"
#include "features/journal/Journal.h"
#include "geometry/QORCell.h"
#include "geometry/QORCellTable.h"
#include "geometry/QORFace.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORTopBodyTools.h"
#include "naming/QORBrpGraph.h"

using Topology = QORMfTopoServices;
using Objects = QORListValQORBaseUnknown_var;

static std::vector<QORCell_var> CellsOf(const QORBody_var& body) {
  std::vector<QORCell_var> cells;
  for (int dimension : {2, 1, 0})
    for (auto& cell : body->cells(dimension)) cells.push_back(cell);
  return cells;
}

static QORIBRepAccess_var Select(const QORCell_var& cell, QORBrpScope* scope) {
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(scope);
  return QORMfBRepUtils::GetBRepAccess(cell, scope, Topology::GetBRepAccessElementType(cell, body), 1);
}

struct PickedCells : testing::Test, BodyModel {
  QORISpecObject_var block = Add("Block", {0, 0, 0, 100, 60, 40});
  QORISpecObject_var pocket = Cut("Pocket", {30, -5, 20, 70, 30, 45});  // splits the edge between top and front
  QORISpecObject_var chamfer = Add("Chamfer", {1, 5});

  PickedCells() { part->Update(nullptr); }

  QORISpecObject_var Result() { return QORIPrtPart_var(part)->GetMainToolResult(); }

  QORBrpScope* Scope() { return QORMfBRepUtils::GetScope(Result()); }

  std::vector<QORIBRepAccess_var> SelectAll() {
    std::vector<QORIBRepAccess_var> selections;
    for (auto& cell : CellsOf(QORMfBRepUtils::GetBodyOfScope(Scope()))) selections.push_back(Select(cell, Scope()));
    return selections;
  }
};

TEST_F(PickedCells, KnowWhatTheyAre) {
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(Scope());

  static const struct {
    const char *interfaceName, *geometry, *name;
    int neighbours[3];  // vertices, edges, faces; 0 where that depends on the cell
  } kinds[] = {{"QORIRSur", "QORPlane", "Face", {0, 0, 1}},
               {"QORIREdge", "QORLine", "Edge", {2, 1, 2}},
               {"QORIFVertex", "QORPoint", "Vertex", {1, 3, 3}}};

  std::map<std::string, std::array<int, 3>> made;  // faces, edges and vertices by the feature that made them
  for (auto& cell : CellsOf(body)) {
    int type = Topology::GetBRepAccessElementType(cell, body);
    QORIBRepAccess_var selection = Select(cell, Scope());
    ASSERT_TRUE(selection);
    EXPECT_EQ(selection->GetBRepElementType(), type);
    EXPECT_EQ(selection->GetSelectingCell(), cell);
    EXPECT_EQ(selection->ResolveCells(), Objects{cell});
    EXPECT_EQ(selection->GetSelectingFeature(), Result());
    EXPECT_EQ(selection->GetReferenceSelectingFeature(), chamfer);
    ++made[selection->GetReferenceInitialFeature()->GetName().ToUtf8()][type];

    for (int other = 0; other < 3; ++other) {
      bool own = other == type;
      EXPECT_EQ(qor::Take(selection->QueryInterface(kinds[other].interfaceName)) != nullptr, own);
      EXPECT_EQ(qor::Take(selection->QueryInterface(kinds[other].geometry)) != nullptr, own);
    }
    EXPECT_EQ(QORIAlias_var(selection)->GetAlias(), kinds[type].name);
    for (int dimension : {0, 1, 2}) {
      Objects cells = selection->ResolveCellsOfDimension(dimension);
      Objects neighbours = selection->ResolveAccessesOfDimension(dimension);
      EXPECT_EQ(neighbours.Size(), cells.Size());
      int expected = kinds[type].neighbours[dimension];
      EXPECT_EQ(cells.Size(), expected ? expected : cells.Size());
      for (QORIBRepAccess_var neighbour : neighbours) {
        EXPECT_EQ(neighbour->GetCellDimension(), dimension);
        EXPECT_TRUE(neighbour->ResolveCellsOfDimension(cell->GetDimension()).Locate(cell));
      }
    }
    QORIOrientation_var face = selection;
    EXPECT_EQ(face ? face->GetOrientation(body) : 0, type == 0 ? Topology::GetFaceOrientation(cell, body) : 0);
  }
  // The notch parts one edge of the block, the chamfer takes one away with its ends.
  EXPECT_EQ(made, (decltype(made){{"Block", {6, 12, 6}}, {"Pocket", {4, 11, 8}}, {"Chamfer", {1, 4, 4}}}));
}

TEST_F(PickedCells, AreEqualOnTheSameCell) {
  std::vector<QORIBRepAccess_var> selections = SelectAll(), again = SelectAll();
  for (size_t i = 0; i < selections.size(); ++i)
    for (size_t j = 0; j < again.size(); ++j) {
      EXPECT_EQ(selections[i] == again[j], i == j) << i << " " << j;
      EXPECT_EQ(selections[i]->IsSame(again[j], SelectorMode::Usual), i == j) << i << " " << j;
    }
  EXPECT_FALSE(selections[0]->IsSame(nullptr));
  EXPECT_FALSE(selections[0] == part);
}

// In another body than the main one nothing else tells which result a face was picked on.
TEST_F(PickedCells, StayWhereTheyWerePickedWhenTheirHistoryIsRead) {
  QORISpecObject_var other = Make("MechanicalTool");
  Append(part, other);
  QORISpecObject_var first = Make("First", {200, 0, 0, 250, 60, 40}, "PrtAdd", other),
                     second = Make("Second", {200, 0, 30, 220, 30, 60}, "PrtAdd", first);
  other->Update(nullptr);
  QORBrpScope* scope = QORMfBRepUtils::GetScope(QORMfBRepUtils::GetResultFeature(second));
  int faces = 0;
  for (auto& cell : QORMfBRepUtils::GetBodyOfScope(scope)->cells(2)) {
    QORIBRepAccess_var face = Select(cell, scope);
    face->ListModificationFeatures();
    for (QORIBRepAccess* ancestor : face->ListAncestorAccesses(nullptr, 0)) ancestor->Release();
    EXPECT_EQ(face->GetSelectingScope(), scope);
    ++faces;
  }
  EXPECT_EQ(faces, 9);
}

TEST_F(PickedCells, AreToldInTheTraceWhenTheyLoseTheirNode) {
  QORIBRepAccess_var face = SelectAll()[0];
  QORIBRepAccess* selection = face;
  Written written;
  QORMfBRepDump::ForceDebug(MFDebug_InitSelect);
  selection->SetValid(0);
  selection->SetValid(1);
  Scope()->GetGraph()->DeleteScope(selection->GetCreatingScope());
  EXPECT_TRUE(selection->IsNull());
  QORMfBRepDump::RazDebug();
  EXPECT_EQ(written.Take(),
            " --> Swap Validity  FALSE (Raz Donnees Caches) :  (*,0x) \n"
            " --> Swap Validity TRUE :  (*,0x) \n"
            " --> Swap Validity  FALSE (Raz Donnees Caches) :  (*,0x) \n");
}

// Selections themselves follow only what an update leaves alone. Stored ones are found again in the new result.
TEST_F(PickedCells, LiveAsLongAsTheirCell) {
  std::vector<QORIBRepAccess_var> old = SelectAll();
  SetForm(chamfer, {1, 8});
  part->Update(nullptr);
  std::vector<QORCell_var> cells = CellsOf(QORMfBRepUtils::GetBodyOfScope(Scope()));
  int kept = 0;
  std::set<std::string> told;
  for (QORIBRepAccess* selection : old) {
    if (QORIFeaturize* edge = selection->IsNull() ? dynamic_cast<QORBRepAccessImpl*>(selection) : nullptr)
      EXPECT_FALSE(edge->FeaturizeBorder());
    else if (!dynamic_cast<QORBRepAccessImpl*>(selection))
      told.insert(TextOfError<QORMfErrAssertFailed>([&] { selection->ListModificationFeatures(); }));
    QORCell_var cell = selection->GetSelectingCell();
    bool remains = cell && cell->GetDimension() == 2 && std::ranges::find(cells, cell) != cells.end();
    kept += remains;
    EXPECT_EQ(!selection->IsNull(), remains);
    EXPECT_EQ(selection->GetSelectingScope(), remains ? Scope() : nullptr);
  }
  EXPECT_GT(kept, 3);
  EXPECT_EQ(told, (std::set<std::string>{"no error", "validBRepAccess != NULL_var"}));
}

// They are held while the part changes under them. A reference too few or too many shows when the document closes.
TEST_F(PickedCells, MayBeAskedAtAnyTime) {
  std::mt19937 random(1);
  auto any = [&](size_t count) { return int(random() % count); };
  auto& journal = features::Journal::Get();
  const QORISpecObject_var shapes[] = {block, pocket, chamfer};
  std::vector<QORIBRepAccess_var> held = SelectAll();

  auto release = [](const QORListPtrQORIBRepAccess& listed) {
    for (QORIBRepAccess* selection : listed)
      if (selection) selection->Release();
  };
  auto ask = [&](QORIBRepAccess* selection, const QORISpecObject_var& result, int way) {
    switch (way) {
      case 0:
        return release(selection->ListAncestorAccesses(result, any(3)));
      case 1:
        return release(selection->ListDescendantAccesses(result, any(3)));
      case 2:
        return release(selection->ListModificationAccesses());
      case 3:
        return (void)selection->ResolveAccessesOfDimension(any(3));
      case 4:
        return (void)selection->GetNecessaryFeatures();
      default:
        EXPECT_EQ(selection->CheckValidity() ? selection->ResolveCells().Size() : 1, 1);
    }
  };
  for (int step = 0; step < 400; ++step) {
    if (any(12)) {
      QORISpecObject_var result = QORMfBRepUtils::GetResultFeature(shapes[any(3)]);
      Flush(qor::Guard([&] { ask(held[any(held.size())], result, any(6)); }));
      continue;
    }
    int number = journal.Begin();
    SetForm(pocket, {30, -5, 20, 70, 25. + any(10), 45});
    if (any(3)) Flush(qor::Guard([&] { part->Update(nullptr); }));
    journal.Commit();
    if (any(2)) journal.Undo(number, number);
    if (any(2)) journal.Redo(number, number);
    if (any(2)) std::ranges::copy(SelectAll(), std::back_inserter(held));
  }
}

TEST_F(PickedCells, AreFoundAgainWhenStored) {
  auto store = [&] {
    std::set<_SEQUENCE_octet> stored;
    for (auto& selection : SelectAll()) {
      _SEQUENCE_octet identifier;
      selection->GetIdentifier(identifier);
      stored.insert(identifier);
    }
    return stored;
  };
  QORNamingPart* names = QORINamingPart_var(part)->GetNamingPart();
  auto find = [&](const _SEQUENCE_octet& stored) {
    return QORIBRepAccess_var(qor::Take(names->ResolveConnector(stored, 0, "")));
  };
  std::set<_SEQUENCE_octet> stored = store();
  EXPECT_EQ(stored.size(), SelectAll().size());

  SetForm(block, {0, 0, 0, 140, 80, 42});
  part->Update(nullptr);
  EXPECT_EQ(store(), stored);
  for (auto& identifier : stored) {
    QORIBRepAccess_var found = find(identifier);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->GetSelectingScope(), Scope());
    _SEQUENCE_octet again;
    found->GetIdentifier(again);
    EXPECT_EQ(again, identifier);
  }

  SetForm(pocket, {200, 200, 0, 210, 210, 10});  // misses the block
  part->Update(nullptr);
  size_t left = std::ranges::count_if(stored, [&](auto& identifier) { return bool(find(identifier)); });
  EXPECT_GT(left, 0u);
  EXPECT_LT(left, stored.size());
}

// A sheet has border edges; a wire has edges, inner vertices and ends.
TEST_F(PickedCells, KnowBordersAndWires) {
  QORFace_var top = QORMfBRepUtils::GetBodyOfScope(Scope())->cells(2).Next();
  QORListPtrQORCell faces{top}, edges;
  for (auto& edge : top->boundary()) edges.Append(edge);
  edges.RemovePosition(1);
  static const char* const interfaces[] = {"QORIRSur",          "QORIREdge",     "QORIFVertex",    "QORIBorderREdge",
                                           "QORIBorderFVertex", "QORIWireREdge", "QORIWireFVertex"};
  std::set<int> types;
  for (auto& cells : {faces, edges}) {
    QORBody_var body;
    QORTopBodyTools::BuildBody(Geometry(), cells, {}, body);
    QORISpecObject_var datum = Make("GeometricalElement3D");
    QORBrpScope* scope = QORIMfScopeAccess_var(datum)->CreateScopeAndNodes(body);
    for (auto& cell : CellsOf(body)) {
      QORIBRepAccess_var selection = Select(cell, scope);
      ASSERT_TRUE(selection);
      int type = Topology::GetBRepAccessElementType(cell, body);
      types.insert(type);
      EXPECT_EQ(selection->GetBRepElementType(), type);
      for (int other = 0; other < 7; ++other)
        EXPECT_EQ(qor::Take(selection->QueryInterface(interfaces[other])) != nullptr, other == type);
      EXPECT_EQ(selection->ResolveCells(), Objects{cell});
      EXPECT_EQ(selection->GetInitialFeature(), datum);
    }
  }
  EXPECT_EQ(types, (std::set{0, 2, 3, 4, 5, 6}));
}

TEST(PickedCell, OutlivesItsDocument) {
  std::vector<QORIBRepAccess_var> left;

  struct Part : PickedCells {
    void TestBody() override {}
  };

  left = Part().SelectAll();
  for (QORIBRepAccess* selection : left) EXPECT_TRUE(selection->IsNull());
}

TEST_F(PickedCells, BecomeFeaturesThatFollowThem) {
  static const char* const types[][2] = {
      {"FeatureFVERTEX", "FeatureFVERTEX"}, {"FeatureFEDGE", "FeatureREDGE"}, {"FeatureFSUR", "FeatureRSUR"}};

  struct Made {
    QORIMfBRep_var feature;
    short dimension;
  };

  std::vector<Made> made;
  for (auto& selection : SelectAll()) {
    short dimension = selection->GetCellDimension();
    QORIFeaturize_var featurize = selection;
    for (bool relimited : {false, true}) {
      QORISpecObject_var feature = relimited ? featurize->FeaturizeR() : featurize->FeaturizeF();
      ASSERT_TRUE(feature);
      EXPECT_EQ(feature->GetType(), types[dimension][relimited]);
      feature->Update(nullptr);
      made.push_back({feature, dimension});
    }
    EXPECT_FALSE(featurize->FeaturizeBorder());
    EXPECT_FALSE(featurize->FeaturizeWire());
  }
  SetForm(block, {0, 0, 0, 140, 80, 42});
  part->Update(nullptr);
  for (auto& [feature, dimension] : made) {
    QORISpecObject_var(feature)->Update(nullptr);
    QORListPtrQORCell cells = feature->ListCells(nullptr);
    EXPECT_GT(cells.Size(), 0);
    for (QORCell* cell : cells) EXPECT_EQ(cell->GetDimension(), dimension);
    for (QORCell* cell : cells) cell->Release();
  }
}
