#pragma once
// Model events as every feature has them: what an object receives it dispatches on, so that notices climb from child to
// father. Classes that derive from it say themselves that they answer QORIModelEvents.
#include "features/QORIModelEvents.h"
#include "system/events.h"

// Subscribe to the connexion of a dispatcher to hear what its object dispatches.
class QORNotificationDispatcher : public QORCallbackManager {
  QOR_CLASS(QORNotificationDispatcher, QORCallbackManager)

  static const char* GetConnexion() { return ClassName(); }

  QORCallbackManager* GetCallbackManager() { return this; }

  void Dispatch(QORNotification& notice) { DispatchCallbacks(GetConnexion(), &notice); }
};

class QORExtIModelEvents : public qor::Answers<qor::Object, QORIModelEvents> {
  QOR_CLASS(QORExtIModelEvents, QORBaseUnknown)
  int Dispatch(QORNotification& notice) override;

  QORNotificationDispatcher* GetDispatcher() override { return &dispatcher; }

  void ConnectTo(QORBaseUnknown* object) override;
  void DeconnectFrom(QORBaseUnknown* object) override;

  void Receive(QORNotification& notice) override { Dispatch(notice); }

 private:
  void OnNotice(const char*, void*, QORNotification*, void*, long);
  QORNotificationDispatcher dispatcher;
};
