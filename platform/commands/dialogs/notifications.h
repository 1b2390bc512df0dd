#pragma once
// What users do with the mouse, and how commands and agents end, as notifications between commands.
#include "features/paths/QORPathElement.h"
#include "system/events.h"

// Something done to the object under the mouse. The sender tells it with the notification, or answers it as
// "QORPathElement" to SendCommandSpecificObject.
class QORInteractiveNotification : public QORNotification {
  QOR_CLASS(QORInteractiveNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORInteractiveNotification(const QORPathElement_var& path = nullptr, int automaticDelete = -1)
      : QORNotification(automaticDelete), path(path) {}

  QORPathElement* GetPath() const { return path; }  // borrowed; null over empty space

  void SetPath(const QORPathElement_var& given) { path = given; }

  // What becomes of the selection; other numbers count by their sign.
  enum Modifier { Add = -1, Replace = 0, Toggle = 1 };

  int GetModifier() const { return modifier; }

  void SetModifier(int given) { modifier = given; }

  // Where in space: a point on the ray from the eye through the mouse, and the ray's direction.
  bool HasPoint() const { return placed; }

  const double* GetPoint() const { return point; }

  const double* GetSight() const { return sight; }

  void SetPoint(const double (&point)[3], const double (&sight)[3]);

 private:
  QORPathElement_var path;
  int modifier = 0;
  bool placed = false;
  double point[3] = {}, sight[3] = {};
};

#define QOR_INTERACTIVE(N, BASE) \
  class N : public BASE {        \
    QOR_CLASS(N, BASE)           \
    using BASE::BASE;            \
  };
QOR_INTERACTIVE(QORPreactivate, QORInteractiveNotification)     // the mouse comes over an object
QOR_INTERACTIVE(QOREndPreactivate, QORInteractiveNotification)  // and leaves it
QOR_INTERACTIVE(QORMove, QORInteractiveNotification)
QOR_INTERACTIVE(QORActivate, QORInteractiveNotification)  // click
QOR_INTERACTIVE(QOREndActivate, QORInteractiveNotification)
QOR_INTERACTIVE(QOREdition, QORInteractiveNotification)  // double click
QOR_INTERACTIVE(QOREndEdition, QORInteractiveNotification)
QOR_INTERACTIVE(QOREndContext, QORInteractiveNotification)  // the contextual menu closed

// A contextual menu opens; who takes the notification may add items to the menu.
class QORContext : public QORInteractiveNotification {
  QOR_CLASS(QORContext, QORInteractiveNotification)
  using QORInteractiveNotification::QORInteractiveNotification;

  QORCommand* GetContextualMenu() const { return menu; }

  void SetContextualMenu(QORCommand* given) { menu = given; }

 private:
  QORCommand* menu = nullptr;
};

// Several objects at once: a selection made before, or a trap.
class QORMultiSel : public QORInteractiveNotification {
  QOR_CLASS(QORMultiSel, QORInteractiveNotification)

  explicit QORMultiSel(std::vector<QORPathElement_var> paths = {}) : paths(std::move(paths)) {}

  const std::vector<QORPathElement_var>& GetPaths() const { return paths; }

 private:
  std::vector<QORPathElement_var> paths;
};

// A dialog that selected for others is done.
class QORExitSelectNotif : public QORNotification {
  QOR_CLASS(QORExitSelectNotif, QORNotification)

  QORExitSelectNotif() : QORNotification(-1) {}
};

// OK, Apply, Cancel and closing of a window: they concern only who named the very window that sent them, never who
// named a window above it.
class QORWindowNotification : public QORNotification {
  QOR_CLASS(QORWindowNotification, QORNotification)
  static constexpr bool CreatedByName = false;

  explicit QORWindowNotification(int automaticDelete = -1) : QORNotification(automaticDelete) {}
};

enum QORCommandEnd { QORCommandCompleted = 0, QORCommandCancelled = 1 };

// Given to Cancel of a state command.
class QORStateCancelNotification : public QORNotification {
  QOR_CLASS(QORStateCancelNotification, QORNotification)

  explicit QORStateCancelNotification(int type = QORCommandCompleted) : type(type) {}

  int GetCancelType() const { return type; }  // QORCommandEnd

 private:
  int type;
};

// Tells a state command that a command it ran as agent has ended.
class QORStateAgentEndNotification : public QORNotification {
  QOR_CLASS(QORStateAgentEndNotification, QORNotification)

  explicit QORStateAgentEndNotification(int type = QORCommandCompleted) : QORNotification(-1), type(type) {}

  int GetEndType() const { return type; }  // QORCommandEnd

 private:
  int type;
};
