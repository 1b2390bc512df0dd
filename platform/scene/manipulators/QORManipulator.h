#pragma once
// Takes the mouse over what it belongs to and tells what happens, as notifications to its father. Asked for its
// command-specific object it answers "QORPathElement", "QORRepPath" and "QOR2DIndication": what lies under the mouse.
#include "commands/dialogs/QORCommand.h"
#include "scene/Picked.h"
#include "scene/manipulators.h"

class QOR2DViewpoint;
class QORCommandStack;

class QORManipulator : public QORCommand {
  QOR_CLASS(QORManipulator, QORCommand)
  static constexpr bool CreatedByName = false;
  QORManipulator(QORCommand* father, const QORString& name);
  ~QORManipulator() override;

  // Each stands for its class, for callbacks and agents.
  static QORNotification* GetQORPreactivate();
  static QORNotification* GetQOREndPreactivate();
  static QORNotification* GetQORMove();
  static QORNotification* GetQORActivate();
  static QORNotification* GetQOREndActivate();
  static QORNotification* GetQOREdition();
  static QORNotification* GetQOREndEdition();
  static QORNotification* GetQORContext();
  static QORNotification* GetQOREndContext();
  static QORNotification* GetQORBeginManipulate();
  static QORNotification* GetQORManipulate();
  static QORNotification* GetQOREndManipulate();
  static QORNotification* GetQORBeginPreDrop();
  static QORNotification* GetQORPreDrop();
  static QORNotification* GetQOREndPreDrop();
  static QORNotification* GetQORDrop();

  // It takes the mouse over this representation, or over all that shows the object. QORAddManipulator does so too.
  void AttachTo(QORBaseUnknown* representationOrObject);
  void DetachFrom(QORBaseUnknown* representationOrObject);
  static QORManipulator* Find(const qor::Picked&);       // of the innermost thing picked that has one
  static QORManipulator* Find(const std::string& name);  // the youngest of that name where the user works
  static bool IsHandle(const QORRep& rep);               // that nothing can be dropped on

  QORBaseUnknown* SendCommandSpecificObject(const char* className, QORNotification*) override;

  // What the mouse does, for viewers and scripts.
  template <class N>
  void Tell(const qor::Picked& at) {
    Tell(new N(at.path, -1), at);
  }

  void Tell(QORInteractiveNotification* notification, const qor::Picked& at) {
    if (&at != &under) under = at;
    Send(notification);
  }

  virtual void Enter(const qor::Picked& at) { Tell<QORPreactivate>(at); }

  virtual void Leave(const qor::Picked& at) { Tell<QOREndPreactivate>(at); }

  virtual void Begin(const qor::Picked& at) { Tell<QORBeginManipulate>(at); }

  virtual void MoveTo(const qor::Picked& at) { Tell<QORManipulate>(at); }

  virtual void End(const qor::Picked& at) { Tell<QOREndManipulate>(at); }

  // The drag goes back to where it began, and ends there. What it changed in the model is taken back afterwards;
  // whoever makes something new at the end of a drag asks first.
  void GiveUp(const qor::Picked& start);

  bool IsGivenUp() const { return givenUp; }

  // True: clicks, menus and what lies under the mouse are for the running command, as without the manipulator.
  virtual bool TakesOnlyDrags() const { return false; }

  // False: while the user drags something, he looks through what it belongs to, and means what lies behind.
  virtual bool TakesDrops() const { return false; }

  // Places are told in this plane, wherever the mouse goes; null: in what lies under it.
  virtual QOR2DViewpoint* GetViewpoint() const { return nullptr; }

 protected:
  const qor::Picked& GetPicked() const { return under; }

  void SetPicked(const qor::Picked& at) { under = at; }

  void Send(QORInteractiveNotification*);

  const QORCommandStack* home;  // of the editor in whose windows it is; at first where the user works

 private:
  static QORManipulator* FindOf(const QORRep& rep);

  qor::Picked under;
  bool givenUp = false;
  std::vector<const QORBaseUnknown*> held;  // compared, never followed
};
