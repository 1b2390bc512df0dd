// Named events between objects of which either may go at any time.
#include "system/events.h"

#include <gtest/gtest.h>

namespace {
class Publisher : public qor::Object {};

class Listener : public QOREventSubscriber {
 public:
  std::vector<std::string> heard;
  std::function<void()> then;

  void On(const char* event, void* data, QORNotification*, void* own, long) {
    heard.push_back(std::string(event) + (data ? "+" : "-") + (own ? "+" : "-"));
    if (then) then();
  }
};

using Heard = std::vector<std::string>;
}  // namespace

TEST(Events, AreMatchedByTextAndPassDataAsTheyAre) {
  Publisher publisher;
  Listener listener;
  int any;
  std::string name = "Changed";
  listener.AddCallback(&publisher, name.c_str(), &Listener::On, &any);
  AddCallback(&listener, &publisher, "Closed", &Listener::On);
  QORCallbackManager* manager = QORInterfaceEvents_var(&publisher)->GetCallbackManager();
  ASSERT_EQ(manager, GetDefaultCallbackManager(&publisher));
  EXPECT_TRUE(manager->HasClients("Changed"));
  EXPECT_FALSE(manager->HasClients("Chang"));
  manager->DispatchCallbacks("Changed");
  manager->DispatchCallbacks("Closed", nullptr, &any);
  listener.RemoveSubscriberCallbacks(&publisher);
  manager->DispatchCallbacks("Closed");
  EXPECT_EQ(listener.heard, (Heard{"Changed-+", "Closed+-"}));
  EXPECT_FALSE(manager->HasClients("Changed"));
}

// The first of three listeners acts during the dispatch; the others hear the event only when they are still there.
TEST(Events, SurviveWhatCallbacksDo) {
  struct Case {
    const char* what;
    std::function<void(Publisher*& publisher, Listener* (&all)[3], long (&ids)[3])> act;
    int heard[3];  // after two dispatches
  };

  const Case cases[] = {
      {"removes itself", [](auto& p, auto& all, auto& ids) { all[0]->RemoveCallback(p, ids[0]); }, {1, 2, 2}},
      {"removes the next", [](auto& p, auto& all, auto&) { all[1]->RemoveSubscriberCallbacks(p); }, {2, 0, 2}},
      {"adds one", [](auto& p, auto& all, auto&) { all[2]->AddCallback(p, "E", &Listener::On); }, {2, 2, 3}},
      {"ends the next", [](auto&, auto& all, auto&) { delete std::exchange(all[1], nullptr); }, {2, -1, 2}},
      {"ends the publisher", [](auto& p, auto&, auto&) { delete std::exchange(p, nullptr); }, {1, 0, 0}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    auto* publisher = new Publisher;
    Listener* all[3];
    long ids[3];
    for (int i = 0; i < 3; ++i) ids[i] = (all[i] = new Listener)->AddCallback(publisher, "E", &Listener::On);
    all[0]->then = [&] {
      if (publisher && all[1]) one.act(publisher, all, ids);
    };
    for (int i = 0; i < 2 && publisher; ++i) GetDefaultCallbackManager(publisher)->DispatchCallbacks("E");
    for (int i = 0; i < 3; ++i) EXPECT_EQ(all[i] ? int(all[i]->heard.size()) : -1, one.heard[i]) << i;
    for (Listener* listener : all) delete listener;
    delete publisher;
  }
}

TEST(Events, ACallbackMayEndItsOwnSubscriber) {
  Publisher publisher;
  auto* listener = new Listener;
  listener->AddCallback(&publisher, "E", &Listener::On);
  listener->then = [listener] {
    auto last = std::move(listener->then);  // outlives the listener
    listener->Release();
  };
  GetDefaultCallbackManager(&publisher)->DispatchCallbacks("E");
  EXPECT_FALSE(GetDefaultCallbackManager(&publisher)->HasClients("E"));
}

TEST(Events, NotificationsRememberTheirWay) {
  Publisher sender, other;
  QORNotification notification(-1);
  notification.AddToTrail(&sender);
  EXPECT_TRUE(notification.IsOnTrail(QORInterfaceEvents_var(&sender)));
  EXPECT_FALSE(notification.IsOnTrail(&other));
  EXPECT_EQ(QORNotification(notification).GetAutomaticDelete(), -1);
}
