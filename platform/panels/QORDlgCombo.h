#pragma once
// One of several lines, which the user sees while he chooses. A choice tells that a line was selected, then that the
// combo was modified, also when it is the line selected already.
#include "panels/QORDlgLines.h"

class QORDlgCombo : public QORDlgLines {
 public:
  using QORDlgLines::QORDlgLines;

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

  QORNotification* GetDropNotification() { return QORDlgDropNotification::Example(); }

 protected:
  int TakePress() override {
    Tell<QORDlgDropNotification>();
    return 1;
  }

  int TakeLines(const std::vector<int>& lines) override { return lines.size() == 1 && QORDlgLines::TakeLines(lines); }

  void TellSelect() override;
};
