#pragma once
// Subscriptions of an object and the events that it sends itself. Every object answers this interface.
#include <functional>

#include "system/component.h"

class QORCallbackManager;
class QORNotification;

namespace qor {
// Event name, data of the dispatch, notification or null, data given at the subscription, its identifier.
using Callback = std::function<void(const char*, void*, QORNotification*, void*, long)>;
}  // namespace qor

class QORInterfaceEvents : public QORBaseUnknown {
  QOR_INTERFACE(QORInterfaceEvents, QORBaseUnknown, "5d0c7be2-31f4-4c88-9a26-71b5e0c94d13", "SysKernel")
  // The object as subscriber, on any publisher; answers the identifier of the subscription.
  virtual long AddSubscription(QORBaseUnknown* publisher, const char* event, const qor::Callback&, void* data);
  virtual void RemoveSubscriptionsOn(QORBaseUnknown* publisher);
  virtual void RemoveInterfaceSubscriptions();
  // The object as publisher: its default manager, unless a class brings one of its own.
  virtual QORCallbackManager* GetCallbackManager();
};
QOR_HANDLE(QORInterfaceEvents)
