#include "BondDesk/services/dialog_reports.h"

#include "BondDesk/traces.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

void qor::TraceDialog(const QORCommand& command, const char* operation, const char* text) {
  if (!DialogTrace().IsActive()) return;
  std::string line = std::string(command.GetName().Characters()) + "::" + operation + (*text ? ": " : "") + text + "\n";
  DialogTrace().Put(line.c_str());
}

int qor::ShowConstraintFailure(QORCommand& command, const std::string& cause, const std::string& title) {
  if (!MainWindow()) return 0;
  return ShowBox(
      command.GetName() + "_ErrorMessage", 0x10100000,
      QORMsgCatalog::BuildMessage("BondDesk", ("BondDesk.ConstraintPanel." + cause + ".Message").c_str()),
      QORMsgCatalog::BuildMessage("QORDYSHeaderWithCSO", ("QORDYSHeaderWithCSO." + title + ".Title").c_str()),
      &command);
}
