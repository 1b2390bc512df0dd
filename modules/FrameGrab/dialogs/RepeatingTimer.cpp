#include "FrameGrab/dialogs/RepeatingTimer.h"

#include "commands/frame/QORApplication.h"

void RepeatingTimer::Start(int milliseconds, Tick given) {
  Stop();
  period = milliseconds;
  tick = std::move(given);
  TickOnce();
}

void RepeatingTimer::Stop() {
  if (!tick) return;
  tick = nullptr;
  if (auto* application = QORApplication::MainApplication()) application->RemoveTimeOut(period, this);
}

// It is armed before it ticks: a tick may stop it, start it anew, or end its owner.
void RepeatingTimer::TickOnce() {
  if (auto* application = QORApplication::MainApplication())
    application->AddTimeOut(period, this, nullptr, [this](QORCommand*, int, void*) { TickOnce(); });
  Tick now = tick;
  now();
}
