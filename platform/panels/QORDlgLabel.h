#pragma once
// Shows its title or an icon.
#include "panels/QORDlgControl.h"

class QORDlgLabel : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;
};
