#include "commands/history/all_or_nothing.h"

#include "commands/dialogs/QORCommandStack.h"
#include "commands/history/turn.h"
#include "system/errors.h"

QORError* qor::AllOrNothing(const std::function<void()>& work) {
  QORHistory& history = CurrentCommands().GetHistory();
  QORHistory::KeepOpen();
  QORHistory::Transactions before = history.Take();
  QORError* error = Guard(work);
  if (error) history.TakeBack(history.Take());
  history.GiveBack(before);
  return error;
}
