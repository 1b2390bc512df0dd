#pragma once
// Asks whether parents that nothing else uses go with the elements that are replaced by copies.
#include "panels/QORFrmDialog.h"

class QORDlgCheckButton;

class QORMMUIIsolateDlg : public QORFrmDialog {
 public:
  QORMMUIIsolateDlg();

  QORDlgCheckButton* GetCheckButton() { return check; }

 private:
  QORDlgCheckButton* check;
};
