#pragma once
// Warns that a component is fixed. People can ask not to be warned again.
#include "panels/QORDlgCheckButton.h"
#include "panels/QORFrmDialog.h"

class QORMvWarningFixTPanel : public QORFrmDialog {
  QOR_CLASS(QORMvWarningFixTPanel, QORFrmDialog)
  static constexpr bool CreatedByName = false;
  // How people move it all the same, by the keys of the texts that tell it.
  static constexpr char ByTick[] = "ByTick", SelectedAgain[] = "SelectedAgain", Anyway[] = "Anyway";
  QORMvWarningFixTPanel(const QORString& name, const char* howItMoves);

 private:
  void OnEnd(QORCommand*, QORNotification*, void*);
  QORDlgCheckButton* mute;
};
