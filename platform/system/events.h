#pragma once
// Named events: an object dispatches them through its callback manager, subscribers are called at once, in the order
// of their subscriptions. Neither side holds a reference: whoever dies drops its subscriptions without a call.
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "system/QORInterfaceEvents.h"
#include "system/component.h"

// What an event tells; its class is often the name of the event. May live on the stack when it is not queued.
class QORNotification : public qor::Object {
  QOR_CLASS(QORNotification, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  // -1: whoever delivers the notification deletes it; 0: the sender does.
  explicit QORNotification(int automaticDelete = 0) : automaticDelete(automaticDelete) {}

  int GetAutomaticDelete() const { return automaticDelete; }

  // The sender and every command that the notification left on its way. They are compared, never followed.
  void AddToTrail(const QORBaseUnknown* passed);
  int IsOnTrail(const QORBaseUnknown* sender) const;

 private:
  int automaticDelete;
  std::vector<const void*> trail;
};
QOR_DECLARE(QORNotification)

namespace qor {
struct Subscription;
using Subscriptions = std::vector<std::shared_ptr<Subscription>>;
}  // namespace qor

class QORCallbackManager : public qor::Object {
  QOR_CLASS(QORCallbackManager, QORBaseUnknown)
  QORCallbackManager() = default;

  QORCallbackManager(const QORCallbackManager&) : qor::Object() {}

  QORCallbackManager& operator=(const QORCallbackManager&) { return *this; }

  ~QORCallbackManager() override;

  void DispatchCallbacks(const char* event, QORNotification* notification = nullptr, void* data = nullptr);
  int HasClients(const char* event) const;

 private:
  friend qor::Subscription;
  std::map<std::string, qor::Subscriptions, std::less<>> clients;
};

// The manager that every object has, made on demand; the same from all interfaces of the object.
QORCallbackManager* GetDefaultCallbackManager(QORBaseUnknown* object);

namespace qor {
// Publisher may be a callback manager, an interface with a manager of its own, or any object.
long Subscribe(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, const char* event, Callback,
               void* data);
template <class T>
using Method = void (T::*)(const char*, void*, QORNotification*, void*, long);
}  // namespace qor

// Any object subscribes one of its methods (event, data, notification, subscriber's data, identifier).
template <class Subscriber, class T>
long AddCallback(const Subscriber& subscriber, const QORBaseUnknown_var& publisher, const char* event,
                 qor::Method<T> method, void* data = nullptr) {
  T* target = subscriber;
  auto call = [target, method](const char* name, void* sent, QORNotification* notification, void* own, long id) {
    (target->*method)(name, sent, notification, own, id);
  };
  return qor::Subscribe(qor::Unknown(target), publisher, event, call, data);
}

void RemoveCallback(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, long id);
void RemoveSubscriberCallbacks(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher);
int IsSubscribed(QORBaseUnknown* subscriber, const QORBaseUnknown_var& publisher, const char* event);

class QOREventSubscriber : public qor::Object {
  QOR_CLASS(QOREventSubscriber, QORBaseUnknown)

  template <class T>
  long AddCallback(const QORBaseUnknown_var& publisher, const char* event, qor::Method<T> method,
                   void* data = nullptr) {
    return ::AddCallback(static_cast<T*>(this), publisher, event, method, data);
  }

  void RemoveCallback(const QORBaseUnknown_var& publisher, long id) { ::RemoveCallback(this, publisher, id); }

  void RemoveSubscriberCallbacks(const QORBaseUnknown_var& publisher) { ::RemoveSubscriberCallbacks(this, publisher); }
};
