#pragma once
// Constraints of a part that are solved and judged by themselves.
#include <functional>
#include <utility>
#include <vector>

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORICst.h"

// A solve that failed. Nothing is left of it but what it told: its error, and those on the features concerned.
class FailedSolve {
 public:
  // Nothing when it succeeds.
  FailedSolve(const QORBaseUnknown_var& bloc, const QORListValQORICst_var& constraints,
              const std::function<void()>& solve);

  explicit operator bool() const { return error; }

  void Join(FailedSolve& other);  // takes over what that one has to tell
  void Forget();
  [[noreturn]] void Raise();

 private:
  void NoteErrors();
  void NameRefused(const QORListValQORICst_var& constraints);

  const QORISpecObject_var bloc;
  QORError* error;
  std::vector<std::pair<QORISpecObject_var, qor::Var<QORMfErrUpdate>>> noted;
};

// Those that move the same features, or features that these are built on, belong together.
std::vector<QORListValQORICst_var> GroupByMovers(const QORListValQORICst_var& constraints);

// A part leaves its features alone after a failure elsewhere. So what these constraints moved is built at once.
void BuildMoved(const QORListValQORICst_var& constraints);
