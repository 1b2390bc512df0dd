#pragma once
#include "panels/QORDlgControl.h"

class QORDlgPushButton : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;

  QORNotification* GetActivateNotification() { return QORDlgActivateNotification::Example(); }

 protected:
  int TakePress() override {
    Tell<QORDlgActivateNotification>();
    return 1;
  }
};
