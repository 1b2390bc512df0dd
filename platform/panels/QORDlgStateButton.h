#pragma once
// What check buttons, radio buttons and locks have in common: they are on or off.
#include "panels/QORDlgControl.h"

class QORDlgStateButton : public QORDlgControl {
 public:
  enum { On = 0x40000, Off = 0x80000 };

  using QORDlgControl::QORDlgControl;

  virtual void SetState(int given, int notify = 0);

  int GetState() const { return state; }

  bool IsOn() const { return state == On; }

  QORUnicodeString GetShownValue() const override { return IsOn() ? "1" : "0"; }

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

 protected:
  int TakePress() override { return TakeCheck(!IsOn()); }

  int TakeCheck(int on) override;

 private:
  int state = Off;
};
