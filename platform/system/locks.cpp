#include "system/locks.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>

static void (*trace)(const char* line) = nullptr;

void qor::SetLockTrace(void (*write)(const char*)) { trace = write; }

template <class... Value>
static void Trace(const char* format, Value... values) {
  if (!trace) return;
  char line[200];
  std::snprintf(line, sizeof line, format, values...);
  trace(line);
}

enum Outcome { Done, HeldByOthers, Failed };

static struct flock Range(short type, int offset, int length) {
  struct flock range {};

  range.l_type = type;
  range.l_whence = SEEK_SET;
  range.l_start = offset;
  range.l_len = length;
  return range;
}

static Outcome Lock(int descriptor, short type, int offset, int length, bool wait) {
  struct flock range = Range(type, offset, length);
  int result;
  do result = fcntl(descriptor, wait ? F_OFD_SETLKW : F_OFD_SETLK, &range);
  while (result < 0 && errno == EINTR);
  return result == 0 ? Done : errno == EAGAIN || errno == EACCES ? HeldByOthers : Failed;
}

static bool IsKnown(int kind) { return kind == slmflock::Shared || kind == slmflock::Exclusive; }

static bool IsLockKind(const char* function, int kind) {
  if (IsKnown(kind)) return true;
  Trace("%s: Invalid lock type specified\n", function);
  return false;
}

int fcolockget(int descriptor, int offset, int length, int kind) {
  if (!IsLockKind("fcolockget", kind)) return -1;
  // Asked on behalf of the process, not of the descriptor, so that its own locks count like anybody else's.
  struct flock range = Range(kind == slmflock::Shared ? F_RDLCK : F_WRLCK, offset, length);
  if (fcntl(descriptor, F_GETLK, &range) == 0) return range.l_type != F_UNLCK;
  if (errno == EBADF)
    std::perror("fcolockget -> _get_osfhandle");
  else
    Trace("fcolockget -> LockFileEx: %d\n", errno);
  return -1;
}

int fcolockset(int descriptor, int offset, int length, int kind, int wait) {
  if (kind != 0 && !IsLockKind("fcolockset", kind)) return -1;
  Outcome outcome = Lock(descriptor,
                         kind == 0                  ? F_UNLCK
                         : kind == slmflock::Shared ? F_RDLCK
                                                    : F_WRLCK,
                         offset, length, wait);
  if (outcome == Failed) Trace("fcolockset -> %s: %d\n", kind == 0 ? "UnlockFileEx" : "LockFileEx", errno);
  return outcome == Failed ? -1 : kind != 0;
}

static int Finish(bool done) {
  errno = done ? 0 : EIO;
  return done ? 0 : -1;
}

int slmfcntl(int descriptor, int command, slmflock* request) {
  errno = 0;
  int process = getpid(), start = request ? request->l_start : 0, length = request ? request->l_len : 0;
  if (command == slmflock::Test) {
    int held = fcolockget(descriptor, start, length, slmflock::Exclusive);
    Trace("[%5d]slmfcntl-GetLK: %3d, %d , %d , %d ->lockstat=%d\n", process, descriptor, start, length, 2, held);
    Trace(held < 0 ? "[%5d]slmfcntl-GetLK: ->Error \n"
          : held   ? "[%5d]slmfcntl-GetLK: ->Locked\n"
                   : "[%5d]slmfcntl-GetLK: ->UnLocked\n",
          process);
    if (held != 1)
      request->l_type = slmflock::Unlocked;
    else if (request->l_type == slmflock::Shared)
      request->l_type = slmflock::Exclusive;
    else if (request->l_type == slmflock::Exclusive)
      request->l_type = slmflock::Shared;
    return Finish(held >= 0);
  }
  if (command != slmflock::Set && command != slmflock::SetWaiting) return -1;
  int kind = request->l_type == slmflock::Unlocked ? 0 : IsKnown(request->l_type) ? request->l_type : -1;
  int result = fcolockset(descriptor, start, length, kind, command == slmflock::SetWaiting);
  Trace(command == slmflock::SetWaiting ? "[%5d]slmfcntl-SetLK: %d %d %d %d Wait -> %d \n"
                                        : "[%5d]slmfcntl-SetLK: %d %d %d %d NoWait -> %d \n",
        process, descriptor, start, length, kind, result);
  return Finish(result >= 0);
}
