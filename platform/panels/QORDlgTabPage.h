#pragma once
// One page of a tab container; its title stands on the tab.
#include "panels/QORDlgFrame.h"

class QORDlgTabContainer;

class QORDlgTabPage : public QORDlgFrame {
 public:
  explicit QORDlgTabPage(QORDlgTabContainer* container, const QORString& name = "", unsigned long style = 0);
  bool IsShown() const override;
};
