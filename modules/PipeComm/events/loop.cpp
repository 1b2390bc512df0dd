#include "PipeComm/events/loop.h"

#include <cerrno>
#include <cstdlib>
#include <deque>
#include <utility>

#include "PipeComm/events/dispatch.h"
#include "PipeComm/traces.h"

namespace qor::xco {
enum { NoEvent = -1, CannotWait = -2 };

// All that were ready together take their turn before any gets a second one.
static std::deque<int>& ReadySockets() {
  static auto* ready = new std::deque<int>;
  return *ready;
}

static int chosen = NoEvent;

static bool IsFree(const Link& link) { return !link->ending && !link->IsReserved(); }

static std::vector<int> Handles() {
  std::vector<int> handles;
  for (const Link& link : Interlocutors())
    if (IsFree(link)) handles.push_back(link->handle);
  for (const Server& server : Servers()) handles.push_back(server.handle);
  return handles;
}

static int SocketOf(int handle) { return gucsock(handle) >= 0 ? gucsock(handle) : gucpsock(handle); }

static int Choose(int seconds) {
  if (ReadySockets().empty()) {
    std::vector<int> handles = Handles();
    // Without sockets and a limit it would wait for ever.
    if (handles.empty() && seconds < 0) {
      errno = EINVAL;
      return CannotWait;
    }
    if (int count = gucatt(handles, seconds); count < 0) return count == -3 ? NoEvent : CannotWait;
    for (int handle : handles) ReadySockets().push_back(SocketOf(handle));
  }
  chosen = ReadySockets().front();
  ReadySockets().pop_front();
  return chosen;
}

int zconext(int seconds) { return std::max<int>(Choose(seconds), NoEvent); }

int zcodis() {
  int socket = std::exchange(chosen, NoEvent);
  if (Link link = InterlocutorOn(socket)) return IsFree(link) ? xcobak(link) : NothingToTreat;
  auto server = std::ranges::find(Servers(), socket, &Server::socket);
  if (server == Servers().end()) return NothingToTreat;
  xcosrv(*server);
  return Treated;
}

static void TraceFailedWait() {
  static constexpr StatusText texts[] = {{EINVAL, "[%d]zcoloop: timeout value invalid\n"},
                                         {EBADF, "[%d]zcoloop: one file descriptor is not a socket\n"},
                                         {ENETDOWN, "[%d]zcoloop: network subsystem has failed\n"},
                                         {EINPROGRESS, "[%d]zcoloop: a blocking socket operation is in progress\n"}};
  for (const auto& [error, text] : texts)
    if (error == errno) Trace(text, ProcessNumber());
}

// With the limit 0 it waits once, and treats all that is ready then.
int zcoloop(int seconds, int limit) {
  int treated = 0;
  while (limit <= 0 || treated < limit) {
    int event = Choose(limit == 0 && treated > 0 ? 0 : seconds);
    if (event == CannotWait) {
      TraceFailedWait();
      return -1;
    }
    if (event == NoEvent) break;
    if (zcodis() != NothingToTreat) ++treated;
  }
  return treated;
}

fd_set* xco_find_fdes(int& highest) {
  highest = -1;
  auto* set = static_cast<fd_set*>(std::calloc(1, sizeof(fd_set)));
  for (int handle : Handles())
    if (int socket = SocketOf(handle); set && socket < FD_SETSIZE) {
      FD_SET(socket, set);
      highest = std::max(highest, socket);
    }
  return set;
}
}  // namespace qor::xco
