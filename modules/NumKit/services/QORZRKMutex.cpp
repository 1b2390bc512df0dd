#include "NumKit/services/QORZRKMutex.h"

#include "NumKit/QORMathErrors.h"
#include "NumKit/memory/QORCGAMEM.h"
#include "NumKit/services/QORZRKOutput.h"

static t_QORJWNewMetaBloc pool;
static QORZRKMutex guard;

void* QORZRKMutex::operator new(std::size_t size) noexcept {
  return QORCGAMEM::New(pool, guard, size, 200, "QORZRKMutex");
}

void QORZRKMutex::operator delete(void* mutex) { QORCGAMEM::Delete(pool, guard, mutex); }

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
