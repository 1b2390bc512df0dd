#include "PartDesk/states/QORPrtCreateCmd.h"

#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"

QORPrtCreateCmd::QORPrtCreateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORStateCommand(name, behavior, mode) {}

QORPrtCreateCmd::QORPrtCreateCmd(QORCommandMode mode) : QORStateCommand(mode) {
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Defining);
}

QORPrtCreateCmd::~QORPrtCreateCmd() { QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal); }

QORPrtEditCmd::QORPrtEditCmd(QORISpecObject_var feature, QORStateCommand* edition)
    : QORStateCommand(QORCommandMode(0)), feature(feature), edition(edition) {
  SetRepeatMode(0);
  QORMMUIServices::EmptySO();
}

void QORPrtEditCmd::BuildGraph() {
  QORDialogState* modifies = GetInitialState("ModifState");
  modifies->AddDialogAgent(edition);
  AddTransition(modifies, GetCancelState(), Condition(&QORPrtEditCmd::CondCancel));
  AddTransition(modifies, nullptr, IsOutputSetCondition(edition));
}

unsigned char QORPrtEditCmd::CondCancel(void*) {
  auto* ended = dynamic_cast<QORStateAgentEndNotification*>(GetLastNotification());
  return ended && ended->GetEndType() == QORCommandCancelled;
}
