#include <gtest/gtest.h>

#include <set>

#include "features/LifeCycleObject.h"
#include "features/QORISpecEvents.h"
#include "features/records/Session.h"
#include "features/tests/Shapes.h"
#include "features/update/QORSpecCycleError.h"

using namespace shapes;

static std::string Stale(std::initializer_list<QORISpecObject_var> features) {
  std::string text;
  for (auto& feature : features)
    if (!feature->IsUpToDate(nullptr)) text += (text.empty() ? "" : " ") + feature->GetName().ToUtf8();
  return text;
}

// Two bodies: three chained shapes, the middle one inactive, and an operation on the second body's result.
struct TwoBodies : Part {
  QORISpecObject_var length = MakeParameter(1), other = MakeParameter(2), tool = AddBody("Tool"),
                     body = AddBody("Body"), peg = AddShape(tool, "Peg", other), pad = AddShape(body, "Pad", length),
                     hole = AddShape(body, "Hole", length), cut = AddShape(body, "Cut", other);

  TwoBodies() {
    Refer(cut, "Operand", tool, "ResultOUT");
    SetActive(hole, false);
    root->Update(nullptr);
  }
};

TEST(Update, BuildsEachFeatureOnceInTheOrderOfInputs) {
  TwoBodies part;
  EXPECT_EQ(Built(), "Peg Tool Pad Cut Body Part");
  EXPECT_EQ(part.root->Update(nullptr), 0);
  EXPECT_EQ(Built(), "");

  SetValue(part.length, 5);
  EXPECT_EQ(Stale({part.peg, part.tool, part.pad, part.hole, part.cut, part.body, part.root}),
            "Pad Hole Cut Body Part");
  part.root->Update(nullptr);
  EXPECT_EQ(Built(), "Pad Cut Body Part");

  SetActive(part.hole, true);
  part.root->Update(nullptr);
  EXPECT_EQ(Built(), "Hole Cut Body Part");
}

TEST(Update, AnOperandIsBuiltBeforeWhoeverConsumesItsBody) {
  TwoBodies part;
  Built();
  SetValue(part.other, 3);
  part.cut->Update(nullptr);
  EXPECT_EQ(Built(), "Peg Cut");  // not the second body itself, whose result is that of its last shape
  EXPECT_EQ(Stale({part.cut, part.tool, part.body}), "Tool Body");
}

TEST(Update, OnlyUsersThroughInputsGoStale) {
  TwoBodies part;
  auto measure = part.Make("TestConstraint", "Measure"), mark = part.Make("TestConstraint", "Mark"),
       early = part.Make("TestConstraint", "Early"), empty = part.AddBody("Empty");
  Refer(measure, "Measured", part.body, "ResultOUT");
  Refer(early, "Measured", empty, "ResultOUT");  // without a result, the body itself counts
  Set(mark, "Elements", part.pad);
  for (auto& f : {measure, mark, early, part.root}) f->Update(nullptr);

  int stamp = measure->GetUpdateStamp();
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  SetValue(part.length, 7);
  EXPECT_EQ(Stale({part.peg, part.tool, part.pad, part.cut, measure, mark, early}), "Pad Cut Measure");
  empty->MarkForRebuild();
  EXPECT_EQ(Stale({mark, early}), "Early");
  part.root->Update(nullptr);
  measure->Update(nullptr);
  journal.Commit();
  EXPECT_GT(measure->GetUpdateStamp(), stamp);

  journal.Undo(step, step);
  EXPECT_EQ(Stale({part.peg, part.tool, part.pad, part.cut, part.body, part.root, measure, mark, early}), "");
  EXPECT_EQ(measure->GetUpdateStamp(), stamp);
  EXPECT_EQ(At(part.length)->GetDouble(Key("Value")), 1);
}

TEST(Update, WritingWhatIsThereChangesNothing) {
  Part part;
  auto user = part.Make("TestConstraint", "User");
  auto numbers = user->AddAttribute("Numbers", tk_list, tk_double, sp_IN);
  numbers->SetDouble(1);
  numbers->SetDouble(1);
  EXPECT_EQ(numbers->Size(), 2);
  user->Update(nullptr);
  numbers->SetDouble(1, 2);
  EXPECT_EQ(Stale({user}), "");
  numbers->SetDouble(3, 2);
  EXPECT_EQ(Stale({user}), "User");
}

TEST(Update, WhoeverReadsAnAttributeGoesStaleWhenItsFeatureIsRemoved) {
  TwoBodies part;
  auto measure = part.Make("TestConstraint", "Measure");
  Refer(measure, "Measured", part.hole, "ResultOUT");  // that of an inactive shape is no component of its own
  measure->Update(nullptr);
  LifeCycleObject_var(part.hole)->remove(0);
  EXPECT_EQ(Stale({part.pad, measure, part.cut}), "Measure Cut");
}

TEST(Update, ALoopGivesOneErrorThatKnowsItsMembers) {
  Part part;
  QORISpecObject_var a = part.Make("TestConstraint", "A"), b = part.Make("TestConstraint", "B"),
                     c = part.Make("TestConstraint", "C"), user = part.Make("TestConstraint", "User");
  Set(a, "Measured", b);
  Set(b, "Measured", c);
  Set(c, "Measured", a);
  Set(user, "Measured", a);
  for (int round = 0; round < 2; ++round) {
    QORError* error = qor::Guard([&] { user->Update(nullptr); });
    auto* cycle = dynamic_cast<QORSpecCycleError*>(error);
    ASSERT_TRUE(cycle);
    EXPECT_TRUE(cycle->IsLooped());
    ASSERT_EQ(cycle->GetCycle().Size(), 3);
    EXPECT_EQ(cycle->GetCycle()[1], c);
    EXPECT_EQ(cycle->GetCycle()[2], b);
    EXPECT_EQ(cycle->GetCycle()[3], a);
    for (auto& f : {a, b, c, user}) EXPECT_FALSE(f->ActiveUpdate() || f->IsUpToDate(nullptr));
    Flush(error);
    EXPECT_EQ(Built(), "A passes, C passes, B passes, A closes, User closes,");
  }
}

TEST(Update, AnErrorStoredDuringTheBuildOutlastsIt) {
  Part part;
  auto length = part.MakeParameter(1);
  auto shape = part.AddShape(part.AddBody("Body"), "Refused", length);
  shape->Update(nullptr);
  EXPECT_FALSE(shape->IsUpToDate(nullptr));
  shape->SetName("Accepted");
  shape->Update(nullptr);
  EXPECT_TRUE(shape->IsUpToDate(nullptr));
}

TEST(Update, AFailedBuildLeavesTheFeatureStale) {
  TwoBodies part;
  auto user = part.Make("TestConstraint", "User");
  Set(user, "Measured", part.pad);
  user->Update(nullptr);
  QORISpecEvents_var(user)->TakeEventsOf(part.pad);  // from now on only the question tells that the input is stale
  part.pad->MarkForRebuild();
  user->SetName("Fails");
  EXPECT_NE(user->Update(nullptr), 0);
  EXPECT_EQ(Stale({part.pad, user}), "Fails");
}

TEST(Update, WhatWasBuiltAnewIsNewToItsReaders) {
  TwoBodies part;
  auto user = part.Make("TestConstraint", "User"), reader = part.Make("TestConstraint", "Reader");
  Set(user, "Measured", part.pad);
  Set(reader, "Measured", user);
  reader->Update(nullptr);
  QORISpecEvents_var(user)->TakeEventsOf(part.pad);  // from now on only the question tells that the input is stale
  for (const char* name : {"Pad", "Throws"}) {       // also when there was no building it for a while
    SCOPED_TRACE(name);
    part.pad->MarkForRebuild();
    part.pad->SetName(name);
    Flush(qor::Guard([&] { user->Update(nullptr); }));
    part.pad->SetName("Pad");
    user->Update(nullptr);
    EXPECT_EQ(Stale({user, reader}), "Reader");
    reader->Update(nullptr);
  }
}

TEST(Update, InputsBeyondAttributesCountFromTheMomentTheyAreAdded) {
  Part part;
  auto length = part.MakeParameter(1);
  auto user = part.Make("TestConstraint", "User"), guest = part.Make("TestConstraint", "Guest");
  for (auto& f : {user, guest}) f->Update(nullptr);
  user->AddINObject(length);
  QORSpecAddINExternal(guest, length);
  QORSpecAddINExternal(guest, length);
  EXPECT_EQ(Stale({user, guest}), "");
  SetValue(length, 2);
  EXPECT_EQ(Stale({user, guest}), "User Guest");
  for (auto& f : {user, guest}) f->Update(nullptr);
  EXPECT_EQ(Stale({user, guest}), "");
  user->RemoveINObject(length);
  QORSpecRemoveINExternal(guest, length);
  SetValue(length, 3);
  EXPECT_EQ(Stale({user, guest}), "");
}

TEST(Update, OneThatBeginsByItselfBelongsToTheStepBeforeIt) {
  TwoBodies part;
  auto computed = [&] { return At(part.cut)->GetString(Key("Note")) + At(part.pad)->GetString(Key("Note")); };
  auto& journal = features::Journal::Get();
  int stamp = part.pad->GetUpdateStamp(), step = journal.Begin();
  SetValue(part.length, 9);
  journal.Commit();
  part.root->Update(nullptr);
  EXPECT_EQ(computed(), "29");
  journal.Undo(step, step);
  EXPECT_EQ(computed() + Stale({part.root}), "21");
  EXPECT_EQ(part.pad->GetUpdateStamp(), stamp);
  journal.Redo(step, step);
  EXPECT_EQ(computed() + Stale({part.root}), "29");
  journal.Forget(0, journal.Begin());
  journal.Abort();
}

TEST(Update, WritesOfABuildReachWhoeverWasBuiltBefore) {
  Part part;
  auto shape = part.AddShape(part.AddBody("Body"), "Shape", part.MakeParameter(1));
  auto reader = part.Make("TestConstraint", "Reader");
  Refer(reader, "Measured", shape, "ResultIN");  // not what the shape computes, so nobody waits for it
  reader->Update(nullptr);
  shape->SetName("Rewires");
  shape->Update(nullptr);
  EXPECT_EQ(Stale({shape, reader}), "Reader");
}

TEST(Update, CopiesThatChangeInDifferentSessionsGetOtherStamps) {
  std::set<int> stamps;
  for (features::Session& session : std::vector<features::Session>(3)) {  // two may meet by chance
    session.HasLoaded(100);
    stamps.insert(session.NextStamp());
  }
  EXPECT_GT(stamps.size(), 1);
  EXPECT_GT(*stamps.begin(), 100);
}
