#pragma once
// A menu on the widget that is its parent. Each time the user opens it, it is emptied, then tells that it becomes
// visible: who listens adds the items. It closes after one was pressed.
#include "panels/QORDialog.h"

class QORDlgContextualMenu : public QORDialog {
 public:
  using QORDialog::QORDialog;

  void SetOpen(int given) { Change(open, given); }

  int IsOpen() const { return open; }

  bool HasPlace() const override { return false; }

  QORNotification* GetVisibilityNotification() { return QORDlgVisibilityNotification::Example(); }

 protected:
  int TakePress() override;

 private:
  int open = 0;
};
