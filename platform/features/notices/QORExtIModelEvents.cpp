#include "features/notices/QORExtIModelEvents.h"

QOR_REGISTER(QORNotificationDispatcher, Implementation, "SysKernel")
QOR_REGISTER(QORExtIModelEvents, DataExtension, "SysKernel")

int QORExtIModelEvents::Dispatch(QORNotification& notice) {
  dispatcher.Dispatch(notice);
  return 0;
}

void QORExtIModelEvents::ConnectTo(QORBaseUnknown* object) {
  QORIModelEvents_var events(object);
  QORNotificationDispatcher* publisher = events ? events->GetDispatcher() : nullptr;
  if (!publisher || publisher == &dispatcher) return;
  const char* connexion = QORNotificationDispatcher::GetConnexion();
  if (!IsSubscribed(qor::Unknown(this), publisher, connexion))
    AddCallback(this, publisher, connexion, &QORExtIModelEvents::OnNotice);
}

void QORExtIModelEvents::DeconnectFrom(QORBaseUnknown* object) {
  QORIModelEvents_var events(object);
  if (QORNotificationDispatcher* publisher = events ? events->GetDispatcher() : nullptr)
    RemoveSubscriberCallbacks(qor::Unknown(this), publisher);
}

// An object that was removed while the notice was on its way passes nothing on.
void QORExtIModelEvents::OnNotice(const char*, void*, QORNotification* notice, void*, long) {
  if (notice && !GetImpl()->IsNull()) Receive(*notice);
}

// What features answer whose own types say nothing else.
class QORDefaultModelEvents : public QORExtIModelEvents {
  QOR_CLASS(QORDefaultModelEvents, QORExtIModelEvents)
};
QOR_REGISTER(QORDefaultModelEvents, DataExtension, "SysKernel", "QORSpecObject")
QOR_ANSWERS(QORDefaultModelEvents, QORIModelEvents)
