#pragma once
// Warns that a component is fixed. People can ask not to be warned again.
#include "panels/QORDlgCheckButton.h"
#include "panels/QORFrmDialog.h"

class QORMvWarningFixTPanel : public QORFrmDialog {
  QOR_CLASS(QORMvWarningFixTPanel, QORFrmDialog)
  static constexpr bool CreatedByName = false;
  explicit QORMvWarningFixTPanel(const QORString& name);

 private:
  void OnEnd(QORCommand*, QORNotification*, void*);
  QORDlgCheckButton* mute;
};
