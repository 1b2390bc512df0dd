#pragma once
// A window with widgets. It starts hidden. Its own buttons are widgets too, named "OK", "Apply", "Cancel" and "Close",
// the last for the closing of the window. None of them hides the dialog: that is up to its command.
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgPushButton.h"

class QORDlgDialog;

namespace qor {
// What people typed is read or refused, never dropped. So whoever takes the numbers in there, hides them or puts others
// in their place asks this first: true when one of them cannot be read. People are told, and find it in front of them.
bool TellFault(const QORDialog& around);
}  // namespace qor

// A button that speaks for its window.
class QORDlgWindowButton : public QORDlgPushButton {
 public:
  using Maker = QORNotification* (*)();
  QORDlgWindowButton(QORDlgDialog* window, const char* name, QORNotification* example, Maker make, bool offered);

  QORNotification* GetExample() const { return example; }  // of what it sends

  bool HasPlace() const override { return false; }

 protected:
  int TakePress() override;

 private:
  QORDlgDialog* window;
  QORNotification* example;
  Maker make;
};

class QORDlgDialog : public QORDialog {
 public:
  // Styles; a button is also there as soon as somebody subscribes to its notification.
  enum { WithOK = 0x400, WithCancel = 0x800 };

  explicit QORDlgDialog(QORDialog* parent, const QORString& name = "", unsigned long style = 0);

  QORDlgDialog(const QORDlgDialog& other) : QORDlgDialog(other.GetParent(), other.GetName(), other.GetStyle()) {}

  QORDlgDialog& operator=(const QORDlgDialog&) { return *this; }

  static std::vector<QORDlgDialog*> GetShownDialogs();  // in the order built

  // For titles and sensitivity.
  QORDlgWindowButton* GetOKButton() const { return ok; }

  QORDlgWindowButton* GetApplyButton() const { return apply; }

  QORDlgWindowButton* GetCancelButton() const { return cancel; }

  QORDlgWindowButton* GetCloseButton() const { return close; }

  // Counts as pressed when the window is closed.
  virtual QORDlgWindowButton* GetClosingButton() const { return close; }

  void SetDefaultButton(int given) { defaultButton = given; }  // 0: none

  int GetDefaultButton() const { return defaultButton; }

  // Why a number that was typed cannot be taken.
  QORUnicodeString GetFault() const;

  // People leave it open while they work on something else, as to look something up. Once they have picked something
  // for that, they seldom type for this one.
  void SetLeftOpen() { isLeftOpen = true; }

  bool IsLeftOpen() const { return isLeftOpen; }

  int UserEnter();  // presses OK, when that is the default button; 1 when it was done

  void SetBusyCursor(int busy = 1) { Change(busyCursor, busy); }

  int GetBusyCursor() const { return busyCursor; }

  QORNotification* GetOKNotification() { return QORDlgOKNotification::Example(); }

  QORNotification* GetApplyNotification() { return QORDlgApplyNotification::Example(); }

  QORNotification* GetCancelNotification() { return QORDlgCancelNotification::Example(); }

  QORNotification* GetWindowCloseNotification() { return QORDlgCloseNotification::Example(); }

  // An open one that is asked for again comes before the others and takes what is typed, as when it opened: in place of
  // what its first entry holds, or behind that.
  void ComeToFront(bool typesBehind = false) {
    goesOn = typesBehind;
    Change(calls, calls + 1);
  }

  bool GoesOn() const { return goesOn; }

  int GetCalls() const { return calls; }

  bool IsWindow() const override { return true; }

  void Present(int shown) override { SetVisibility(shown ? Shown : Hidden); }

  void Awaited(const qor::Kind&) override;

 private:
  QORDlgWindowButton *ok, *apply, *cancel, *close;
  int defaultButton = 1, busyCursor = 0, calls = 0;
  bool goesOn = false, isLeftOpen = false;
};
