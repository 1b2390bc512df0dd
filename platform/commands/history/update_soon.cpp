#include "commands/history/update_soon.h"

#include "commands/history/turn.h"

void qor::UpdateSoon() {
  Turn::Get().Soon([] {
    static QORString automatic = "AutoUpdate";
    if (CommandFactory update = FindCommandFactory("QORPrtUpdateCom")) update(&automatic);
  });
}
