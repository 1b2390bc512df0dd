// Subscriptions are known to both sides, so that either may die first, even during a dispatch.
#include "system/events.h"

#include <algorithm>

QOR_REGISTER(QORNotification, Implementation, "SysKernel")
QOR_REGISTER(QORCallbackManager, Implementation, "SysKernel")
QOR_REGISTER(QOREventSubscriber, Implementation, "SysKernel")

namespace qor {
struct Subscription {
  long id;
  std::string event;
  Object* subscriber;           // null once the subscription has ended
  QORCallbackManager* manager;  // the publisher's
  Callback call;
  void* data;

  static long Begin(Object* subscriber, QORCallbackManager* manager, const char* event, Callback call, void* data);
  // Unknown to both sides from here on; a dispatch under way passes it over.
  static void End(std::shared_ptr<Subscription> gone);

  bool Is(const Object* who, const QORCallbackManager* where) const { return subscriber == who && manager == where; }
};

struct Events {  // what an object needs once it sends or receives events
  QORCallbackManager manager;
  Subscriptions made;  // on whatever publisher

  static Events& Of(Object* o) { return *(o->events ? o->events : o->events = new Events); }

  static Events* Existing(const Object* o) { return o->events; }

  ~Events() {
    while (!made.empty()) Subscription::End(made.back());
  }
};

long Subscription::Begin(Object* subscriber, QORCallbackManager* manager, const char* event, Callback call,
                         void* data) {
  static long last = 0;
  auto made = std::make_shared<Subscription>(++last, event, subscriber, manager, std::move(call), data);
  Events::Of(subscriber).made.push_back(made);
  manager->clients[event].push_back(made);
  return made->id;
}

void Subscription::End(std::shared_ptr<Subscription> gone) {
  if (!gone->subscriber) return;
  auto& listed = gone->manager->clients;
  if (auto of = listed.find(gone->event); of != listed.end()) {
    std::erase(of->second, gone);
    if (of->second.empty()) listed.erase(of);
  }
  std::erase(Events::Of(gone->subscriber).made, gone);
  gone->subscriber = nullptr;
}

void Object::DropEvents() {
  delete events;
  events = nullptr;
}

// An extension subscribes for itself; the side object of a class lives and dies with its implementation.
static Object* Subscriber(QORBaseUnknown* pointer) {
  auto* own = dynamic_cast<Object*>(pointer);
  return own ? own : pointer ? dynamic_cast<Object*>(pointer->GetImpl()) : nullptr;
}

static QORCallbackManager* ManagerOf(QORBaseUnknown* publisher) {
  if (auto* manager = dynamic_cast<QORCallbackManager*>(publisher)) return manager;
  if (auto* events = dynamic_cast<QORInterfaceEvents*>(publisher)) return events->GetCallbackManager();
  return GetDefaultCallbackManager(publisher);
}

long Subscribe(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, const char* event, Callback call,
               void* data) {
  Object* object = Subscriber(subscriber);
  QORCallbackManager* manager = ManagerOf(publisher);
  return object && manager && event ? Subscription::Begin(object, manager, event, std::move(call), data) : 0;
}

static void EndSubscriptions(QORBaseUnknown* subscriber) {
  Object* object = Subscriber(subscriber);
  for (Events* events = object ? Events::Existing(object) : nullptr; events && !events->made.empty();)
    Subscription::End(events->made.back());
}

static int IsSubscribed(QORBaseUnknown* subscriber, QORBaseUnknown* publisher, const char* event) {
  Object* object = Subscriber(subscriber);
  Events* events = object ? Events::Existing(object) : nullptr;
  QORCallbackManager* manager = events ? ManagerOf(publisher) : nullptr;
  return manager && std::any_of(events->made.begin(), events->made.end(),
                                [&](const auto& made) { return made->Is(object, manager) && made->event == event; });
}

// Ends those subscriptions of one subscriber on one publisher that fit.
template <class Fits>
static void Unsubscribe(QORBaseUnknown* subscriber, QORBaseUnknown* publisher, Fits&& fits) {
  Object* object = Subscriber(subscriber);
  Events* events = object ? Events::Existing(object) : nullptr;
  QORCallbackManager* manager = events ? ManagerOf(publisher) : nullptr;
  if (!manager) return;
  for (const auto& made : Subscriptions(events->made))
    if (made->Is(object, manager) && fits(*made)) Subscription::End(made);
}
}  // namespace qor

void RemoveCallback(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, long id) {
  qor::Unsubscribe(subscriber, publisher, [id](const qor::Subscription& made) { return made.id == id; });
}

void RemoveSubscriberCallbacks(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher) {
  qor::Unsubscribe(subscriber, publisher, [](const qor::Subscription&) { return true; });
}

int IsSubscribed(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, const char* event) {
  return qor::IsSubscribed(subscriber, publisher, event);
}

QORCallbackManager* GetDefaultCallbackManager(QORBaseUnknown* object) {
  auto* publisher = object ? dynamic_cast<qor::Object*>(object->GetImpl()) : nullptr;
  return publisher ? &qor::Events::Of(publisher).manager : nullptr;
}

QORCallbackManager::~QORCallbackManager() {
  while (!clients.empty()) qor::Subscription::End(clients.begin()->second.back());
}

// A callback may end any subscription, and even this manager: the loop keeps what it walks, and what begins during the
// dispatch waits for the next one.
void QORCallbackManager::DispatchCallbacks(const char* event, QORNotification* notification, void* data) {
  auto of = clients.find(std::string_view(event));
  if (of == clients.end()) return;
  for (const auto& made : qor::Subscriptions(of->second))
    if (made->subscriber) made->call(event, data, notification, made->data, made->id);
}

int QORCallbackManager::HasClients(const char* event) const { return clients.count(std::string_view(event)) != 0; }

void QORNotification::AddToTrail(const QORBaseUnknown* passed) { trail.push_back(passed->GetImpl()); }

int QORNotification::IsOnTrail(const QORBaseUnknown* sender) const {
  return sender && std::count(trail.begin(), trail.end(), sender->GetImpl()) != 0;
}

long QORInterfaceEvents::AddSubscription(QORBaseUnknown* publisher, const char* event, const qor::Callback& callback,
                                         void* data) {
  return qor::Subscribe(this, publisher, event, callback, data);
}

void QORInterfaceEvents::RemoveSubscriptionsOn(QORBaseUnknown* publisher) {
  RemoveSubscriberCallbacks(this, publisher);
}

void QORInterfaceEvents::RemoveInterfaceSubscriptions() { qor::EndSubscriptions(this); }

QORCallbackManager* QORInterfaceEvents::GetCallbackManager() { return GetDefaultCallbackManager(this); }

// Answers for every object whose own classes do not.
class QORDefaultEvents : public qor::Answers<qor::Object, QORInterfaceEvents> {
  QOR_CLASS(QORDefaultEvents, QORBaseUnknown)
};
QOR_REGISTER(QORDefaultEvents, CodeExtension, "SysKernel", "QORBaseUnknown")
QOR_ANSWERS(QORDefaultEvents, QORInterfaceEvents)
