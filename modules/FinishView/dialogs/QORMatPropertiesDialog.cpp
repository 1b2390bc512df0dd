#include "FinishView/dialogs/QORMatPropertiesDialog.h"

#include "FinishView/dialogs/QORMatPropertiesFrame.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "system/catalogs.h"

QOR_REGISTER(QORMatPropertiesDialog, Implementation, "MaterialUI")

static QORUnicodeString Text(const char* key) {
  return QORMsgCatalog::BuildMessage("Properties_msg", (std::string("QORPropertyDialog.") + key).c_str());
}

QORMatPropertiesDialog::QORMatPropertiesDialog(QORDialog* parent, const QORString& name, unsigned long style)
    : QORFrmDialog(parent, name, style) {
  SetTitle(Text("Title"));
  SetDefaultButton(0);
  auto* selection = new QORDlgFrame(this, "selectionFrame", 0x80000);
  selection->SetCell({0, 0, 1, 1, QORDlgCell::Across});
  auto* label = new QORDlgLabel(selection, "nameLabel");
  label->SetTitle(Text("LabelTitle"));
  label->SetCell({0, 0, 1, 1, QORDlgCell::Left});
  selectionEditor = new QORDlgEditor(selection, "selectionEditor", QORDlgEditor::ReadOnly);
  selectionEditor->SetSensitivity(Insensitive);
  selectionEditor->SetCell({0, 1, 1, 1, QORDlgCell::Across});
  selection->SetColumnResizable(1);
  properties = new QORMatPropertiesFrame(this, "propertiesFrame", 0xC0000);
  properties->SetCell({1, 0, 1, 1, QORDlgCell::Whole});
  SetRowResizable(1);
  SetColumnResizable(0);
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMatPropertiesDialog::OKCB);
  AddAnalyseNotificationCB(this, GetApplyNotification(), &QORMatPropertiesDialog::ApplyCB);
  AddAnalyseNotificationCB(this, GetCancelNotification(), &QORMatPropertiesDialog::CancelCB);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &QORMatPropertiesDialog::CancelCB);
}

void QORMatPropertiesDialog::SetSelection(const QORPathElement_var& path, int mode) {
  if (!path) return;
  QORISpecObject_var named = qor::Take(path->SearchObject(QORISpecObject::ClassName()));
  if (named) selectionEditor->SetText(named->GetDisplayName());
  properties->SetSelection(path, mode);
}

// Whoever opened the dialog hears the same and destroys it.
void QORMatPropertiesDialog::OKCB(QORCommand*, QORNotification* notification, void*) {
  properties->Commit();
  SendNotification(GetFather(), notification);
}

void QORMatPropertiesDialog::ApplyCB(QORCommand*, QORNotification*, void*) {
  GetCancelButton()->SetTitle(Text("CloseButton"));
  properties->Commit();
}

void QORMatPropertiesDialog::CancelCB(QORCommand*, QORNotification* notification, void*) {
  properties->Cancel();
  SendNotification(GetFather(), notification);
}
