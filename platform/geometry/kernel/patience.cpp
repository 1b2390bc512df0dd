#include "geometry/kernel/patience.h"

#include <link.h>
#include <ucontext.h>
#include <unistd.h>

#include <Standard_Failure.hxx>
#include <cmath>
#include <cstring>
#include <vector>

namespace qor::kernel {
namespace {
struct Code {
  std::uintptr_t begin, end;
};

// Where the code of the kernel's libraries lies. Found out before it is needed: the handler must not ask the system.
const std::vector<Code>& CodeOfKernel() {
  static const auto* all = [] {
    auto* found = new std::vector<Code>;
    dl_iterate_phdr(
        [](dl_phdr_info* library, std::size_t, void* data) {
          if (!std::strstr(library->dlpi_name, "/libTK")) return 0;
          for (int i = 0; i < library->dlpi_phnum; ++i)
            if (auto& part = library->dlpi_phdr[i]; part.p_type == PT_LOAD && part.p_flags & PF_X) {
              std::uintptr_t begin = library->dlpi_addr + part.p_vaddr;
              static_cast<std::vector<Code>*>(data)->push_back({begin, begin + part.p_memsz});
            }
          return 0;
        },
        found);
    return found;
  }();
  return *all;
}

std::uintptr_t PlaceOf(const void* context) {
  auto& machine = static_cast<const ucontext_t*>(context)->uc_mcontext;
#if defined(__x86_64__)
  return std::uintptr_t(machine.gregs[REG_RIP]);
#elif defined(__aarch64__)
  return machine.pc;
#else
  return 0;  // nobody is interrupted
#endif
}

constexpr const char* TooLong = "it takes too long";
thread_local volatile bool isOver = false;

// The timer rings again and again until it finds the kernel in its own code. Elsewhere it may hold a lock, of the heap
// for example, that nobody would ever give back.
void OnRing(int, siginfo_t*, void* context) {
  std::uintptr_t place = PlaceOf(context);
  for (auto& code : CodeOfKernel())
    if (place >= code.begin && place < code.end) {
      isOver = true;
      Standard_Failure::NewInstance(TooLong)->Jump();
    }
}

int Signal() {
  static const int signal = [] {
    struct sigaction action {};
    action.sa_sigaction = OnRing;
    action.sa_flags = SA_SIGINFO | SA_RESTART | SA_NODEFER;
    sigaction(SIGRTMIN + 3, &action, nullptr);
    CodeOfKernel();
    return SIGRTMIN + 3;
  }();
  return signal;
}

timespec TimeOf(double seconds) { return {time_t(seconds), long(std::fmod(seconds, 1) * 1e9)}; }
}  // namespace

Patience::Patience() {
  sigevent ring{};
  ring.sigev_notify = SIGEV_THREAD_ID;
  ring.sigev_signo = Signal();
  ring._sigev_un._tid = gettid();
  counts = depth++ == 0 && timer_create(CLOCK_THREAD_CPUTIME_ID, &ring, &timer) == 0;
  if (!counts) return;
  constexpr double Again = 0.01;
  itimerspec times{TimeOf(Again), TimeOf(seconds)};
  timer_settime(timer, 0, &times, nullptr);
}

bool Patience::IsOver() { return isOver; }

void Patience::RequireTime() {
  if (isOver) throw Standard_Failure(TooLong);
}

bool Patience::WasOver(const Standard_Failure& failure) { return !std::strcmp(failure.GetMessageString(), TooLong); }

Patience::~Patience() {
  --depth;
  if (!counts) return;
  timer_delete(timer);
  isOver = false;
}
}  // namespace qor::kernel
