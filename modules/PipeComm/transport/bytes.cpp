#include "PipeComm/transport/bytes.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <utility>

#include "PipeComm/traces.h"
#include "system/sockets.h"

namespace qor::xco {
using sockets::When;

int gucsel(int socket, int seconds) {
  bool failed = false;
  if (sockets::Wait({socket}, sockets::For::Reading, seconds, &failed).empty()) return failed ? -1 : NothingCame;
  int waiting = sockets::BytesWaiting(socket);
  if (waiting < 0) std::fprintf(stderr, "gucexec -> ioctl() %d\n", errno);
  return waiting;
}

int attsel(int socket, int seconds) {
  bool failed = false;
  sockets::Wait({socket}, sockets::For::Writing, seconds, &failed);
  if (failed) SystemErrorAlways("attsel -> select()");
  return failed ? -1 : 0;
}

int gucrcvall(int socket, char* buffer, int count) {
  constexpr int Progress = 4096;  // bytes that earn the peer new time, so that dripping ones hold nobody up
  QORTimer stalled;
  for (long leftAtStart = long(count) + Progress; count > 0;) {
    long received = sockets::Receive(socket, buffer, count, When::AtOnce);
    if (received == 0) return PeerClosed;
    if (received < 0) {
      if (errno != EAGAIN) return errno;
      if (leftAtStart - count >= Progress) {
        stalled.Start();
        leftAtStart = count;
      }
      int seconds = patience.piece - int(stalled.GetElapsedTime() / 1000);
      if (sockets::Wait({socket}, sockets::For::Reading, std::max(seconds, 0)).empty()) return ETIMEDOUT;
      continue;
    }
    count -= int(received);
    if (buffer) buffer += received;
  }
  return 0;
}

// Takes bytes off the front; answers the parts that have some left.
static std::span<std::string_view> Advance(std::span<std::string_view> parts, std::size_t count) {
  for (; !parts.empty(); parts = parts.subspan(1)) {
    std::size_t taken = std::min(count, parts.front().size());
    parts.front().remove_prefix(taken);
    count -= taken;
    if (!parts.front().empty()) break;
  }
  return parts;
}

int gucsndall(int socket, std::span<std::string_view> parts, int seconds) {
  parts = Advance(parts, 0);
  if (parts.empty()) return NothingToSend;
  for (bool waited = false; !parts.empty();) {
    long sent = sockets::Send(socket, parts, seconds == Forever ? When::Patiently : When::AtOnce);
    if (sent == 0) return PeerClosed;
    if (sent > 0) {
      parts = Advance(parts, sent);
      waited = false;
      continue;
    }
    if (errno != EAGAIN) return errno;
    if (std::exchange(waited, true) && seconds != Forever) return ETIMEDOUT;
    if (attsel(socket, seconds) != 0) return -1;
  }
  return 0;
}
}  // namespace qor::xco
