#include "features/paths/QORPathElement.h"

#include <gtest/gtest.h>

#include <memory>

#include "features/QORIPathAccess.h"
#include "features/QORIRedrawEvent.h"

namespace {
struct Plain : qor::Object {};

struct Drawn : qor::Answers<qor::Object, QORIRedrawEvent> {
  QOR_CLASS(Drawn, QORBaseUnknown)

  void Redraw() override {}
};
QOR_REGISTER(Drawn, Implementation, "Test")
QOR_ANSWERS(Drawn, QORIRedrawEvent)

struct PathTest : testing::Test {
  Plain root, leaf;
  Drawn upper, lower;
  QORPathElement path{&root};

  void SetUp() override {
    for (QORBaseUnknown* object : {qor::Unknown(&upper), qor::Unknown(&lower), qor::Unknown(&leaf)})
      path.AddChildElement(object);
  }

  QORBaseUnknown* Of(Drawn& object) { return qor::Unknown(&object); }
};
}  // namespace

TEST_F(PathTest, TheCursorGivesTheLeafFirstGoingUpAndTheTopFirstGoingDown) {
  path.InitToLeafElement();
  for (QORBaseUnknown* expected : {qor::Unknown(&leaf), Of(lower), Of(upper), qor::Unknown(&root)})
    EXPECT_EQ(path.NextFatherElement(), expected);
  EXPECT_EQ(path.NextFatherElement(), nullptr);
  EXPECT_EQ(path.NextFatherElement(), nullptr);
  EXPECT_EQ(path.NextChildElement(), &root);  // one step too many leaves the cursor before the top
  path.InitToTopElement();
  for (QORBaseUnknown* expected : {qor::Unknown(&root), Of(upper), Of(lower), qor::Unknown(&leaf)})
    EXPECT_EQ(path.NextChildElement(), expected);
  EXPECT_EQ(path.NextChildElement(), nullptr);
  EXPECT_EQ(path.NextFatherElement(), &leaf);
}

TEST_F(PathTest, SearchFindsTheObjectNearestTheLeafAndBrothersLast) {
  QORIRedrawEvent_var found = path.SearchObject("QORIRedrawEvent");
  EXPECT_TRUE(found == Of(lower));
  found->Release();  // the one that the search gave

  std::unique_ptr<QORPathElement> part(path.GetSubPath("QORIRedrawEvent"));
  EXPECT_EQ(part->Size(), 3);
  EXPECT_EQ(part->GetLeafElement(), Of(lower));
  EXPECT_EQ(path.GetSubPath("QORIPathAccess"), nullptr);
  EXPECT_EQ(path.SearchObject("NoSuchInterface"), nullptr);

  Drawn axis;
  QORPathElement picked(&root);
  picked.AddChildElement(&leaf, Of(axis));
  found = picked.Search(IID_QORIRedrawEvent);
  EXPECT_TRUE(found == Of(axis));
  found->Release();
  picked.AddFatherElement(Of(upper));
  found = QORISearchObject_var(&picked)->SearchObject("QORIRedrawEvent");
  EXPECT_TRUE(found == Of(upper));
  found->Release();
}

// What selections do: cut a path behind an object, and put the fathers of one path above another.
TEST_F(PathTest, PathsAreCutAndJoinedAtTheCursor) {
  QORPathElement cut(path);
  cut.InitToLeafElement();
  while (auto* element = cut.NextFatherElement()) {
    if (element == Of(lower)) break;
    cut.RemoveElement();
  }
  EXPECT_EQ(cut.Size(), 3);
  EXPECT_EQ(cut.GetLeafElement(), Of(lower));

  QORPathElement below(Of(lower));
  below.AddChildElement(&leaf);
  below.InitToTopElement();
  EXPECT_EQ(path.FindElement(below.NextChildElement()), Of(lower));
  while (auto* father = path.NextFatherElement()) below.AddFatherElement(father);
  EXPECT_TRUE(below == path);
  EXPECT_TRUE(QORBaseUnknown_var(&below) == QORBaseUnknown_var(&path));  // as selections compare them
  EXPECT_FALSE(below == cut);
  EXPECT_EQ(below.GetCurrentElement(), Of(lower));  // fathers came above it

  EXPECT_EQ(path.FindElement(IID_QORIRedrawEvent), Of(lower));
  EXPECT_EQ(path.FindElement(&below), nullptr);
  EXPECT_EQ(path.GetFollowingElement(), &leaf);
  QORPathElement_var handle = QORBaseUnknown_var(&path);
  EXPECT_EQ(static_cast<QORPathElement*>(handle), &path);
}
