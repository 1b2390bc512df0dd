// Constraints that a person makes by picking, and what a part keeps of it.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/headers/QORCommandHeader.h"
#include "neighbours/testing/Scenario.h"

struct ByHand : Scenario {
  ByHand() {
    Play("start Sketch \"XY rectangle 0 0 100 60 circle 50 30 14\"\nstart Pad \"Sketch.1 10\"\nview 0.3 1 -2");
  }

  int CountFeatures() const { return model.container->ListMembers("QORISpecObject").Size(); }

  int CountConstraints() const { return model.container->ListMembers("QORICst").Size(); }
};

TEST_F(ByHand, WhatIsCancelledOrUndoneLeavesNothing) {
  int before = CountFeatures(), built = model.Find("Pad.1")->GetUpdateStamp();
  ASSERT_EQ(Play("start CreateConstraint\nclick 50 0 10\nclick 50 60 10\nhover 120 30 10\nhover 110 40 10"), "");
  EXPECT_EQ(CountConstraints(), 1) << "the distance replaces the length";
  EXPECT_EQ(model.Find("Pad.1")->GetUpdateStamp(), built) << "following the mouse builds no solid";
  ASSERT_EQ(Play("escape"), "");
  EXPECT_EQ(CountFeatures(), before);

  ASSERT_EQ(Play("start CreateConstraint\nclick 50 0 10\nclick 50 60 10\nclick 130 40 10"), "");
  EXPECT_EQ(CountConstraints(), 1);
  ASSERT_EQ(Play("undo"), "");
  EXPECT_EQ(CountFeatures(), before);
}

// The second click only places the length of the first edge.
TEST_F(ByHand, AnElementIsNotTiedToItself) {
  ASSERT_EQ(Play("start CreateConstraint\nclick 50 0 10\nclick 30 0 10"), "");
  EXPECT_EQ(Read("command"), "SelectHeader");
  EXPECT_EQ(Read("constraint Part\\PartBody\\Length.1"), "Length Measured 100");
  EXPECT_EQ(CountConstraints(), 1);
}

// A face that cannot be tied to the edge is no longer a feature once the edge has its length.
TEST_F(ByHand, WhatCannotBeTiedLeavesNothing) {
  ASSERT_EQ(Play("start CreateConstraint\nclick 50 0 10\nclick 110 40 10"), "");
  int alone = CountFeatures();
  ASSERT_EQ(Play("undo\nstart CreateConstraint\nclick 50 0 10\nclick 50 44 5\nclick 110 40 10"), "");
  EXPECT_EQ(Read("constraint Part\\PartBody\\Length.1"), "Length Measured 100");
  EXPECT_EQ(CountFeatures(), alone);
}

// A contextual menu from which nothing is chosen is no step.
TEST_F(ByHand, StepsAreTakenBackWhileTheCommandRuns) {
  ASSERT_EQ(Play("start CreateConstraint\nclick 50 0 10\nclick 50 60 10\nmenu 50 -30 10\nescape\nundo"), "");
  EXPECT_EQ(Read("constraint Part\\PartBody\\Length.1"), "Length Measured 100");
  ASSERT_EQ(Play("redo\nclick 130 40 10"), "");
  EXPECT_EQ(Read("constraint Part\\PartBody\\Pad.1\\Distance.2"), "Distance Measured 60");
  EXPECT_EQ(CountConstraints(), 1);
}
