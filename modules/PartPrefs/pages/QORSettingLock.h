#pragma once
// Shows and sets the lock of one setting, and guards the widget that edits it.
#include "panels/QORDlgLock.h"
#include "system/settings.h"

class QORSettingLock : public QORDlgLock {
 public:
  // Without a repository or a setting it does nothing.
  QORSettingLock(QORDialog* parent, const QORString& name, QORSettingRepository* repository, const QORString& setting,
                 QORDialog* guarded);

 private:
  void OnToggle(QORCommand*, QORNotification*, void*);
  void Show();

  QORSettingRepository* repository;
  QORString setting;
  QORDialog* guarded;
};
