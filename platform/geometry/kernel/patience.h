#pragma once
// Some algorithms of the kernel loop for ever on difficult solids. While one of these lives, the kernel code that runs
// in this thread fails once it has taken too much processor time, as it does when it crashes (Shielded in kernel.h).
#include <signal.h>
#include <time.h>

namespace qor::kernel {
class Patience {
 public:
  Patience();
  ~Patience();
  Patience(const Patience&) = delete;

  // Some algorithms catch that failure themselves and go on with what they have. Nobody may rely on that, or lose as
  // much time again with another try: this raises it anew.
  static void RequireTime();

  static inline double seconds = 120;  // far more than any solid that comes out right

 private:
  timer_t timer{};
  bool counts;  // the outermost one does
  static inline thread_local int depth = 0;
};
}  // namespace qor::kernel
