#pragma once
// Lists all that will be deleted, and asks whether that is meant.
#include "panels/QORFrmDialog.h"

class QORMcoSelectionFrame;

class QORMcoDeleteConfirmDlg : public QORFrmDialog {
 public:
  explicit QORMcoDeleteConfirmDlg(QORCommand* father);

  QORMcoSelectionFrame* GetSelectionFrame() { return select; }

 private:
  QORMcoSelectionFrame* select;
};
