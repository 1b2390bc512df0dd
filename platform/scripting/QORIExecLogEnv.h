#pragma once
// The log as seen by those who write into it.
#include <functional>

#include "scripting/QORICallTrac2.h"

class QORIExecLogEnv {
 public:
  // The empty record to fill, owned by the log; null when nothing is recorded: then compute nothing for the log.
  static QORICallTrac2* QueryActiveLog2();
  // Writes the record into the log; an unfilled one adds nothing.
  static void InsertLogItem(QORICallTrac2*);
};

namespace qor {
// Writes one call, unless nothing is recorded or nobody is called. The result is one of the arguments; 0: there is
// none.
void LogCall(const char* interfaceName, const char* method, int resultPlace, const QORBaseUnknown_var& receiver,
             const std::function<void(QORICallTrac2&)>& addArguments);

template <class I>
void LogCall(const char* method, int resultPlace, const Var<I>& receiver,
             const std::function<void(QORICallTrac2&)>& addArguments) {
  LogCall(I::ClassName(), method, resultPlace, receiver, addArguments);
}
}  // namespace qor
