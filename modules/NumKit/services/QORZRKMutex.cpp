#include "NumKit/services/QORZRKMutex.h"

#include "NumKit/QORMathErrors.h"
#include "NumKit/services/QORZRKOutput.h"

void QORZRKMutex::CheckCount(bool locked) const {
  if ((count != 0) == locked) return;
  QORZRKOutput::_std_err << "Message"
                         << "\n";
  qor::Raise(new QORMathIntError(1));
}

QORZRKMutex::~QORZRKMutex() noexcept(false) { CheckCount(false); }

void QORZRKMutex::Lock() {
  unsigned long thread = QORThreads::GetCurrentThreadId();
  if (owner != thread) mutex.Lock();
  ++count;
  owner = thread;
}

void QORZRKMutex::Unlock() {
  CheckCount(true);
  if (--count) return;
  owner = 0;
  mutex.Unlock();
}
