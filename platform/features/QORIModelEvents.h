#pragma once
// Carries the notices about an object to whoever is connected to it, up to the displays.
#include "system/component.h"

class QORNotification;
class QORNotificationDispatcher;

class QORIModelEvents : public QORBaseUnknown {
  QOR_INTERFACE(QORIModelEvents, QORBaseUnknown, "c66bb900-05b7-5b93-aaaa-94dec08c3256", "SysKernel")
  // Hands the notice to everybody connected; 0 when that went well.
  virtual int Dispatch(QORNotification& notice) = 0;
  virtual QORNotificationDispatcher* GetDispatcher() = 0;  // borrowed
  // From now on this object receives what the other one dispatches.
  virtual void ConnectTo(QORBaseUnknown* object) = 0;
  virtual void DeconnectFrom(QORBaseUnknown* object) = 0;
  virtual void Receive(QORNotification& notice) = 0;
};
QOR_HANDLE(QORIModelEvents)
