#pragma once
// Ticks at once, and again after each period until it is stopped. Time-outs are told apart by their command and their
// period, so each timer is a command of its own: two of them may have the same period.
#include "commands/dialogs/QORCommand.h"

class RepeatingTimer : public QORCommand {
 public:
  using Tick = std::function<void()>;

  void Start(int milliseconds, Tick tick);  // instead of what it did before
  void Stop();

  bool IsOn() const { return bool(tick); }

 private:
  void TickOnce();

  int period = 0;
  Tick tick;
};
