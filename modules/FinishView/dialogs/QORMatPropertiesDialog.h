#pragma once
// The properties of a material: its name above, and a tab for each page that the frame has for it.
#include "panels/QORFrmDialog.h"

class QORDlgEditor;
class QORMatPropertiesFrame;
QOR_DECLARE(QORPathElement)

class QORMatPropertiesDialog : public QORFrmDialog {
  QOR_CLASS(QORMatPropertiesDialog, QORFrmDialog)
  static constexpr bool CreatedByName = false;

  QORMatPropertiesDialog(QORDialog* parent, const QORString& name, unsigned long style);
  void SetSelection(const QORPathElement_var& path, int mode);

 private:
  void OKCB(QORCommand*, QORNotification*, void*);
  void ApplyCB(QORCommand*, QORNotification*, void*);
  void CancelCB(QORCommand*, QORNotification*, void*);

  QORDlgEditor* selectionEditor;
  QORMatPropertiesFrame* properties;
};
