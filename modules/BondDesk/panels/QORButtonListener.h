#pragma once
// Does what a button of the panel stands for: makes its constraints once it is checked, and deletes them once it is
// not.
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgRadioButton.h"

class QORButtonListener {
 public:
  explicit QORButtonListener(QORDlgRadioButton* button) : control(button), radio(button) {}

  explicit QORButtonListener(QORDlgCheckButton* button) : control(button), check(button) {}

  QORButtonListener(const QORButtonListener&) = delete;
  QORButtonListener& operator=(const QORButtonListener&) = delete;
  virtual ~QORButtonListener() = default;

  virtual void DoWhenChecked(void* data) = 0;
  virtual void DoWhenUnchecked(void* data) = 0;
  // Takes over a QORChangeCstData.
  virtual void AddWhenCheckedData(void* data) = 0;
  virtual void AddWhenUncheckedData(void* data) = 0;

  virtual void RemoveAllData() {
    RemoveWhenCheckedData();
    RemoveWhenUncheckedData();
  }

  virtual void RemoveWhenCheckedData() = 0;
  virtual void RemoveWhenUncheckedData() = 0;

  // Acts on the present state of the button. Without a control: whichever it is.
  void DoWhenModified(void* data, QORDlgControl* modified) {
    if (modified && modified != control) return;
    QORDlgStateButton* button = radio ? static_cast<QORDlgStateButton*>(radio) : check;
    button->IsOn() ? DoWhenChecked(data) : DoWhenUnchecked(data);
  }

 private:
  QORDlgControl* control;
  QORDlgRadioButton* radio = nullptr;  // one of the two
  QORDlgCheckButton* check = nullptr;
};
