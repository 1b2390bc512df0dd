#pragma once
// Some algorithms of the kernel loop for ever on difficult solids. While one of these lives, the kernel code that runs
// in this thread fails once it has taken too much processor time, as it does when it crashes (Shielded in kernel.h).
#include <signal.h>
#include <time.h>

#include <algorithm>
#include <utility>

class Standard_Failure;

namespace qor::kernel {
class Patience {
 public:
  Patience();
  ~Patience();
  Patience(const Patience&) = delete;

  // Some algorithms catch that failure themselves and go on with what they have. Nobody may rely on that, or lose as
  // much time again with another try: this raises it anew.
  static void RequireTime();
  static bool IsOver();
  static bool WasOver(const Standard_Failure&);  // that it tells of this, and not of something else

  static inline double seconds = 120;  // far more than any solid that comes out right
  static inline double atFirst = 3;    // more than most of them

 private:
  timer_t timer{};
  bool counts;  // the outermost one does
  static inline thread_local int depth = 0;
};

// As long as one of these lives, it lasts that many seconds at most.
class LessPatience {
 public:
  explicit LessPatience(double seconds)
      : usual(std::exchange(Patience::seconds, std::min(seconds, Patience::seconds))) {}

  ~LessPatience() { Patience::seconds = usual; }

  LessPatience(const LessPatience&) = delete;

 private:
  const double usual;
};
}  // namespace qor::kernel
