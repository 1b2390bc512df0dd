#pragma once
// What a callback is called for, and how far it has got with it. An event is the current one while it lives.
#include <optional>
#include <utility>

#include "PipeComm/registry/peers.h"

namespace qor::xco {
struct EventInformation {
  int reason = -1;
  int tooltalk = 0;
  Name peer{}, operation{};
};

class Event {
 public:
  enum Context { Idle = 0, MayRead = 4, MayAnswer = 8, InMessage = MayRead | MayAnswer, InAnswer = 64 };

  Event(XcoReason reason, Link link, const Name& operation, Context context)
      : told{reason, 1, link->peer, operation},
        reason(reason),
        operation(operation),
        xco_contexte(context),
        link(std::move(link)),
        outer(std::exchange(innermost, this)) {}

  ~Event() { innermost = outer; }

  Event(const Event&) = delete;

  static bool IsRunning() { return innermost; }

  static Event& Current() {
    static auto* none = new Event;
    return innermost ? *innermost : *none;
  }

  // The running one that has yet to answer such a message.
  static Event* FindUnanswered(const Link& link, const Name& operation) {
    for (Event* event = innermost; event; event = event->outer)
      if (event->reason == XcoMessage && !event->answered && event->link == link && event->operation == operation)
        return event;
    return nullptr;
  }

  void EndData() {
    dataRead = true;
    unread.reset();
  }

  EventInformation told;  // to whoever asks; programs may change it
  const int reason = -1;
  const Name operation;
  const Context xco_contexte = Idle;
  const Link link;

  std::optional<Reservation> unread, nextMessage;
  int pending = 0;  // for its message, what Interlocutor::pending is for an answer
  bool dataRead = false, answered = false;

 private:
  Event() = default;
  static inline Event* innermost = nullptr;
  Event* const outer = nullptr;
};
}  // namespace qor::xco
