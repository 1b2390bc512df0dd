#pragma once
// Holds other widgets.
#include "panels/QORDialog.h"
#include "system/lists.h"

class QORDlgFrame : public QORDialog {
 public:
  using QORDialog::QORDialog;
};

using QORListPtrQORDlgFrame = QORListPtr<QORDlgFrame*>;
