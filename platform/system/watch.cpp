#include "system/watch.h"

static qor::WatchLoop* loop = nullptr;

void qor::SetWatchLoop(WatchLoop* running) { loop = running; }

bool qor::CanWatch() { return loop; }

int qor::Watch(int descriptor, std::function<void()> readable) {
  if (!loop) return 0;
  loop->Watch(descriptor, std::move(readable));
  return 1;
}

void qor::Unwatch(int descriptor) {
  if (loop) loop->Unwatch(descriptor);
}
