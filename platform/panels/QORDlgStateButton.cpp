#include "panels/QORDlgStateButton.h"

#include "panels/QORDlgRadioButton.h"

void QORDlgStateButton::SetState(int given, int notify) {
  Change(state, int(given == On ? On : Off));
  if (notify) Tell<QORDlgModifyNotification>();
}

int QORDlgStateButton::TakeCheck(int on) {
  if (IsOn() != (on != 0)) SetState(on ? On : Off, 1);
  return 1;
}

void QORDlgRadioButton::SetState(int given, int notify) {
  qor::Weak<QORDlgRadioButton> self = this, other;
  if (given == On && GetParent())
    for (QORDialog* widget : GetParent()->GetWidgets())
      if (auto* radio = dynamic_cast<QORDlgRadioButton*>(widget); radio && radio != this && radio->IsOn()) {
        radio->QORDlgStateButton::SetState(Off);
        other = radio;
      }
  QORDlgStateButton::SetState(given);
  if (notify && other) other->Tell<QORDlgModifyNotification>();
  if (notify && self) Tell<QORDlgModifyNotification>();
}
