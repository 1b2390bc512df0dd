#pragma once
// Tells or asks something. It stops everything until the user answers, or is shown like a dialog and notifies.
#include "panels/QORDlgDialog.h"

namespace qor {
struct BoxChoice;
}

class QORDlgNotify : public QORDlgDialog {
 public:
  enum Style {
    Question = 0x2000000,
    Information = 0x4000000,
    Warning = 0x8000000,
    Error = 0x10000000,
    OKCancel = 0x200000,  // buttons; else OK alone
    YesNo = 0x800000
  };

  explicit QORDlgNotify(QORDialog* parent, const QORString& name = "", unsigned long style = 0);

  void SetText(const QORUnicodeString& given) { Change(text, given); }

  const QORUnicodeString& GetText() const { return text; }

  QORUnicodeString GetShownValue() const override { return text; }

  enum Answer { Agreed = 1, Refused = 2 };  // OK or Yes; Cancel, No or closed

  int DisplayBlocked(const QORUnicodeString& text, const QORUnicodeString& title, qor::BoxChoice* = nullptr);

  QORDlgWindowButton* GetClosingButton() const override;  // Cancel or No, else OK

  QORNotification* GetYesNotification() { return QORDlgYesNotification::Example(); }

  QORNotification* GetNoNotification() { return QORDlgNoNotification::Example(); }

 private:
  QORUnicodeString text;
  QORDlgWindowButton *yes, *no;
};
