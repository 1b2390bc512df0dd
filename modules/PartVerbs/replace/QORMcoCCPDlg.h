#pragma once
// Base of the dialogs in which elements get another one in their place.
#include "panels/QORFrmDialog.h"

class QORMcoReplaceFrame;

class QORMcoCCPDlg : public QORFrmDialog {
 public:
  QORMcoCCPDlg(QORDialog* parent, const QORString& name, unsigned long style) : QORFrmDialog(parent, name, style) {}

  virtual QORMcoReplaceFrame* GetReplaceFrame() = 0;  // may be null
};
