#include "PipeComm/transport/Lookahead.h"

#include <algorithm>
#include <cerrno>
#include <utility>

#include "PipeComm/transport/bytes.h"
#include "system/sockets.h"

namespace qor::xco {
int Lookahead::Waiting(int socket, int seconds) {
  using sockets::When;
  if (read < seen) return seen - read;
  long found = sockets::Peek(socket, bytes, sizeof bytes, seconds == Forever ? When::Patiently : When::AtOnce);
  if (found < 0 && errno == EAGAIN) {
    if (int waiting = gucsel(socket, seconds); waiting < 0) return waiting;
    found = sockets::Peek(socket, bytes, sizeof bytes, When::AtOnce);
  }
  if (found >= 0) return seen = int(found);
  if (errno == EAGAIN) return NothingCame;
  return errno == EBADF || errno == ENOTSOCK ? -1 : 0;  // all else ends a connection
}

int Lookahead::Read(int socket, char* buffer, int count) {
  int known = std::min(count, seen - read);
  if (buffer) buffer = std::copy_n(bytes + read, known, buffer);
  read += known;
  if (read < seen) return 0;
  int status = Settle(socket);
  return status ? status : gucrcvall(socket, buffer, count - known);
}

int Lookahead::Settle(int socket) {
  seen = 0;
  return gucrcvall(socket, nullptr, std::exchange(read, 0));
}
}  // namespace qor::xco
