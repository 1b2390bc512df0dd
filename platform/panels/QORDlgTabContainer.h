#pragma once
// Shows one of its tab pages at a time, at first the first one.
#include "panels/QORDlgTabPage.h"

class QORDlgTabContainer : public QORDialog {
 public:
  using QORDialog::QORDialog;
  std::vector<QORDlgTabPage*> GetPages() const;
  void SetSelectedPage(QORDlgTabPage*, int notify = 0);
  QORDlgTabPage* GetSelectedPage() const;  // null without pages
  QORUnicodeString GetShownValue() const override;
  std::vector<QORUnicodeString> GetChoices() const override;

  QORNotification* GetTabSelectNotification() { return QORDlgSelectNotification::Example(); }

 protected:
  int TakeLines(const std::vector<int>&) override;  // the number of the page, from 0

 private:
  qor::Weak<QORDlgTabPage> selected;
};
