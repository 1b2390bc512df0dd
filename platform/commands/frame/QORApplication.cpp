#include "commands/frame/QORApplication.h"

#include <poll.h>

#include <algorithm>
#include <map>

#include "commands/history/turn.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "system/watch.h"

QOR_REGISTER(QORInteractiveApplication, Implementation, "CommandKit")

static qor::Weak<QORInteractiveApplication> mainApplication;

QORInteractiveApplication* QORApplication::MainApplication() { return mainApplication; }

// Descriptors that others wait for are looked at whenever the application is idle.
struct QORInteractiveApplication::Watched : qor::WatchLoop {
  void Watch(int descriptor, std::function<void()> readable) override { calls[descriptor] = std::move(readable); }

  void Unwatch(int descriptor) override { calls.erase(descriptor); }

  void Poll() {
    if (calling) return;
    std::vector<pollfd> asked;
    for (const auto& [descriptor, call] : calls) asked.push_back({descriptor, POLLIN, 0});
    if (asked.empty() || poll(asked.data(), asked.size(), 0) <= 0) return;
    for (const pollfd& one : asked)
      if (auto found = calls.find(one.fd); one.revents && found != calls.end()) {
        auto call = found->second;  // may end the watch
        Calling now(calling);
        qor::Turn::Get().Input(call);
      }
  }

  // Ends also when an exception leaves the call: else no descriptor would ever be looked at again.
  struct Calling {
    explicit Calling(bool& calling) : calling(calling) { calling = true; }

    ~Calling() { calling = false; }

    bool& calling;
  };

  std::map<int, std::function<void()>> calls;
  bool calling = false;
};

QORInteractiveApplication::QORInteractiveApplication()
    : QORApplication(nullptr, "QORInteractiveApplication"), watched(std::make_unique<Watched>()) {
  mainApplication = this;
  qor::SetWatchLoop(watched.get());
}

QORInteractiveApplication::~QORInteractiveApplication() { qor::SetWatchLoop(nullptr); }

std::vector<QORInteractiveApplication::IdleWork>& QORInteractiveApplication::ListIdleWork() {
  static auto* all = new std::vector<IdleWork>;
  return *all;
}

void QORInteractiveApplication::Subscribe(int event, QORCommand* key, std::function<void()> work) {
  ListIdleWork().push_back({event, key, std::move(work)});
}

void QORInteractiveApplication::Unsubscribe(int event, QORCommand* key) {
  std::erase_if(ListIdleWork(), [&](const IdleWork& one) { return one.event == event && one.key.Get() == key; });
}

void QORInteractiveApplication::AddTimeOut(int milliseconds, QORCommand* command, void* data, TimeOut call) {
  // One that is armed again at once must not stop the time.
  timers.push_back({now + std::max(milliseconds, 1), milliseconds, command, data, std::move(call), ++armed});
}

void QORInteractiveApplication::RemoveTimeOut(int milliseconds, QORCommand* command) {
  std::erase_if(timers, [&](const Timer& one) { return one.period == milliseconds && one.command.Get() == command; });
}

static std::vector<std::function<void()>>& Painters() {
  static std::vector<std::function<void()>> painters;
  return painters;
}

void QORInteractiveApplication::EnterPainter(std::function<void()> paint) { Painters().push_back(std::move(paint)); }

namespace {
// What displays and idle work write down, such as the colours that an object starts with, is no change of the user's:
// he is not asked to save it.
struct KeepUnchanged {
  KeepUnchanged() {
    for (features::Document* document : features::Session::Get().documents)
      contents.emplace_back(document, document->content);
  }

  ~KeepUnchanged() {
    for (const auto& [document, content] : contents) document->content = content;
  }

  KeepUnchanged(const KeepUnchanged&) = delete;

  std::vector<std::pair<features::Ref<features::Document>, std::uint64_t>> contents;
};
}  // namespace

void QORInteractiveApplication::UpdateDisplay() {
  KeepUnchanged during;
  for (const auto& paint : Painters()) qor::Guarded(paint);
  if (painter) qor::Guarded(painter);
}

void QORInteractiveApplication::GetDragState(QORCommand*& source, QORCommand*& target, int& x, int& y,
                                             unsigned& keys) const {
  source = drag.source;
  target = drag.target;
  x = drag.x;
  y = drag.y;
  keys = drag.keys;
}

void QORInteractiveApplication::Input(const std::function<void()>& work) { qor::Turn::Get().Input(work); }

void QORInteractiveApplication::Idle() {
  watched->Poll();
  KeepUnchanged during;
  std::erase_if(ListIdleWork(), [](const IdleWork& one) { return !one.key; });
  auto all = ListIdleWork();
  for (const IdleWork& one : all)
    if (one.event == 1 && one.key) qor::Turn::Get().Follow(one.work);
  UpdateDisplay();
}

void QORInteractiveApplication::Advance(int milliseconds) {
  long until = now + milliseconds;
  for (;;) {
    std::erase_if(timers, [](const Timer& one) { return !one.command; });
    auto next =
        std::min_element(timers.begin(), timers.end(), [](const Timer& a, const Timer& b) { return a.due < b.due; });
    if (next == timers.end() || next->due > until) break;
    Timer timer = *next;
    timers.erase(next);
    now = std::max(now, timer.due);
    Run(timer);
  }
  now = until;
}

void QORInteractiveApplication::Run(Timer timer) {
  Input([&] { timer.call(timer.command, 1, timer.data); });
}

void QORInteractiveApplication::Elapse(int milliseconds) {
  now += milliseconds;
  auto later = std::stable_partition(timers.begin(), timers.end(), [&](const Timer& one) { return one.due <= now; });
  std::vector<Timer> due(timers.begin(), later);
  std::ranges::stable_sort(due, {}, &Timer::due);
  for (const Timer& one : due) {
    auto still = std::ranges::find(timers, one.number, &Timer::number);  // an earlier one may have removed it
    if (still == timers.end()) continue;
    timers.erase(still);
    if (one.command) Run(one);
  }
}
