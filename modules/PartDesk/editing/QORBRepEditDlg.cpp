#include "PartDesk/editing/QORBRepEditDlg.h"

#include "features/QORIAlias.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QORMuiSelectionEditor::QORMuiSelectionEditor(QORDialog* parent, const QORString& name)
    : QORDlgEditor(parent, name, ReadOnly) {
  SetText(QORMsgCatalog::BuildMessage("PartDesk", "NoSelection"));
}

QORBRepEditDlg::QORBRepEditDlg(const QORBaseUnknown_var&) : QORFrmDialog(qor::MainWindow(), "FBRepEdit_", 0x1040C01) {
  if (QORMsgCatalog().LoadMsgCatalog("PartDesk")) AddResourcePath("PartDesk", "FBRepEdit_");
  BuildDialog();
  SetVisibility(Shown);
}

void QORBRepEditDlg::BuildDialog() {
  (new QORDlgLabel(this, "SelectionLabel_"))->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  editor = new QORMuiSelectionEditor(this, "SelectionEditor_");
  editor->SetCell({0, 1, 1, 1, QORDlgCell::Whole});
}

void QORBRepEditDlg::SetSelection(const QORBaseUnknown_var& object) {
  if (QORIAlias_var named = object) editor->SetText(named->GetAlias());
}
