#pragma once
// A row of buttons in a window of its own; shown from the start.
#include "panels/QORDlgDialog.h"

class QORDlgToolBar : public QORDlgDialog {
 public:
  explicit QORDlgToolBar(QORDialog* parent, const QORString& name = "", unsigned long style = 0)
      : QORDlgDialog(parent, name, style) {
    SetVisibility(Shown);
  }
};
