#include "features/notices/notices.h"

#include <gtest/gtest.h>

#include "features/notices/QORExtIModelEvents.h"

namespace {
struct Node : qor::Object {
  QOR_CLASS(Node, QORBaseUnknown)
};
QOR_REGISTER(Node, Implementation, "Test")

struct NodeEvents : QORExtIModelEvents {
  QOR_CLASS(NodeEvents, QORExtIModelEvents)
};
QOR_REGISTER(NodeEvents, DataExtension, "Test", "Node")
QOR_ANSWERS(NodeEvents, QORIModelEvents)

// Stands where a display is attached: at the dispatcher of the root.
struct Display : qor::Object {
  explicit Display(Node& root) {
    AddCallback(this, QORIModelEvents_var(&root)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                &Display::OnNotice);
  }

  void OnNotice(const char*, void*, QORNotification* notice, void*, long) {
    ++received;
    auto* about = dynamic_cast<QORModelNotification*>(notice);
    if (about->IsServed()) return;
    about->SetServed();
    ++served;
  }

  int received = 0, served = 0;
};

void Connect(Node& father, Node& child) { QORIModelEvents_var(&father)->ConnectTo(&child); }

void Tell(Node& about) {
  QORModify notice(&about, QORModify::ClassId());
  QORIModelEvents_var(&about)->Dispatch(notice);
}
}  // namespace

TEST(Notices, ClimbToTheAttachedRootOnce) {
  Node root, body, pad;
  Display display(root);
  Tell(pad);
  EXPECT_EQ(display.received, 0);
  Connect(body, pad);
  Connect(root, body);
  Connect(root, body);  // twice is once
  Connect(root, root);  // nobody hears himself
  Tell(pad);
  EXPECT_EQ(display.received, 1);

  QORIModelEvents_var(&root)->DeconnectFrom(&body);
  Tell(pad);
  EXPECT_EQ(display.received, 1);
}

TEST(Notices, ArriveByTwoRoadsAndAreServedOnce) {
  Node root, left, right, shared;
  Display display(root);
  for (Node* place : {&left, &right}) {
    Connect(*place, shared);
    Connect(root, *place);
  }
  Tell(shared);
  EXPECT_EQ(display.received, 2);
  EXPECT_EQ(display.served, 1);
}

TEST(Notices, AreKeptAsClones) {
  auto* manipulator = reinterpret_cast<QORCommand*>(0x10);
  Node object, other;
  QORPathElement path(&other);
  GUID id = IID_QORIModelEvents;
  std::vector<std::unique_ptr<QORModelNotification>> kept;
  {
    QORCreate create(&object, &other);
    QORDelete gone(&object);
    QORBeginTransaction begin;
    QOREndTransaction end;
    QORModify modify(&object, id, 1);
    QORModifyUpdate update(&object, id);
    QORModifyAttribut attribute(&object, &other, id, 0, path);
    QORModifyShowAttribut show(&object, 0);
    QORAddManipulator add(&object, manipulator, id);
    QORRemoveManipulator remove(&object, manipulator, id);
    for (QORModelNotification* notice : std::initializer_list<QORModelNotification*>{
             &create, &gone, &begin, &end, &modify, &update, &attribute, &show, &add, &remove}) {
      notice->SetServed();
      kept.emplace_back(notice->Clone());
      EXPECT_EQ(kept.back()->GetMetaObject(), notice->GetMetaObject());
      EXPECT_FALSE(kept.back()->IsServed());
      if (auto* about = dynamic_cast<QORModelEntityNotification*>(kept.back().get())) {
        EXPECT_EQ(about->GetObject(), &object);
      }
    }
  }
  auto& attribute = dynamic_cast<QORModifyAttribut&>(*kept[6]);
  EXPECT_TRUE(attribute.IsAKindOf("QORModify"));
  EXPECT_EQ(attribute.GetAttributeSource(), &other);
  EXPECT_EQ(attribute.GetInterfaceIID(), id);
  EXPECT_TRUE(*attribute.GetPathElement() == path);
  EXPECT_TRUE(kept[7]->IsAKindOf("QORModify"));
  EXPECT_EQ(dynamic_cast<QORModifyShowAttribut&>(*kept[7]).GetValue(), 0);
  EXPECT_FALSE(kept[9]->IsAKindOf("QORAddManipulator"));
}
