#include "commands/history/all_or_nothing.h"

#include "commands/history/QORHistory.h"
#include "features/journal/Journal.h"
#include "system/errors.h"

QORError* qor::AllOrNothing(const std::function<void()>& work) {
  QORHistory::KeepOpen();
  return features::Journal::Get().AllOrNothing(work);
}

QORError* qor::DoneOrNothing(const std::function<bool()>& work) {
  bool isRefused = false;
  QORError* error = AllOrNothing([&] {
    isRefused = !work();
    if (isRefused) Raise(new QORInputError);
  });
  if (!isRefused) return error;
  Flush(error);
  return nullptr;
}
