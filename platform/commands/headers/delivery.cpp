#include "commands/headers/delivery.h"

#include <algorithm>
#include <deque>

#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/engine.h"
#include "commands/dialogs/notifications.h"
#include "commands/history/turn.h"

// One subscription, kept by the command whose method it calls.
struct QORCommand::Heard {
  long id;
  qor::Weak<QORCommand> sender;
  qor::Kind kind;
  qor::CommandMethod call;
  void* data;
  bool ended = false;  // removed while callbacks run
};

namespace qor {
struct Waiting {
  Weak<QORStateCommand> command;
  std::function<void()> work;
};

static std::vector<PassageHold> underway;  // innermost last: who sends one of these sends it on
static std::deque<Waiting> queue;
static std::vector<Weak<QORCommand>> hearers;  // all commands with callbacks

Passage::~Passage() {
  if (notification->GetAutomaticDelete() == -1) notification->Release();
}

void Passage::SentBy(QORCommand* command) {
  sender = command;
  Leave(command);
}

bool Passage::Left(const QORCommand* command) const {
  return std::find(left.begin(), left.end(), command->Life()) != left.end();
}

bool Passage::Names(const QORCommand* command) const {
  return notification->IsAKindOf(QORWindowNotification::ClassName()) ? sender.Get() == command : Left(command);
}

struct Underway {
  explicit Underway(const PassageHold& passage) { underway.push_back(passage); }

  ~Underway() { underway.pop_back(); }
};

PassageHold Delivery::Find(QORNotification* notification) {
  for (auto p = underway.rbegin(); p != underway.rend(); ++p)
    if ((*p)->notification == notification) return *p;
  return std::make_shared<Passage>(notification);
}

void Delivery::Send(QORCommand* from, QORCommand* receiver, QORNotification* notification) {
  PassageHold passage = Find(notification);
  passage->SentBy(from);
  if (auto* input = dynamic_cast<QORInteractiveNotification*>(notification); input && !input->GetPath())
    if (auto* object = from->SendCommandSpecificObject(QORPathElement::ClassName(), notification)) {
      input->SetPath(dynamic_cast<QORPathElement*>(object->GetImpl()));
      object->Release();
    }
  if (!receiver) receiver = CurrentSelector();
  if (receiver) Reach(receiver, passage);
}

void Delivery::Reach(QORCommand* at, const PassageHold& passage) {
  Underway here(passage);
  Weak<QORCommand> command(at);
  bool taken = RunCallbacks(at, passage);
  if (!command) return;
  auto finish = [command, passage](bool taken) {
    if (!taken && command) command->AnalyseNotification(passage->sender, passage->notification);
  };
  auto* state = dynamic_cast<QORStateCommand*>(at);
  if (!state || !state->GetEngine().IsRunning()) return finish(taken);
  StateEngine& engine = state->GetEngine();
  if (!engine.IsBusy()) return finish(engine.Take(*passage, false) || taken);
  Later(engine, [&engine, passage, taken, finish] {
    Underway here(passage);
    finish(engine.Take(*passage, false) || taken);
  });
}

bool Delivery::RunCallbacks(QORCommand* at, const PassageHold& passage) {
  Weak<QORCommand> command(at);
  bool any = false;
  auto heard = at->heard;  // callbacks subscribe and unsubscribe
  for (const auto& one : heard) {
    if (!command) break;
    if (one->ended || !one->sender || !passage->Names(one->sender) || !one->kind.Fits(passage->notification)) continue;
    Guarded([&] { one->call(passage->sender, passage->notification, one->data); });
    any = true;
  }
  if (auto* state = any ? dynamic_cast<QORStateCommand*>(command.Get()) : nullptr) state->GetEngine().HearGesture();
  return any;
}

void Delivery::GoOn(QORCommand* at, QORNotification* notification) {
  PassageHold passage = Find(notification);
  passage->Leave(at);
  QORCommand* father = at->GetFather();
  if (father && !passage->Left(father))
    Reach(father, passage);
  else
    ReachAnywhere(passage);
}

bool Delivery::Passed(const QORCommand* command, QORNotification* notification) {
  return Find(notification)->Left(command);
}

void Delivery::HandOver(QORCommand* to, QORNotification* notification) { Reach(to, Find(notification)); }

// Many panels hang under the main window, not under the command that listens to them.
void Delivery::ReachAnywhere(const PassageHold& passage) {
  Underway here(passage);
  std::erase_if(hearers, [](const auto& command) { return !command; });
  auto all = hearers;
  for (const auto& command : all)
    if (command) RunCallbacks(command, passage);
  for (const auto& command : StateEngine::Running()) {
    if (!command) continue;
    StateEngine& engine = command->GetEngine();
    if (engine.IsBusy())
      Later(engine, [&engine, passage] {
        Underway here(passage);
        engine.Take(*passage, true);
      });
    else
      engine.Take(*passage, true);
  }
}

void Delivery::Later(StateEngine& engine, std::function<void()> work) {
  queue.push_back({&engine.GetCommand(), std::move(work)});
}

bool Delivery::DeliverQueued() {
  bool any = false;
  for (;;) {
    std::erase_if(queue, [](const Waiting& w) { return !w.command || !w.command->GetEngine().IsRunning(); });
    auto ready =
        std::find_if(queue.begin(), queue.end(), [](const Waiting& w) { return !w.command->GetEngine().IsBusy(); });
    if (ready == queue.end()) return any;
    auto work = std::move(ready->work);
    queue.erase(ready);
    work();
    any = true;
  }
}
}  // namespace qor

long QORCommand::Hear(QORCommand* sender, const qor::Kind& kind, qor::CommandMethod call, void* data) {
  static long last = 0;
  if (!sender) return 0;
  auto& all = qor::hearers;
  std::erase_if(all, [](const auto& command) { return !command; });
  if (std::none_of(all.begin(), all.end(), [&](const auto& command) { return command.Get() == this; }))
    all.push_back(this);
  heard.push_back(std::make_shared<Heard>(Heard{++last, sender, kind, std::move(call), data}));
  sender->Awaited(kind);
  return last;
}

template <class Fits>
void QORCommand::EndHearing(Fits&& fits) {
  for (const auto& one : heard)
    if (fits(*one)) one->ended = true;
  std::erase_if(heard, [](const auto& one) { return one->ended; });
}

void QORCommand::RemoveAnalyseNotificationCB(QORCommand* sender, const qor::Kind& kind) {
  EndHearing([&](const Heard& one) { return one.sender.Get() == sender && (kind == nullptr || one.kind == kind); });
}

void QORCommand::RemoveAnalyseNotificationCB(long identifier) {
  EndHearing([&](const Heard& one) { return one.id == identifier; });
}
