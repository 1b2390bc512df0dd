#pragma once
// What the scripting objects of parts tell developers: which operations are called, and what comes of them.
#include "PartKernel/traces/TraceLines.h"
#include "scripting/dispatch.h"
#include "system/errors.h"

extern QORTrace& QORMmTrace;  // also for the scripting objects of documents

namespace scripts {
// Texts, numbers and features become one line, composed only while the channel is on.
template <class... Piece>
void Trace(const Piece&... pieces) {
  if (QORMmTrace.IsActive()) QORMmTrace.Put(TraceLines::Compose(pieces..., "\n").ConvertToChar());
}

// For the names of operations, as in "QORMmBodiesImpl::Add".
template <class C>
const char* ClassOf(const C* object) {
  return object->GetMetaObject()->name.c_str();
}

// An error of the modeler in the work is told, and goes no further.
template <class Work>
bool Attempt(const char* failure, Work work) {
  QORError* error = qor::Guard(work);
  if (!error) return true;
  Trace(failure, " ", error->GetNLSMessage());
  qor::WhyCallFailed() = error->GetNLSMessage().ToUtf8();
  Flush(error);
  return false;
}

// A member that tells when its owner is made, copied and destroyed.
class TracedLife {
 public:
  explicit TracedLife(const char* owner) : owner(owner) { Trace("DFLT-CTOR ", owner); }

  TracedLife(const TracedLife& other) : owner(other.owner) { Trace("CPY-CTOR ", owner); }

  TracedLife& operator=(const TracedLife&) {
    Trace("= OP ", owner);
    return *this;
  }

  ~TracedLife() { Trace("DTOR ", owner); }

 private:
  const char* owner;
};
}  // namespace scripts
