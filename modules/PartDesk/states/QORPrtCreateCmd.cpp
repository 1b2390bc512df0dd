#include "PartDesk/states/QORPrtCreateCmd.h"

#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"

static bool IsCancelled(QORNotification* notification) {
  auto* cancelled = dynamic_cast<QORStateCancelNotification*>(notification);
  return cancelled && cancelled->GetCancelType() == QORCommandCancelled;
}

QORPrtCreateCmd::QORPrtCreateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORStateCommand(name, behavior, mode) {}

QORPrtCreateCmd::QORPrtCreateCmd(QORCommandMode mode) : QORStateCommand(mode) {
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Defining);
}

QORPrtCreateCmd::~QORPrtCreateCmd() { QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal); }

int QORPrtCreateCmd::Cancel(QORCommand*, QORNotification* notification) {
  if (!IsCancelled(notification)) return 0;
  commandTrace("*********** QORPrtCreateCmd ->on lance l'undo **********");
  ExecuteUndoAtEnd();
  return 0;
}

QORPrtEditCmd::QORPrtEditCmd(QORISpecObject_var feature, QORStateCommand* edition)
    : QORStateCommand(QORCommandMode(0)), feature(feature), edition(edition) {
  SetRepeatMode(0);
  QORMMUIServices::EmptySO();
}

int QORPrtEditCmd::Cancel(QORCommand*, QORNotification* notification) {
  if (!IsCancelled(notification)) return 0;
  commandTrace("*********** QORPrtEditCmd ->on lance l'undo **********");
  ExecuteUndoAtEnd();
  return 0;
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
