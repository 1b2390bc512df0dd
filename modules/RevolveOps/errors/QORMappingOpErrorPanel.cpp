#include "RevolveOps/errors/QORMappingOpErrorPanel.h"

#include "commands/frame/QORApplicationFrame.h"

QOR_REGISTER(QORMappingOpErrorPanel, Implementation, "MappingOperators")

static QORDialog* MainWindow() {
  auto* frame = QORApplicationFrame::GetFrame();
  return frame ? frame->GetMainWindow() : nullptr;
}

QORMappingOpErrorPanel::QORMappingOpErrorPanel() : QORFrmNotify(MainWindow(), "QORMapErrorPanel", 0x8100200) {
  SetTitle(GetResourceFromKey("MappingOpErrorPanel.Title", "Develop Messages"));
  SetVisibility(Hidden);
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMappingOpErrorPanel::PushOK);
}

void QORMappingOpErrorPanel::PushOK(QORCommand*, QORNotification*, void*) { SetVisibility(Hidden); }

const char* QORMappingOpErrorPanel::GetResourceFilename(int level) {
  return level ? QORFrmNotify::GetResourceFilename(level - 1) : "QORMappingOpErrorPanel";
}
