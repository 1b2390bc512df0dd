#pragma once
// A value with its unit, for use in any panel. Numbers are in metres, radians and kilograms.
#include "panels/QORCkeQuantityEditor.h"
#include "panels/QORDlgFrame.h"

class QORCkeUnitFrame : public QORDlgFrame {
 public:
  QORCkeUnitFrame(QORDialog* parent, const QORString& name, const QORICkeMagnitude_var& magnitude, double value = 0,
                  unsigned long style = 0);  // style of the editor in it
  QORCkeUnitFrame(const QORCkeUnitFrame&) = delete;

  double GetValue() const { return editor->GetValue(); }

  void SetValue(double value, int notify = 0) { editor->SetValue(value, notify); }

  void Set(const QORICkeMagnitude_var& magnitude, double value) { editor->Set(magnitude, value); }

  void SetPrecision(int digits) { editor->SetPrecision(digits); }

  void SetVisibleTextWidth(int characters) { editor->SetVisibleTextWidth(characters); }

  void SetMaximumTextLength(int characters) { editor->SetMaximumTextLength(characters); }

  QORCkeQuantityEditor* GetEditor() const { return editor; }  // for bounds

  QORNotification* GetModifyNotification() { return QORDlgModifyNotification::Example(); }

  QORUnicodeString GetShownValue() const override { return editor->GetText(); }

 protected:
  int TakeText(const QORUnicodeString& text) override { return editor->UserType(text); }

  int TakePress() override { return editor->UserPress(); }

 private:
  QORCkeQuantityEditor* editor;
};
