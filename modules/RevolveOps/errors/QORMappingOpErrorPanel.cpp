#include "RevolveOps/errors/QORMappingOpErrorPanel.h"

#include "panels/main_window.h"

QOR_REGISTER(QORMappingOpErrorPanel, Implementation, "MappingOperators")

QORMappingOpErrorPanel::QORMappingOpErrorPanel() : QORFrmNotify(qor::MainWindow(), "QORMapErrorPanel", 0x8100200) {
  SetTitle(GetResourceFromKey("MappingOpErrorPanel.Title", "Develop Messages"));
  SetVisibility(Hidden);
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMappingOpErrorPanel::PushOK);
}

void QORMappingOpErrorPanel::PushOK(QORCommand*, QORNotification*, void*) { SetVisibility(Hidden); }

const char* QORMappingOpErrorPanel::GetResourceFilename(int level) {
  return level ? QORFrmNotify::GetResourceFilename(level - 1) : "QORMappingOpErrorPanel";
}
