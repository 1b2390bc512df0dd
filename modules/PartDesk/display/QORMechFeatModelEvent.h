#pragma once
// How notices about mechanical features travel. They climb the hierarchy that displays follow up to the part, which
// keeps changes until no input waits and tells each once. A father receives the notices of his children without a
// subscription to every one of them, as long as nobody else wants them in his place.
#include <memory>
#include <vector>

#include "PartDesk/services/CurrentForNow.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORISketch.h"

class QORMechFeatModelEvent : public qor::Answers<qor::Object, QORIModelEvents> {
  QOR_CLASS(QORMechFeatModelEvent, QORBaseUnknown)
  QORMechFeatModelEvent();
  ~QORMechFeatModelEvent() override;

  int Dispatch(QORNotification& notice) override;
  QORNotificationDispatcher* GetDispatcher() override;
  void ConnectTo(QORBaseUnknown* object) override;
  void DeconnectFrom(QORBaseUnknown* object) override;
  void Receive(QORNotification& notice) override;

 private:
  void OnNotice(const char*, void*, QORNotification* notice, void*, long);

  std::unique_ptr<QORNotificationDispatcher> dispatcher;  // made when somebody asks for it
  bool tellsFather;
};

// Elements in space.
class QORMechGeomModelEvent : public QORMechFeatModelEvent {
  QOR_CLASS(QORMechGeomModelEvent, QORMechFeatModelEvent)
  void Receive(QORNotification& notice) override;
};

// Bodies and geometrical sets. What happens to one of their shapes changes their solid. While a sketch is edited, it is
// the current feature.
class QORMechToolModelEvent : public QORMechFeatModelEvent {
  QOR_CLASS(QORMechToolModelEvent, QORMechFeatModelEvent)
  void Receive(QORNotification& notice) override;

 private:
  bool FollowConstraints(const QORNotification& notice);
  bool FollowAttributes(const QORNotification& notice);
  bool FollowEditing(QORNotification& notice);
  bool FollowGeometry(const QORNotification& notice);

  bool BeginEditing(const QORISpecObject_var& sketch);
  bool EndEditing(const QORISpecObject_var& sketch);
  void FollowSketch(const QORISketch_var& sketch);

  std::vector<std::unique_ptr<CurrentForNow>> edited;  // sketches in which people are
};
