#pragma once
// Shows whether a setting is locked, beside the widget that edits it.
#include "panels/QORDlgStateButton.h"

class QORDlgLock : public QORDlgStateButton {
 public:
  using QORDlgStateButton::QORDlgStateButton;

  // The state as a repository of settings tells it, 1 when locked; answers the sensitivity that the guarded widget
  // gets.
  int ViewLock(char locked) {
    SetState(locked ? On : Off);
    return locked ? Insensitive : Sensitive;
  }

  QORNotification* GetToggleNotification() { return GetModifyNotification(); }
};
