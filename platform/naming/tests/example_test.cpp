// A box with one edge cut away, followed through changes, undo and saving.
#include "naming/QORNamingReference.h"
#include "naming/QORReportErrors.h"
#include "part.h"

namespace {
const std::string T = "F(57,2)", B = "F(57,1)", FR = "F(57,0,F(12,r1))", R = "F(57,0,F(12,r2))",
                  BK = "F(57,0,F(12,r3))", L = "F(57,0,F(12,r4))", G = "F(91,," + FR + "," + R + ")";

// The box abcd, efgh above it; its edge bf gives way to the face ijlk.
class Example : public testing::Test, public Part {
 protected:
  void BuildBox() {
    space.cells.clear();
    Sketch(12, "abcd");
    Prism(57, 12, "abcdefgh");
  }

  void CutEdge() {
    ASSERT_EQ(Find(57, "E(" + FR + "," + R + ")"), "bf");
    Store(91, {57}, {"aijcd", "eklgh", "aike", "jcgl", "cdhg", "daeh", "ijlk"},
          {{21, {"bf"}, {"ijlk"}},
           {23, {"abcd"}, {"aijcd"}},
           {23, {"efgh"}, {"eklgh"}},
           {23, {"abfe"}, {"aike"}},
           {23, {"bcgf"}, {"jcgl"}},
           {23, {"cdhg"}, {"cdhg"}}});
  }

  void ExpectNames() {
    struct {
      std::string label, inBox, afterCut;
    } const references[] = {{T, "efgh", "eklgh"},
                            {"E(" + T + "," + FR + ")", "ef", "ek"},
                            {"V(" + T + "," + BK + "," + L + ")", "h", "h"},
                            {"E(" + FR + "," + R + ")", "bf", "lost"},
                            {"V(" + T + "," + FR + "," + R + ")", "f", "lost"},
                            {G, "lost", "ijlk"},
                            {"F(91,," + R + "," + FR + ")", "lost", "ijlk"},
                            {"V(" + T + "," + FR + "," + G + ")", "lost", "k"},
                            {"F(57,0)", "abfe bcgf cdhg daeh", "aike jcgl cdhg daeh"},
                            {"F(57,2,F(7,))", "efgh", "eklgh"}};

    for (auto& [label, inBox, afterCut] : references) {
      EXPECT_EQ(Find(57, label), inBox) << label;
      EXPECT_EQ(Find(91, label), afterCut) << label;
    }
    ExpectRoundTrips(57);
    ExpectRoundTrips(91);
  }

  QORBrpObject* Node(int feature, const char* cell) {
    return graph->FindNodeAssociatedTo({space(cell)}, graph->FindScope(feature))[1];
  }
};
}  // namespace

TEST_F(Example, NamesOutliveChanges) {
  BuildBox();
  CutEdge();
  ExpectNames();

  auto *box = graph->FindScope(57), *cut = graph->FindScope(91);
  EXPECT_EQ(cut->Size(), 7);
  EXPECT_EQ(Node(57, "daeh"), Node(91, "daeh"));  // left alone
  EXPECT_EQ(Node(91, "eklgh")->GetParent(1), Node(57, "efgh"));
  EXPECT_EQ(Node(91, "eklgh")->GetCreatingScope(), cut);
  EXPECT_EQ(Node(91, "eklgh")->GetLabel(), nullptr);
  EXPECT_STREQ(*Node(57, "efgh")->GetLabel(), "2");
  EXPECT_STREQ(*Node(91, "ijlk")->GetEtiquette(), G.c_str());
  auto* location = Node(91, "eklgh")->GetLocation()->GetNamingReference(space.Context());
  EXPECT_STREQ(location->PrintableName().GetPrintable(), "Face(#57,2)");
  location->Release();
  QORListPtrQORBrpObject traced;
  QORBrpTraceInScope(box, cut, traced);
  EXPECT_EQ(traced.Size(), 7);

  BuildBox();  // in another size: all cells are new
  EXPECT_TRUE(box->IsPassive() && !box->IsDeleted());
  EXPECT_NE(graph->FindScope(57)->GetBrpEle(), box->GetBrpEle());
  EXPECT_EQ(Find(57, "F(57,2)"), "efgh");
  CutEdge();
  ExpectNames();
}

TEST_F(Example, NamesAreSavedAndRead) {
  BuildBox();
  CutEdge();
  auto block = Write();
  auto number = graph->FindScope(91)->GetBrpEle();
  Read(block);
  ExpectNames();
  EXPECT_EQ(graph->FindScope(91)->GetBrpEle(), number);
  EXPECT_EQ(Write(), block);

  BuildBox();  // the cut still comes from the old box
  Read(Write());
  EXPECT_EQ(Find(91, T), "?");
}

TEST_F(Example, UndoBringsBackTheSameScopes) {
  int first = graph->NewTransaction();
  EXPECT_EQ(graph->IsEmptyTransaction(first), 1);
  BuildBox();
  CutEdge();
  graph->CommitTransaction(first);
  EXPECT_EQ(graph->IsEmptyTransaction(first), 0);
  auto *box = graph->FindScope(57), *cut = graph->FindScope(91);
  auto before = space.cells;

  int second = graph->NewTransaction();
  BuildBox();
  CutEdge();
  graph->CommitTransaction(second);
  for (int round = 0; round < 2; ++round) {
    graph->AbortTransaction(second);
    std::swap(space.cells, before);
    EXPECT_EQ(graph->FindScope(57), box);
    EXPECT_EQ(graph->FindScope(91), cut);
    ExpectNames();
    graph->RedoTransaction(second);
    std::swap(space.cells, before);
    EXPECT_TRUE(box->IsPassive());
    ExpectNames();
  }
  graph->AbortTransaction(second);
  graph->AbortTransaction(first);
  EXPECT_EQ(graph->FindScope(57), nullptr);
  graph->RedoTransaction(first);
  EXPECT_EQ(graph->FindScope(57), box);
}

// A command is cancelled after another window has built the same feature again, which steps aside meanwhile: undo there
// leads to what was before both.
TEST_F(Example, UndoLeadsToWhatWasThereWhenTheStepWasDoneAgain) {
  BuildBox();
  auto* first = graph->FindScope(57);
  int cancelled = graph->NewTransaction();
  BuildBox();
  CutEdge();
  int newer = graph->NewTransaction();
  BuildBox();
  CutEdge();
  graph->CommitTransaction(newer);
  auto *last = graph->FindScope(57), *cut = graph->FindScope(91);
  graph->AbortTransaction(newer);
  graph->AbortTransaction(cancelled);
  graph->ForgetTransaction(cancelled);
  for (int round = 0; round < 2; ++round) {
    graph->RedoTransaction(newer);
    EXPECT_TRUE(graph->FindScope(57) == last && graph->FindScope(91) == cut);
    graph->AbortTransaction(newer);
    EXPECT_TRUE(graph->FindScope(57) == first && !graph->FindScope(91));
  }
}

// Selections keep plain pointers to scopes and nodes and ask them whether they are still good.
TEST_F(Example, OldPointersCanBeAsked) {
  BuildBox();
  CutEdge();
  auto* cut = graph->FindScope(91);
  auto *top = Node(91, "eklgh"), *oldTop = Node(57, "efgh"), *left = Node(91, "daeh");
  QORBaseUnknown_var held = top;

  int transaction = graph->NewTransaction();
  graph->DeleteScope(cut);
  EXPECT_TRUE(cut->IsDeleted() && !cut->GetGraph() && !cut->Size());
  EXPECT_TRUE(top->IsNull() && !top->GetGraph() && !top->GetNbAssociatedObjects());
  EXPECT_FALSE(left->IsNull() || oldTop->IsNull());
  EXPECT_FALSE(held);
  graph->AbortTransaction(transaction);
  EXPECT_TRUE(!cut->IsDeleted() && !top->IsNull() && held);
  ExpectNames();

  graph->DeleteScope(graph->FindScope(57));  // its nodes still name those of the cut
  EXPECT_FALSE(oldTop->IsNull());
  EXPECT_EQ(Find(91, T), "eklgh");
  graph->DeleteScope(cut);  // not to be undone
  EXPECT_TRUE(oldTop->IsNull() && left->IsNull() && top->IsNull());
  graph.reset();
  EXPECT_FALSE(held);
  EXPECT_EQ(held->IsNull(), 1);
}

TEST_F(Example, DamagedBlocksAreRefused) {
  BuildBox();
  CutEdge();
  auto block = Write();
  unsigned random = 1;
  for (std::size_t i = 0; i < 2 * block.size(); ++i) {
    auto damaged = i < block.size() ? block.substr(0, i) : block;
    if (i >= block.size()) damaged[i - block.size()] ^= char(1 << (random = random * 1103515245 + 12345) % 8);
    if (auto* error = qor::Guard([&] { Read(damaged); })) {
      EXPECT_EQ(graph->GetNbScopes(), 0);
      Flush(error);
    } else {
      EXPECT_GE(i, block.size());
      graph->CheckItAll();
    }
  }
}
