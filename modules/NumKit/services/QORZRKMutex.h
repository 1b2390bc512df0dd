#pragma once
// A mutex that one thread may lock several times.
#include <atomic>
#include <cstddef>

#include "system/threads.h"

class QORZRKMutex {
 public:
  QORZRKMutex() = default;
  virtual ~QORZRKMutex() noexcept(false);  // raises an error while it is locked

  static void* operator new(std::size_t size) noexcept;  // from a pool, as they are many and small
  static void operator delete(void* mutex);

  void Lock();
  void Unlock();  // raises an error when it is not locked

 private:
  void CheckCount(bool locked) const;

  QORMutex mutex;
  std::atomic<unsigned long> owner = 0;
  int count = 0;
};
