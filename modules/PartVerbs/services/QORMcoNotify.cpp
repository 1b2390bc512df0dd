#include "PartVerbs/services/QORMcoNotify.h"

#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/errors.h"

constexpr unsigned long alone = 0x00100000, aloneWithButton = 0x00100200;

QORMcoNotify::QORMcoNotify(QORError* error) : QORDlgNotify(qor::MainWindow(), "McoErrorNotify", Error | alone) {
  DisplayBlocked(error->GetNLSMessage(), QORMsgCatalog::BuildMessage("PartVerbs", "PartVerbs.Error"));
  RequestDelayedDestruction();
}

QORMcoNotify::QORMcoNotify(const QORUnicodeString& warning)
    : QORDlgNotify(qor::MainWindow(), "McoWarningNotify", Warning | aloneWithButton) {
  DisplayBlocked(warning, QORMsgCatalog::BuildMessage("PartVerbs", "PartVerbs.Warning"));
  RequestDelayedDestruction();
}
