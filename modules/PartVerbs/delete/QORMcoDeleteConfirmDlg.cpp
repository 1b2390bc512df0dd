#include "PartVerbs/delete/QORMcoDeleteConfirmDlg.h"

#include "PartVerbs/delete/QORMcoSelectionFrame.h"
#include "PartVerbs/replace/texts.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"

QORMcoDeleteConfirmDlg::QORMcoDeleteConfirmDlg(QORCommand* father)
    : QORFrmDialog(qor::MainWindow(), "DeleteConfirmDlg_", 0x40E01) {
  SetFather(father);
  AddResourcePath("PartVerbs", "DeleteConfirmDlg_");
  select = new QORMcoSelectionFrame(this, "Select_", 6);
  select->SetCell({0, 0, 1, 1, QORDlgCell::Across});
  (new QORDlgLabel(this, "Answer_"))->SetCell({1, 0, 1, 1, QORDlgCell::Across});
  GetOKButton()->SetTitle(TextOfPartVerbs("PartVerbs.YES"));
  GetCancelButton()->SetTitle(TextOfPartVerbs("PartVerbs.NO"));
}
