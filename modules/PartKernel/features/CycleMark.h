#pragma once
// The error that marks one feature of an update cycle. Other errors belong to whoever catches them; this one also stays
// with its feature, until the mark is removed or the feature goes: people look it up long after the update.
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "system/events.h"

class CycleMark : public QORMfErrUpdateCycle {
 public:
  CycleMark();  // with its text
  void StoreOn(const QORISpecObject_var& feature);
  void LetGo();  // it no longer marks the feature

 private:
  void OnGone(const char*, void*, QORNotification*, void*, long) { LetGo(); }
  bool kept = true;
};
