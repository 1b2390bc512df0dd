// Crashes within the kernel become errors. The kernel has handlers that turn signals into exceptions. They are in place
// only while one of its algorithms runs, so that everywhere else a fault ends the program and is reported as usual.
#include <OSD.hxx>
#include <Standard_ErrorHandler.hxx>
#include <csignal>

#include "geometry/kernel/kernel.h"
#include "geometry/kernel/patience.h"
#include "system/traces.h"

namespace qor::kernel {
namespace {
constexpr int crashes[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL};
constexpr int others[] = {SIGHUP, SIGINT, SIGQUIT, SIGSYS};  // which the kernel would handle as well

using Handlers = std::vector<std::pair<int, struct sigaction>>;

template <std::size_t N>
void Read(const int (&signals)[N], Handlers& handlers) {
  for (int signal : signals) {
    handlers.push_back({signal, {}});
    sigaction(signal, nullptr, &handlers.back().second);
  }
}

void Install(const Handlers& handlers) {
  for (auto& [signal, handler] : handlers) sigaction(signal, &handler, nullptr);
}

// The kernel tells its handlers to nobody: it installs them once, for us to read.
Handlers HandlersOfKernel() {
  Handlers before, own;
  Read(crashes, before);
  Read(others, before);
  OSD::SetSignal(OSD_SignalMode_Set, false);
  Read(crashes, own);
  Install(before);
  return own;
}

class Handling {
 public:
  Handling() {
    static const Handlers own = HandlersOfKernel();
    if (depth++) return;
    Read(crashes, before);
    Install(own);
  }

  ~Handling() {
    if (!--depth) Install(before);
  }

 private:
  static inline int depth = 0;
  Handlers before;
  Patience patience;
};
}  // namespace

static thread_local unsigned left = 0;

unsigned CountLeft() { return left; }

void Shield(void (*call)(void*), void* data) {
  Handling handling;
  ++left;  // until it has come to an end: a crash, or the end of the patience, jumps to the next line
  OCC_CATCH_SIGNALS
  try {
    call(data);
  } catch (...) {
    if (!Patience::IsOver()) --left;
    throw;
  }
  Patience::RequireTime();
  --left;
}

// What the kernel says of it helps nobody but us.
void RaiseFailure(const Standard_Failure& failure) {
  static QORTrace trace("GEOMETRY", "why the geometry kernel gave up");
  trace.Put((std::string(failure.DynamicType()->Name()) + ": " + failure.GetMessageString() + "\n").c_str());
  RaiseOperator(Patience::WasOver(failure) ? "No solution was found in time" : "No solution was found");
}
}  // namespace qor::kernel
