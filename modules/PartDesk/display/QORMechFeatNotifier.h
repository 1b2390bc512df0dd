#pragma once
// What the modeler tells about a feature becomes notices to displays, and its node in the trees is read again.
#include "PartKernel/interfaces/QORIMMNotifier.h"

class QORMechFeatNotifier : public qor::Answers<qor::Object, QORIMMNotifier> {
  QOR_CLASS(QORMechFeatNotifier, QORBaseUnknown)

  int NotifyCreate() override { return 0; }

  int SendEvent(int* kind) override;
  int NotifyDelete() override;
  int NotifyActivity(int* active) override;
  int NotifyShow(int* hidden) override;
  int NotifyVisu(int* shown) override;
  int NotifyUpdateError(int* set) override;
  int NotifyChange(QORBaseUnknown* before, QORBaseUnknown* after) override;

  int NotifyNewFather(QORBaseUnknown*) override { return 0; }

  int NotifyOldFather(QORBaseUnknown*) override { return 0; }
};
