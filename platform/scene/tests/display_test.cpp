// Displays follow the model: through notices, removals, undo, and in every place where an object is shown.
#include <gtest/gtest.h>

#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/documents/QORDocument.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORPrimitives.h"
#include "scene/Picked.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/displays/QORVisManager.h"
#include "scene/tests/Nodes.h"
#include "scene/viewers/QORViewer.h"

namespace {
struct DisplayTest : testing::Test {
  DisplayTest() {
    document = QORDocument::Create("SceneTest.SceneTest", "SceneTest");
    container = QORIFactoryOfContainers_var(document->GetCompoundContainer())
                    ->CreateContainer("SceneTestCont", "QORIContainer", "QORFeatCont");
    for (int i = 0; i < 4; ++i) chain.push_back(New(i ? chain.back() : nullptr));
  }

  ~DisplayTest() override { document->Close(); }

  QORISpecObject_var New(const QORISpecObject_var& father) { return MakeNode(container, father); }

  static void Tell(const QORISpecObject_var& node, QORNotification&& notice) {
    QORIModelEvents_var(node)->Dispatch(notice);
  }

  static void Show(const QORISpecObject_var& node, QORViewer& in) {
    QORPathElement path(node);
    EXPECT_TRUE(QORVisManager::GetVisManager()->AttachTo(&path, in.GetMain3DViewpoint(), {QORI3DGeoVisu::ClassId()}));
    in.Draw();
  }

  static std::vector<QORRep*> Shown(QORViewer& in) { return in.GetMain3DViewpoint()->GetRoot().GetChildren(); }

  QORDocument_var document;
  QORIContainer_var container;
  std::vector<QORISpecObject_var> chain;  // each the child of the one before
  QORViewer viewer{nullptr, "viewer"}, other{nullptr, "other"};
};
}  // namespace

TEST_F(DisplayTest, ChangeOfADescendantIsServedOnceForAllViewers) {
  Show(chain[0], viewer);
  Show(chain[0], other);
  NodeVisu& leaf = Visu(chain[3]);
  QORRep_var former = leaf.GiveRep();
  ASSERT_TRUE(former);
  EXPECT_FALSE(viewer.IsOutdated());

  Tell(chain[3], QORModify(chain[3], QORModify::ClassId()));
  EXPECT_EQ(leaf.modified, 1);
  EXPECT_EQ(leaf.built, 2);
  EXPECT_TRUE(viewer.IsOutdated() && other.IsOutdated());
  EXPECT_EQ(Visu(chain[2]).GiveRep()->GetChildren(), std::vector{leaf.GiveRep()});
  EXPECT_TRUE(former->GetParents().empty());
  EXPECT_EQ(Visu(chain[2]).built, 1) << "those above keep theirs";
}

TEST_F(DisplayTest, NewChildrenAppearAndHiddenOnesAreNotDrawn) {
  Show(chain[0], viewer);
  QORISpecObject_var child = New(chain[3]);
  auto factory = qor::CreateGeoFactory();
  Visu(child).body = qor::CreateBox(factory, {0, 0, 0}, {10, 10, 10});
  Tell(chain[3], QORCreate(child, chain[3]));
  viewer.Reframe();
  ASSERT_TRUE(viewer.Pick(320, 240).path);
  EXPECT_EQ(viewer.Pick(320, 240).path->Size(), 7) << "five nodes, body and face";

  Tell(child, QORModifyShowAttribut(child, 0));
  EXPECT_FALSE(viewer.Pick(320, 240).path);
  Tell(child, QORModifyShowAttribut(child, 1));
  EXPECT_TRUE(viewer.Pick(320, 240).path);
}

TEST_F(DisplayTest, OnlyAskingForItBuildsARepresentation) {
  NodeVisu& visu = Visu(chain[3]);
  EXPECT_EQ(visu.GiveRep(), nullptr);
  EXPECT_EQ(visu.GiveRep(), nullptr);
  EXPECT_EQ(visu.built, 0);
  visu.shown = 0;
  EXPECT_EQ(visu.GetRep(), nullptr);
  visu.shown = 1;
  EXPECT_NE(visu.GetRep(), nullptr) << "nothing to show is not remembered";
  EXPECT_EQ(visu.GetRep(), visu.GiveRep());
  EXPECT_EQ(visu.built, 2);
}

// Undo announces living objects as deleted, too.
TEST_F(DisplayTest, LivingObjectThatWasAnnouncedAsDeletedIsBackAtTheNextCommit) {
  Show(chain[0], viewer);
  Show(chain[0], other);
  for (int level : {3, 0}) {
    SCOPED_TRACE(level);
    QORRep_var former = Visu(chain[level]).GiveRep();
    Tell(chain[level], QORDelete(chain[level]));
    EXPECT_EQ(Visu(chain[level]).GiveRep(), nullptr);
    viewer.Draw();
    QORRep* now = Visu(chain[level]).GiveRep();
    ASSERT_TRUE(now && now != former);
    EXPECT_TRUE(former->GetParents().empty());
    std::size_t places = level ? 1 : 2;
    EXPECT_EQ(now->GetParents().size(), places);
  }
  EXPECT_EQ(Shown(viewer), std::vector{Visu(chain[0]).GiveRep()});
  EXPECT_EQ(Shown(viewer), Shown(other));

  Visu(chain[3]).shown = 0;
  Tell(chain[3], QORDelete(chain[3]));
  viewer.Draw();
  EXPECT_TRUE(Visu(chain[2]).GiveRep()->GetChildren().empty()) << "it has nothing to show any more";
}

TEST_F(DisplayTest, SharedRepresentationIsReplacedEverywhereWithoutANewMesh) {
  auto factory = qor::CreateGeoFactory();
  QORBody_var body = qor::CreateBox(factory, {0, 0, 0}, {10, 10, 10});
  QORISpecObject_var twin = New(chain[0]);
  Visu(twin).body = body;
  Visu(chain[1]).body = Visu(twin).body;
  Show(chain[0], viewer);
  auto mesh = GetBodyMesh(body, 0.2, M_PI / 12);
  QORI3DGeoVisu_var display(body);
  QORRep_var shared = display->GiveRep();
  EXPECT_EQ(shared->GetParents().size(), 2u);

  shared->Destroy();
  EXPECT_EQ(display->GiveRep(), nullptr);
  viewer.Draw();
  QORRep* now = display->GiveRep();
  ASSERT_TRUE(now);
  EXPECT_EQ(now->GetParents().size(), 2u);
  EXPECT_TRUE(shared->GetParents().empty());
  EXPECT_EQ(GetBodyMesh(body, 0.2, M_PI / 12), mesh);

  display = nullptr;
  Visu(chain[1]).body = nullptr;
  Visu(twin).body = nullptr;
  body->remove();
  body = nullptr;
  factory = nullptr;
  Tell(chain[1], QORModify(chain[1], QORModify::ClassId()));
  EXPECT_EQ(Visu(chain[1]).GiveRep()->GetChildren().size(), 1u);
  viewer.GetImage();
}

// A display may change the model while it works: what that tells waits, and follows afterwards.
TEST_F(DisplayTest, NoticesFromInsideADisplayWait) {
  Show(chain[0], viewer);
  int inside = -1;
  Visu(chain[1]).whileModified = [&] {
    Tell(chain[3], QORModify(chain[3], QORModify::ClassId()));
    inside = Visu(chain[3]).modified;
  };
  Tell(chain[1], QORModify(chain[1], QORModify::ClassId()));
  EXPECT_EQ(inside, 0);
  EXPECT_EQ(Visu(chain[3]).modified, 1);
}
