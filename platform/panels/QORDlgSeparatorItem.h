#pragma once
// A line between the entries of a menu.
#include "panels/QORDialog.h"

class QORDlgSeparatorItem : public QORDialog {
 public:
  using QORDialog::QORDialog;
};
