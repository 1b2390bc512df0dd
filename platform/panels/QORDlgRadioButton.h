#pragma once
// Of the radio buttons of one parent only one is on, whoever switches it on. The one that goes off notifies before the
// one that comes on, when both have changed already.
#include "panels/QORDlgStateButton.h"

class QORDlgRadioButton : public QORDlgStateButton {
 public:
  using QORDlgStateButton::QORDlgStateButton;
  void SetState(int given, int notify = 0) override;

 protected:
  int TakePress() override { return TakeCheck(1); }

  int TakeCheck(int on) override { return on ? QORDlgStateButton::TakeCheck(1) : 0; }
};
