#include "PartDesk/states/QORPrtCreateCmd.h"

#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"

// Their changes are taken back as soon as this is told.
static int TraceUndo(const char* command, QORNotification* ending) {
  auto* how = dynamic_cast<QORStateCancelNotification*>(ending);
  if (how && how->GetCancelType() == QORCommandCancelled)
    commandTrace("*********** ", command, " ->on lance l'undo **********");
  return 0;
}

QORPrtCreateCmd::QORPrtCreateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORStateCommand(name, behavior, mode) {}

QORPrtCreateCmd::QORPrtCreateCmd(QORCommandMode mode) : QORStateCommand(mode) {
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Defining);
}

QORPrtCreateCmd::~QORPrtCreateCmd() { QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal); }

int QORPrtCreateCmd::Cancel(QORCommand*, QORNotification* ending) { return TraceUndo("QORPrtCreateCmd", ending); }

QORPrtEditCmd::QORPrtEditCmd(QORISpecObject_var feature, QORStateCommand* edition)
    : QORStateCommand(QORCommandMode(0)), feature(feature), edition(edition) {
  SetRepeatMode(0);
  QORMMUIServices::EmptySO();
}

int QORPrtEditCmd::Cancel(QORCommand*, QORNotification* ending) { return TraceUndo("QORPrtEditCmd", ending); }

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
