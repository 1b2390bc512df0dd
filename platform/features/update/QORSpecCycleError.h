#pragma once
// An update met a feature that is being updated. The error gathers the members of the loop on its way out.
#include "features/QORISpecObject.h"
#include "system/errors.h"

class QORSpecCycleError : public QORError {
  QOR_CLASS(QORSpecCycleError, QORError)

  explicit QORSpecCycleError(const QORISpecObject_var& origin = nullptr) : origin(origin) {}

  QORError* CloneSelf() override { return new QORSpecCycleError(*this); }

  // Each member once; the one where the loop was met stands last, and is there as soon as the error is looped.
  const QORListValQORISpecObject_var& GetCycle() const { return cycle; }

  int IsLooped() const { return looped; }

  void Pass(const QORISpecObject_var& member);  // leaving the update of this feature

 private:
  QORISpecObject_var origin;
  QORListValQORISpecObject_var cycle;
  int looped = 0;
};
