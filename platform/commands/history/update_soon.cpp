#include "commands/history/update_soon.h"

#include "commands/history/turn.h"

bool qor::UpdateAtOnce() {
  static QORString automatic = "AutoUpdate";
  const CommandFactory update = FindCommandFactory("QORPrtUpdateCom");
  if (update) update(&automatic);
  return bool(update);
}

void qor::UpdateSoon() { Turn::Get().Soon(UpdateAtOnce); }
