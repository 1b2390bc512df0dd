#pragma once
// One page of options. Its boxes write at once.
#include "system/component.h"

class QORDialog;

class QORIUserSettings : public QORBaseUnknown {
  QOR_INTERFACE(QORIUserSettings, QORBaseUnknown, "7bd72a70-8a0a-5df4-8bc8-53851e9f41ba", "ApplicationFrame")
  virtual void BuildEditor(QORDialog* parent) = 0;
  virtual void SetUserSettingsValue() = 0;  // shows the present values
  virtual int CommitModification() = 0;
  virtual int CancelModification() = 0;
  virtual void CloseWindowFromEditor() = 0;
  virtual int ResetUserSettingsValue() = 0;
};
QOR_HANDLE(QORIUserSettings)
