#include "system/sockets.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>

namespace qor::sockets {
static sockaddr_in Place(std::uint32_t address, int port) {
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_port = htons(std::uint16_t(port));
  place.sin_addr.s_addr = address;
  return place;
}

static sockaddr* Plain(sockaddr_in& place) { return reinterpret_cast<sockaddr*>(&place); }

template <class Call>
static auto Uninterrupted(Call call) {
  for (;;)
    if (auto result = call(); result >= 0 || errno != EINTR) return result;
}

int Open() { return socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0); }

int Close(int socket) { return close(socket); }

int ReuseAddress(int socket) {
  int on = 1;
  return setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
}

int SendAtOnce(int socket) {
  int on = 1;
  return setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

int Bind(int socket, int port, std::uint32_t address) {
  sockaddr_in place = Place(address, port);
  return bind(socket, Plain(place), sizeof place);
}

// Without a descriptor a caller cannot even be turned away, and the listening socket would be readable for ever.
static int spare = -1;

int Listen(int socket, int waiting) {
  if (spare < 0) spare = Open();
  return listen(socket, waiting);
}

int BoundPort(int socket) {
  sockaddr_in place{};
  socklen_t size = sizeof place;
  return getsockname(socket, Plain(place), &size) == 0 ? ntohs(place.sin_port) : -1;
}

int Accept(int socket) {
  auto accept = [&] { return Uninterrupted([&] { return accept4(socket, nullptr, nullptr, SOCK_CLOEXEC); }); };
  int accepted = accept(), reason = errno;
  if (accepted >= 0 || (reason != EMFILE && reason != ENFILE) || Wait({socket}, For::Reading, 0).empty())
    return accepted;
  close(spare);
  close(accept());
  spare = Open();
  errno = reason;
  return -1;
}

int Connect(int socket, std::uint32_t address, int port) {
  sockaddr_in place = Place(address, port);
  return Uninterrupted([&] { return connect(socket, Plain(place), sizeof place); });
}

bool IsOnlyForThisHost(std::uint32_t address) { return ntohl(address) >> 24 == IN_LOOPBACKNET; }

std::uint32_t OwnAddress(int socket) {
  sockaddr_in place{};
  socklen_t size = sizeof place;
  return getsockname(socket, Plain(place), &size) == 0 ? place.sin_addr.s_addr : 0;
}

bool IsFromThisHost(int socket) {
  std::uint32_t own = OwnAddress(socket);
  if (!own) return false;
  if (IsOnlyForThisHost(own)) return true;  // a peer that has gone has no address any more
  sockaddr_in other{};
  socklen_t size = sizeof other;
  if (getpeername(socket, Plain(other), &size) != 0) return false;
  return IsOnlyForThisHost(other.sin_addr.s_addr) || other.sin_addr.s_addr == own;
}

bool AreEnds(int socket, int other) {
  auto leadsTo = [](int from, int to) {
    sockaddr_in far{}, near{};
    socklen_t size = sizeof far;
    return getpeername(from, Plain(far), &size) == 0 && getsockname(to, Plain(near), &size) == 0 &&
           far.sin_port == near.sin_port && far.sin_addr.s_addr == near.sin_addr.s_addr;
  };
  return leadsTo(socket, other) && leadsTo(other, socket);
}

int Shutdown(int socket) { return shutdown(socket, SHUT_RDWR); }

static int Flags(When when) { return when == When::AtOnce ? MSG_DONTWAIT : 0; }

long Send(int socket, const void* data, std::size_t size) {
  return Uninterrupted([&] { return send(socket, data, size, MSG_NOSIGNAL); });
}

long Send(int socket, std::span<const std::string_view> parts, When when) {
  iovec vectors[MostParts];
  msghdr message{};
  message.msg_iov = vectors;
  for (std::string_view part : parts.first(std::min(parts.size(), MostParts)))
    vectors[message.msg_iovlen++] = {const_cast<char*>(part.data()), part.size()};
  return Uninterrupted([&] { return sendmsg(socket, &message, MSG_NOSIGNAL | Flags(when)); });
}

long Receive(int socket, void* data, std::size_t size, When when) {
  static char dropped[1 << 16];  // never written, but checkers of memory want a place
  if (data) return Uninterrupted([&] { return recv(socket, data, size, Flags(when)); });
  return Uninterrupted([&] { return recv(socket, dropped, std::min(size, sizeof dropped), MSG_TRUNC | Flags(when)); });
}

long Peek(int socket, void* data, std::size_t size, When when) {
  return Uninterrupted([&] { return recv(socket, data, size, MSG_PEEK | Flags(when)); });
}

int BytesWaiting(int socket) {
  int count = 0;
  return ioctl(socket, FIONREAD, &count) == 0 ? count : errno == EINVAL ? 0 : -1;  // a listening socket has none
}

int FindHost(const char* name, std::uint32_t* address) {
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_family = AF_INET;
  wanted.ai_socktype = SOCK_STREAM;
  if (getaddrinfo(name, nullptr, &wanted, &found) != 0) return -1;
  *address = reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr.s_addr;
  freeaddrinfo(found);
  return 0;
}

int HostName(char* name, std::size_t size) { return gethostname(name, size); }

int ServicePort(const char* service, const char* protocol) {
  servent* found = getservbyname(service, protocol);
  return found ? ntohs(std::uint16_t(found->s_port)) : -1;
}

std::vector<int> Wait(const std::vector<int>& sockets, For what, int seconds, bool* failed) {
  using Clock = std::chrono::steady_clock;
  std::vector<pollfd> polled;
  for (int socket : sockets) polled.push_back({socket, short(what == For::Reading ? POLLIN : POLLOUT), 0});
  auto end = Clock::now() + std::chrono::seconds(std::max(seconds, 0));
  int count;
  do {  // a signal does not make the wait longer
    auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
    count = poll(polled.data(), polled.size(), seconds < 0 ? -1 : int(std::max<long>(left, 0)));
  } while (count < 0 && errno == EINTR);
  std::vector<int> ready;
  for (const pollfd& one : polled)
    if (one.revents) ready.push_back(one.fd);
  if (failed) *failed = count < 0;
  return count > 0 ? ready : std::vector<int>();
}
}  // namespace qor::sockets
