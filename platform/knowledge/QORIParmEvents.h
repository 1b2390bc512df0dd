#pragma once
// Events of a parameter. They carry a QORParmNotification.
#include "system/QORInterfaceEvents.h"

class QORIParmEvents : public virtual QORInterfaceEvents {
  QOR_INTERFACE(QORIParmEvents, QORInterfaceEvents, "6c43999f-5090-54ca-9386-ccd46ffc01a8", "KnowledgeItf")
  virtual const char* GetValueEventName() = 0;
  virtual const char* GetDisplayEventName() = 0;
  virtual const char* GetDeleteEventName() = 0;
  virtual void SendDisplayEvent() = 0;
};
QOR_HANDLE(QORIParmEvents)
