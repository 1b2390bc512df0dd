#pragma once
// A dialog of the application frame.
#include "panels/QORDlgDialog.h"

class QORFrmDialog : public QORDlgDialog {
  QOR_CLASS(QORFrmDialog, QORDlgDialog)
  static constexpr bool CreatedByName = false;
  using QORDlgDialog::QORDlgDialog;
};
