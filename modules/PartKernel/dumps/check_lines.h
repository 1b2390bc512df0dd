#pragma once
// What the checks of names have in common.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/lines.h"

namespace dumps {
template <class... Piece>
QORMfCheckCode TellError(const QORISpecObject_var& feature, const Piece&... message) {
  Write(comError, " ", Named{feature}, " *** ", message..., endl);
  return CheckKO;
}

template <class... Piece>
QORMfCheckCode TellWarning(const QORISpecObject_var& feature, const Piece&... message) {
  Write(comWarning, " ", Named{feature}, " *** ", message..., endl);
  return CheckSuspect;
}

template <class Error>
[[noreturn]] void FailCheck(const char* text, const QORISpecObject_var& feature,
                            std::source_location at = std::source_location::current()) {
  QORUnicodeString message = QORUnicodeString(text) + " for feature (#" + std::to_string(QORMfGetDiezele(feature)) +
                             ") :" + feature->GetDisplayName();
  qor::Raise(new Error(message), at);
}

// A check that fails itself has found something wrong.
template <class Work>
QORMfCheckCode GuardedCheck(const char* label, Work&& work) {
  QORMfCheckCode code = CheckOK;
  QORError* error = qor::Guard([&] { code = work(); });
  if (!error) return code;
  Write(comment, comError, label, endl, endl);
  Flush(error);
  return CheckKO;
}

// The worst of many results.
class CheckCount {
 public:
  void Add(QORMfCheckCode code) {
    errors += code == CheckKO;
    warnings += code == CheckSuspect;
  }

  QORMfCheckCode Result() const { return errors ? CheckKO : warnings ? CheckSuspect : CheckOK; }

  int errors = 0, warnings = 0;
};
}  // namespace dumps
