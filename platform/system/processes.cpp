#include "system/processes.h"

#include <dlfcn.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <clocale>
#include <map>
#include <thread>
#include <vector>

#include "system/places.h"

static int WaitFor(pid_t process, int* status) {
  pid_t ended;
  do ended = waitpid(process, status, 0);
  while (ended < 0 && errno == EINTR);
  return ended;
}

static int ExitStatus(int status) { return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status); }

static std::map<pid_t, int>& Ended() {
  static auto* ended = new std::map<pid_t, int>;
  return *ended;
}

// Nobody waits for these: each look at them collects those that have ended meanwhile.
static std::vector<pid_t>& Running() {
  static auto* running = new std::vector<pid_t>;
  std::erase_if(*running, [](pid_t process) {
    int status = 0;
    pid_t ended = waitpid(process, &status, WNOHANG);
    if (ended > 0) Ended()[process] = ExitStatus(status);
    return ended != 0;
  });
  return *running;
}

QORLibStatus QORStartProcess(const char* program, char* const* arguments, int wait, int* process, int* exitStatus) {
  auto& running = Running();
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addclosefrom_np(&actions, 3);  // locks and sockets of this process stay its own
  pid_t started = 0;
  int failed = posix_spawnp(&started, program, &actions, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&actions);
  if (failed) return QORLibError;
  if (process) *process = started;
  Ended().erase(started);  // numbers of processes come again
  if (!wait) {
    running.push_back(started);
    return QORLibSuccess;
  }
  int status = 0;
  if (WaitFor(started, &status) < 0) return QORLibError;
  if (exitStatus) *exitStatus = ExitStatus(status);
  return QORLibSuccess;
}

int qor::ProcessNumber() { return getpid(); }

std::optional<int> qor::TakeExitStatus(int process, int milliseconds) {
  while (std::ranges::count(Running(), process) && milliseconds-- > 0) QORSleep(1);
  auto ended = Ended().extract(process);
  return ended ? std::optional(ended.mapped()) : std::nullopt;
}

static void* Load(std::string name, const std::string& folder, int flags) {
  if (name.ends_with(".dll")) name.resize(name.size() - 4);
  for (const std::string& file : {folder + "/lib" + name + ".so", folder + "/" + name + ".so", "lib" + name + ".so",
                                  name + ".so"})  // the last two where the system looks
    if (void* found = dlopen(file.c_str(), RTLD_NOW | flags)) return found;
  return nullptr;
}

void* qor::OpenLibrary(const char* library) { return Load(library, LibraryFolder(), RTLD_LOCAL); }

void* qor::FindEntry(void* library, const char* entry) { return dlsym(library, entry); }

int qor::CloseLibrary(void* library) { return dlclose(library); }

void* QORGetEntryPoint(const char* library, const char* entry, const char* path, int, int) {
  void* found = Load(library, path && *path ? path : qor::LibraryFolder(), RTLD_GLOBAL | RTLD_NODELETE);
  return found ? qor::FindEntry(found, entry) : nullptr;
}

void QORSleep(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

void QORTimer::Start() {
  start = Clock::now();
  running = true;
}

void QORTimer::Stop() {
  end = Clock::now();
  running = false;
}

double QORTimer::GetElapsedTime() const {
  return std::chrono::duration<double, std::milli>((running ? Clock::now() : end) - start).count();
}

qor::EnglishNumbers::EnglishNumbers() : before(std::setlocale(LC_NUMERIC, nullptr)) { std::setlocale(LC_NUMERIC, "C"); }

qor::EnglishNumbers::~EnglishNumbers() { std::setlocale(LC_NUMERIC, before.c_str()); }
