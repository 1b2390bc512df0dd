#include "system/threads.h"

#include <pthread.h>

#include <atomic>
#include <system_error>
#include <unordered_map>

// Broadcasts are numbered through the whole process, so that a thread can tell which came before its start.
static std::atomic<unsigned long> broadcasts = 0;
static thread_local unsigned long atStart = 0;
static thread_local std::unordered_map<const QORWaitingPoint*, unsigned long> atReset;

static unsigned long Seen(const QORWaitingPoint* point) {
  auto reset = atReset.find(point);
  return reset == atReset.end() ? atStart : reset->second;
}

int QORWaitingPoint::Wait(int milliseconds) {
  std::unique_lock lock(mutex);
  auto woken = [this, seen = Seen(this)] { return last > seen; };
  if (milliseconds >= 0) return !changed.wait_for(lock, std::chrono::milliseconds(milliseconds), woken);
  changed.wait(lock, woken);
  return 0;
}

void QORWaitingPoint::Broadcast() {
  std::lock_guard lock(mutex);
  last = ++broadcasts;
  changed.notify_all();
}

void QORWaitingPoint::Reset() {
  std::lock_guard lock(mutex);
  atReset[this] = last;
}

QORThreads::QORThreads(const char*, void* argument, int, int, int) : argument(argument) {}

QORThreads::~QORThreads() { Join(); }

int QORThreads::Run() {
  try {
    thread = std::thread([this, before = broadcasts.load()] {
      atStart = before;
      Begin(argument);
    });
    return 0;
  } catch (const std::system_error&) {
    return -1;
  }
}

void QORThreads::Join() {
  if (thread.joinable()) thread.join();
}

unsigned long QORThreads::GetCurrentThreadId() { return pthread_self(); }

int QORThreads::GetProcessorsNumber() { return std::max(1u, std::thread::hardware_concurrency()); }
