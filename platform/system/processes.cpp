#include "system/processes.h"

#include <dlfcn.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <clocale>
#include <thread>
#include <vector>

#include "system/places.h"

static int WaitFor(pid_t process, int* status) {
  pid_t ended;
  do ended = waitpid(process, status, 0);
  while (ended < 0 && errno == EINTR);
  return ended;
}

// Nobody waits for these: each start collects those that have ended meanwhile.
static std::vector<pid_t>& Running() {
  static auto* running = new std::vector<pid_t>;
  std::erase_if(*running, [](pid_t process) { return waitpid(process, nullptr, WNOHANG) != 0; });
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
  if (!wait) return running.push_back(started), QORLibSuccess;
  int status = 0;
  if (WaitFor(started, &status) < 0) return QORLibError;
  if (exitStatus) *exitStatus = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  return QORLibSuccess;
}

void* QORGetEntryPoint(const char* library, const char* entry, const char* path, int, int) {
  std::string name = library;
  if (name.ends_with(".dll")) name.resize(name.size() - 4);
  std::string folder = path && *path ? path : qor::LibraryFolder();
  for (const std::string& file : {folder + "/lib" + name + ".so", folder + "/" + name + ".so", "lib" + name + ".so",
                                  name + ".so"})  // the last two where the system looks
    if (void* found = dlopen(file.c_str(), RTLD_NOW | RTLD_GLOBAL | RTLD_NODELETE)) return dlsym(found, entry);
  return nullptr;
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
