#pragma once
// How notifications reach commands: they climb from father to father; agents of a busy state command get theirs later.
#include <functional>
#include <memory>
#include <vector>

#include "commands/dialogs/QORCommand.h"

namespace qor {
class StateEngine;

// One notification on its way. It is deleted after the last who waits for it, if that is up to the receiver.
class Passage {
 public:
  explicit Passage(QORNotification* notification) : notification(notification) {}

  Passage(const Passage&) = delete;
  ~Passage();

  void Leave(const QORCommand* command) { left.push_back(command->Life()); }

  void SentBy(QORCommand* command);
  bool Left(const QORCommand*) const;
  // Whether that command sent it, or was passed by it. What a window's own buttons tell concerns that window alone.
  bool Names(const QORCommand*) const;

  QORNotification* const notification;
  Weak<QORCommand> sender;

 private:
  std::vector<std::shared_ptr<const bool>> left;  // tells commands apart even when one took the place of a dead one
};

using PassageHold = std::shared_ptr<Passage>;

class Delivery {
 public:
  static void Send(QORCommand* from, QORCommand* receiver, QORNotification*);
  static void Reach(QORCommand* at, const PassageHold&);
  // Leaves a command untaken, for its father or, above the top, for all who named somebody it passed.
  static void GoOn(QORCommand* at, QORNotification*);

  // For the selector, which hands what reaches it to the running command.
  static bool Passed(const QORCommand*, QORNotification*);
  static void HandOver(QORCommand* to, QORNotification*);

  // The work is done once the command waits in a state.
  static void Later(StateEngine&, std::function<void()> work);
  static bool DeliverQueued();  // true when something was delivered

 private:
  static PassageHold Find(QORNotification*);
  static bool RunCallbacks(QORCommand* at, const PassageHold&);
  static void ReachAnywhere(const PassageHold&);
};
}  // namespace qor
