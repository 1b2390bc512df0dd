#pragma once
// A mutex that one thread may lock several times.
#include <atomic>

#include "system/threads.h"

class QORZRKMutex {
 public:
  QORZRKMutex() = default;
  virtual ~QORZRKMutex() noexcept(false);  // raises an error while it is locked

  void Lock();
  void Unlock();  // raises an error when it is not locked

 private:
  void CheckCount(bool locked) const;

  QORMutex mutex;
  std::atomic<unsigned long> owner = 0;
  int count = 0;
};
