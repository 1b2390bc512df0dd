#include "PipeComm/registry/library.h"

#include <utility>

#include "PipeComm/directory/calling.h"
#include "PipeComm/events/Event.h"
#include "PipeComm/events/event_window.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/traces.h"

namespace qor::xco {
void Initialise() {
  static bool done = false;
  if (std::exchange(done, true)) return;
  StartTraces();
  if (Pass pass; pass.IsOpen()) fcoclnr(1);
}

// A client makes itself known by name to the server that accepted it. It cannot pose as one whom the library trusts.
static void TakeAlias(int* reason, const char*, const char*, std::intptr_t) {
  char alias[Name::Size];
  int length = 0;
  if (*reason != XcoMessage || zcorea(alias, length) != 0) return;
  if (alias != ParentName && alias != DirectoryName) xco_alias(Event::Current().link, alias);
}

int zcoini(int* mode) {
  Initialise();
  SetCallback("XC0ALIAS", TakeAlias, 0);
  if (mode && *mode != 0) {
    zco_win_init(*mode == 1 ? nullptr : mode);
    xco_activ_cont();
  }
  int where = 0;
  return zcocall(ParentName, XcoGlobal, where) == 0 ? 1 : 2;
}

void DumpTable(int kind) {
  static constexpr const char* titles[] = {"interlocutors", "index table", "message queue"};  // the last two stay empty
  if (kind < XcoInterlocutors || kind > XcoMessageQueue) return;
  Trace("[%5d]xco_dump : %s\n", ProcessNumber(), titles[kind - 1]);
  if (kind != XcoInterlocutors) return;
  for (const Link& link : Interlocutors())
    Trace("[%5d]  %.8s role %.8s kind %d self %d socket %d pending %d\n", ProcessNumber(), link->peer.Text(),
          link->role.Text(), link->kind, link->self, link->socket, link->pending);
}
}  // namespace qor::xco
