// Makes the selected body the main body of its part.
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/workshops/factory.h"

class QORMMUISetMainTool : public QORCommand {
 public:
  QORMMUISetMainTool() : QORCommand(nullptr, "QORMMUISetMainTool", QORCommandExclusive) {}

  int Activate(QORCommand*, QORNotification*) override {
    RequestDelayedDestruction();
    QORIBasicTool_var body = QORMMUICSOAnalyse::CSOSearch(QORIBasicTool::ClassId());
    QORIPrtManagement_var part = QORMMUIServices(body).Part();
    if (!part) return 0;
    part->SetMainTool(body);
    UpdateAfterChange(nullptr);
    return 0;
  }
};
QOR_COMMAND(QORMMUISetMainTool)
