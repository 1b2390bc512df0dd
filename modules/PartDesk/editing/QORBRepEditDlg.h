#pragma once
// Shows which element will take the place of the edited one.
#include "panels/QORDlgEditor.h"
#include "panels/QORFrmDialog.h"

class QORMuiSelectionEditor : public QORDlgEditor {
 public:
  explicit QORMuiSelectionEditor(QORDialog* parent, const QORString& name);
};

class QORBRepEditDlg : public QORFrmDialog {
 public:
  explicit QORBRepEditDlg(const QORBaseUnknown_var& element);
  void SetSelection(const QORBaseUnknown_var& object);

 private:
  void BuildDialog();
  QORMuiSelectionEditor* editor = nullptr;
};
