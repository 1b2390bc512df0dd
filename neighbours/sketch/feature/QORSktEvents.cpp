// Notices about a sketch reach whoever holds it: a body, or the shape made from it.
#include "features/QORISpecObject.h"
#include "features/notices/QORExtIModelEvents.h"

class QORSktEvents : public qor::Answers<qor::Object, QORIModelEvents> {
  QOR_CLASS(QORSktEvents, QORBaseUnknown)

  int Dispatch(QORNotification& notice) override {
    dispatcher.Dispatch(notice);
    QORIModelEvents_var father = QORISpecObject_var(GetImpl())->GetFather();
    if (father) father->Receive(notice);
    return 0;
  }

  QORNotificationDispatcher* GetDispatcher() override { return &dispatcher; }

  void ConnectTo(QORBaseUnknown*) override {}  // what lies in a sketch shows in the sketch

  void DeconnectFrom(QORBaseUnknown*) override {}

  void Receive(QORNotification& notice) override { Dispatch(notice); }

 private:
  QORNotificationDispatcher dispatcher;
};
QOR_REGISTER(QORSktEvents, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktEvents, QORIModelEvents)
