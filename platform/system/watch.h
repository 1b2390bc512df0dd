#pragma once
// Calls for whoever waits for data on a descriptor. The application loop carries them out and enters itself here when
// it starts; without a loop nothing can be watched. No callback runs while another one does.
#include <functional>

namespace qor {
bool CanWatch();
int Watch(int descriptor, std::function<void()> readable);  // 1 when the loop watches it
void Unwatch(int descriptor);

struct WatchLoop {
  virtual ~WatchLoop() = default;
  virtual void Watch(int descriptor, std::function<void()> readable) = 0;
  virtual void Unwatch(int descriptor) = 0;
};

void SetWatchLoop(WatchLoop*);  // null when the loop ends
}  // namespace qor
