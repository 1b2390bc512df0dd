#include "PartDesk/services/QORMMUINotify.h"

#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/errors.h"

constexpr unsigned long blocking = 0x00100200;

QORMMUINotify::QORMMUINotify(QORError* error) : QORDlgNotify(qor::MainWindow(), "MMUIErrorNotify", Error | blocking) {
  DisplayBlocked(error->GetNLSMessage(), QORMsgCatalog::BuildMessage("QORMMUINotify", "TitleError"));
  RequestDelayedDestruction();
}

QORMMUINotify::QORMMUINotify(const QORUnicodeString& message, const QORUnicodeString& title, unsigned long style)
    : QORDlgNotify(qor::MainWindow(), "MMUIInfoNotify", style | blocking) {
  DisplayBlocked(message, title);
  RequestDelayedDestruction();
}
