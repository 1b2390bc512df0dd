#pragma once
#include "panels/QORDlgStateButton.h"

class QORDlgCheckButton : public QORDlgStateButton {
 public:
  using QORDlgStateButton::QORDlgStateButton;
};
