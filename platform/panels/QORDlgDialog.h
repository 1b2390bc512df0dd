#pragma once
// A window with widgets. It starts hidden. Its own buttons are widgets too, named "OK", "Apply", "Cancel" and "Close",
// the last for the closing of the window. None of them hides the dialog: that is up to its command.
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgPushButton.h"

// A button that speaks for its window.
class QORDlgWindowButton : public QORDlgPushButton {
 public:
  using Maker = QORNotification* (*)();
  QORDlgWindowButton(QORDialog* window, const char* name, Maker make);

 protected:
  int TakePress() override;

 private:
  Maker make;
};

class QORDlgDialog : public QORDialog {
 public:
  // Styles; a button is also there as soon as somebody subscribes to its notification.
  enum { WithOK = 0x400, WithCancel = 0x800 };
  explicit QORDlgDialog(QORDialog* parent, const QORString& name = "", unsigned long style = 0);
  QORDlgDialog(const QORDlgDialog& other) : QORDlgDialog(other.GetParent(), other.GetName(), other.GetStyle()) {}
  QORDlgDialog& operator=(const QORDlgDialog&) { return *this; }

  // For titles and sensitivity.
  QORDlgPushButton* GetOKButton() const { return ok; }
  QORDlgPushButton* GetApplyButton() const { return apply; }
  QORDlgPushButton* GetCancelButton() const { return cancel; }
  QORDlgPushButton* GetCloseButton() const { return close; }
  void SetDefaultButton(int given) { defaultButton = given; }  // 0: none
  int GetDefaultButton() const { return defaultButton; }
  void SetBusyCursor(int busy = 1) { Change(busyCursor, busy); }
  int GetBusyCursor() const { return busyCursor; }

  QORNotification* GetOKNotification() { return QORDlgOKNotification::Example(); }
  QORNotification* GetApplyNotification() { return QORDlgApplyNotification::Example(); }
  QORNotification* GetCancelNotification() { return QORDlgCancelNotification::Example(); }
  QORNotification* GetWindowCloseNotification() { return QORDlgCloseNotification::Example(); }

  bool IsWindow() const override { return true; }
  void Present(int shown) override { SetVisibility(shown ? Shown : Hidden); }
  void Awaited(const qor::Kind&) override;

 private:
  QORDlgWindowButton *ok, *apply, *cancel, *close;
  int defaultButton = 1, busyCursor = 0;
};
