#include "commands/history/all_or_nothing.h"

#include "commands/dialogs/QORCommandStack.h"
#include "commands/history/turn.h"
#include "system/errors.h"

QORError* qor::AllOrNothing(const std::function<void()>& work) {
  return DoneOrNothing([&] {
    work();
    return true;
  });
}

QORError* qor::DoneOrNothing(const std::function<bool()>& work) {
  QORHistory& history = CurrentCommands().GetHistory();
  QORHistory::KeepOpen();
  QORHistory::Transactions before = history.Take();
  bool isDone = false;
  QORError* error = Guard([&] { isDone = work(); });
  if (!isDone) history.TakeBack(history.Take());
  history.GiveBack(before);
  return error;
}
