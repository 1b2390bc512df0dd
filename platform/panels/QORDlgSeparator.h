#pragma once
// A line between widgets.
#include "panels/QORDlgControl.h"

class QORDlgSeparator : public QORDlgControl {
 public:
  using QORDlgControl::QORDlgControl;
};
