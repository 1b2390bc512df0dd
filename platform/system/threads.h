#pragma once
// Threads for the pool of workers.
#include <condition_variable>
#include <mutex>
#include <thread>

class QORMutex {
 public:
  explicit QORMutex(int = 0) {}

  void Lock() { mutex.lock(); }

  void Unlock() { mutex.unlock(); }

 private:
  std::recursive_mutex mutex;
};

// Wakes every waiting thread, and those that were about to wait: each thread sees a broadcast until it resets the point
// for itself. With one flag for all, the first that resets it would put the others back to sleep.
class QORWaitingPoint {
 public:
  explicit QORWaitingPoint(int = 0, int = -1) {}

  int Wait(int milliseconds = -1);  // 0 woken, 1 after that time; -1 waits for ever
  void Broadcast();
  void Reset();

 private:
  std::mutex mutex;
  std::condition_variable changed;
  unsigned long last = 0;  // number of the last broadcast here
};

class QORThreads {
 public:
  explicit QORThreads(const char* name = nullptr, void* argument = nullptr, int = -1, int = 0, int = 0);
  virtual ~QORThreads();
  int Run();    // 0 when started
  void Join();  // a class whose Begin uses its own members ends it and joins in its own destructor
  virtual long Begin(void* argument) = 0;
  static unsigned long GetCurrentThreadId();
  static int GetProcessorsNumber();

 private:
  void* argument;
  std::thread thread;
};
