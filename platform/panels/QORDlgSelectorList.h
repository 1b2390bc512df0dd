#pragma once
// A list of lines; a double click activates the selected ones.
#include "panels/QORDlgLines.h"

class QORDlgSelectorList : public QORDlgLines {
 public:
  using QORDlgLines::QORDlgLines;

  QORNotification* GetActivateNotification() { return QORDlgActivateNotification::Example(); }

 protected:
  int TakePress() override {
    Tell<QORDlgActivateNotification>();
    return 1;
  }
};
