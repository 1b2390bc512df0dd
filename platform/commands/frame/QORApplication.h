#pragma once
// The application: turns of the frame, idle work and time-outs. There is none in a program without a user.
#include <functional>
#include <vector>

#include "commands/dialogs/QORCommand.h"

class QORInteractiveApplication;

class QORApplication : public QORCommand {
 public:
  static QORInteractiveApplication* MainApplication();  // null in batch use

 protected:
  using QORCommand::QORCommand;
};

struct QORDragState {
  QORCommand *source = nullptr, *target = nullptr;  // dialog objects
  int x = 0, y = 0;
  unsigned keys = 0;
};

class QORInteractiveApplication : public QORApplication {
  QOR_CLASS(QORInteractiveApplication, QORCommand)
  static constexpr bool CreatedByName = false;

  // Called back once after the period, with the command, the state 1 and the data.
  using TimeOut = std::function<void(QORCommand*, int state, void* data)>;

  QORInteractiveApplication();  // becomes the main application
  ~QORInteractiveApplication() override;

  enum Event { NoInputWaits = 1 };

  // The method takes the data given here.
  template <class T, class R>
  void Subscribe(int event, QORCommand* key, T* object, R (T::*method)(void*), void* data = nullptr) {
    Subscribe(event, key, [=] { (object->*method)(data); });
  }

  void Subscribe(int event, QORCommand* key, std::function<void()>);
  void Unsubscribe(int event, QORCommand* key);

  void AddTimeOut(int milliseconds, QORCommand*, void* data, TimeOut);
  void RemoveTimeOut(int milliseconds, QORCommand*);

  long GetTime() const { return now; }  // milliseconds since the start, as time-outs count them

  void UpdateDisplay();  // paints, takes no input

  QORDragState& DragState() { return drag; }

  void GetDragState(QORCommand*& source, QORCommand*& target, int& x, int& y, unsigned& keys) const;

  // For the loop of a host and for scripts.
  void Input(const std::function<void()>& work);  // one input, then all that follows from it

  void Quit() { ended = true; }  // the loop ends when the turn is over

  bool IsEnded() const { return ended; }

  void GoOn() { ended = false; }  // programs may show windows again after the user has closed them

  void Idle();  // when no input waits: idle subscribers, then the display
  // Time passes for a script: every time-out that comes due on the way runs, in order.
  void Advance(int milliseconds);
  // And for a person: each runs once at most. Whoever is late misses the rest, so that input goes on.
  void Elapse(int milliseconds);

  void SetPainter(std::function<void()> paint) { painter = std::move(paint); }

  static void EnterPainter(std::function<void()> paint);  // at load, by libraries that draw; these go first

 private:
  struct IdleWork {
    int event;
    qor::Weak<QORCommand> key;
    std::function<void()> work;
  };

  struct Timer {
    long due;
    int period;
    qor::Weak<QORCommand> command;
    void* data;
    TimeOut call;
    long number;
  };

  struct Watched;
  std::unique_ptr<Watched> watched;
  void Run(Timer);
  // Headers stay when a program makes another application, and go on asking.
  static std::vector<IdleWork>& ListIdleWork();

  std::vector<Timer> timers;
  long now = 0, armed = 0;
  bool ended = false;
  QORDragState drag;
  std::function<void()> painter;
};
