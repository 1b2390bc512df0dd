#include "ShiftDesk/services/QORMvWarningFixTPanel.h"

#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"
#include "system/settings.h"

QOR_REGISTER(QORMvWarningFixTPanel, Implementation, "MoveUI")

QORMvWarningFixTPanel::QORMvWarningFixTPanel(const QORString& name, const char* howItMoves)
    : QORFrmDialog(qor::MainWindow(), name, 0x40600 | WithOK) {
  AddResourcePath("QORMvWarningFixTPanel", "QORMvWarningFixTPanel");
  SetDefaultOrientation(0);
  (new QORDlgLabel(this, "MvFixTLabel1"))->SetCell({0, 0});
  auto* advice = new QORDlgLabel(this, "MvFixTLabel2");
  advice->SetTitle(GetResourceFromKey(howItMoves));
  advice->SetCell({1, 0});
  mute = new QORDlgCheckButton(this, "MuteWarning");
  mute->SetCell({2, 0});
  for (QORNotification* end : {GetOKNotification(), GetWindowCloseNotification()})
    AddAnalyseNotificationCB(this, end, &QORMvWarningFixTPanel::OnEnd);
}

// Closing the window is as good as OK.
void QORMvWarningFixTPanel::OnEnd(QORCommand*, QORNotification*, void*) {
  int warn = 0;
  auto* settings = QORSettingRepository::GetRepository("Assembly");
  if (mute->IsOn() && settings->WriteSetting("WarningWhenMovingFixT", &warn, 1)) settings->SaveRepository();
  if (GetFather() != GetParent()) SendNotification(GetFather(), GetOKNotification());  // a command waits for it
  SetVisibility(Hidden);
}
