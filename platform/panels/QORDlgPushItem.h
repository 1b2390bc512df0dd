#pragma once
// An entry of a menu.
#include "panels/QORDlgContextualMenu.h"

class QORDlgPushItem : public QORDialog {
 public:
  explicit QORDlgPushItem(QORDialog* menu, const QORString& name = "", unsigned long style = 0);

  QORNotification* GetActivateNotification() { return QORDlgActivateNotification::Example(); }

 protected:
  int TakePress() override;
};
