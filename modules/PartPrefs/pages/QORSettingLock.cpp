#include "PartPrefs/pages/QORSettingLock.h"

#include "system/catalogs.h"

QORSettingLock::QORSettingLock(QORDialog* parent, const QORString& name, QORSettingRepository* repository,
                               const QORString& setting, QORDialog* guarded)
    : QORDlgLock(parent, name), repository(repository), setting(setting), guarded(guarded) {
  SetTitle(QORMsgCatalog::BuildMessage("MMUISettings", "Lock.Title"));
  SetShortHelp(QORMsgCatalog::BuildMessage("MMUISettings", "Lock.ShortHelp"));
  if (!repository || setting.IsNull()) return;
  AddAnalyseNotificationCB(this, GetToggleNotification(), &QORSettingLock::OnToggle);
  Show();
}

void QORSettingLock::OnToggle(QORCommand*, QORNotification*, void*) {
  const char* key = setting.Characters().c_str();
  if (IsOn())
    repository->Lock(key);
  else
    repository->Unlock(key);
  Show();  // what the administrator has locked stays locked
}

void QORSettingLock::Show() {
  char locked = 0;
  repository->GetLock(setting.Characters().c_str(), &locked);
  int sensitivity = ViewLock(locked);
  if (guarded) guarded->SetSensitivity(sensitivity);
}
