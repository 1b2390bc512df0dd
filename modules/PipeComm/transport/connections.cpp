#include "PipeComm/transport/connections.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <unordered_map>
#include <utility>

#include "PipeComm/BigEndian.h"
#include "PipeComm/traces.h"
#include "system/environment.h"
#include "system/sockets.h"

namespace qor::xco {
// Callers that find the queue full lose their greeting, so it is as long as the system allows.
static constexpr int MostCallers = 4096;

static int parentConnection = 0;

static auto& Descriptors() {
  static auto* descriptors = new std::unordered_map<int, gucdesc>;
  return *descriptors;
}

const std::string& HostName() {
  static const auto* host = [] {
    char name[256] = "";
    sockets::HostName(name, sizeof name - 1);
    return new std::string(name);
  }();
  return *host;
}

int AddDescriptor(gucdesc descriptor) {
  static int last = 0;
  descriptor.adr = ++last;
  if (!descriptor.pid) descriptor.pid = ProcessNumber();
  if (descriptor.socket >= 0) sockets::SendAtOnce(descriptor.socket);
  Descriptors().emplace(last, descriptor);
  return last;
}

gucdesc* FindDescriptor(int handle) {
  auto found = Descriptors().find(handle);
  if (found == Descriptors().end()) return nullptr;
  if (TellsSystemErrors()) gucdmp(found->second);
  return &found->second;
}

static int SocketOf(const gucdesc& descriptor) { return descriptor.socket >= 0 ? descriptor.socket : descriptor.psock; }

// ---- listening and connecting

static int GiveUp(int socket, const char* what, int code) {
  SystemError(what);
  if (socket >= 0) sockets::Close(socket);
  return code;
}

int gucxop(int& port, std::string& host) {
  int socket = sockets::Open();
  if (socket < 0) return GiveUp(socket, "gucxop -> socket()", -2);
  if (sockets::ReuseAddress(socket) != 0) return GiveUp(socket, "gucxop -> setsockopt()", -2);
  if (sockets::Bind(socket, port) != 0) return GiveUp(socket, "gucxop -> bind()", -3);
  if (sockets::Listen(socket, MostCallers) != 0) return GiveUp(socket, "gucxop -> listen()", -2);
  int bound = sockets::BoundPort(socket);
  if (bound < 0) return GiveUp(socket, "gucxop -> getsockname()", -2);
  port = bound;
  host = HostName();
  return AddDescriptor({.psock = socket, .port = port});
}

// A port beyond 16 bits would lead to somebody else.
static bool Connect(int socket, std::uint32_t address, int port) {
  errno = EINVAL;
  return port <= 65535 && sockets::Connect(socket, address, port) == 0;
}

int gucopr(const std::string& host, int port) {
  std::uint32_t address = sockets::ThisHost;
  if (host != LocalHost && sockets::FindHost(host.c_str(), &address) != 0)
    return GiveUp(-1, "gucopr -> gethostbyname()", -2);
  int socket = sockets::Open();
  if (socket < 0) return GiveUp(socket, "gucopr -> socket()", -2);
  if (port < 0 || !Connect(socket, address, port)) return GiveUp(socket, "gucopr -> connect()", -2);
  return AddDescriptor({.socket = socket, .port = port});
}

// Programs that this one starts must not take its starter for theirs.
static std::optional<long> TakeVariable(const char* name, const char* reset) {
  const char* text = QORGetEnv(name);
  if (!text) return {};
  long value = std::atol(text);
  QORPutEnv(reset);
  return value;
}

int gucport(std::uint32_t& address) {
  auto port = TakeVariable("PERE_PORT", "PERE_PORT=-1"), host = TakeVariable("PERE_ADR", "PERE_ADR=-1");
  if (!port || !host) return GiveUp(-1, "gucport -> getenv()", -1);
  address = std::uint32_t(*host);
  return int(*port);
}

int gucopn() {
  std::uint32_t address = 0;
  int port = gucport(address);
  if (port < 0) return -3;
  int socket = sockets::Open();
  if (socket < 0) return GiveUp(socket, "gucopn -> socket()", -2);
  if (Connect(socket, address, port)) return parentConnection = AddDescriptor({.socket = socket, .port = port});
  std::fprintf(stderr, "gucopn -> connect() %d\n", errno);
  sockets::Close(socket);
  return -2;
}

int ParentConnection() { return parentConnection; }

int gucacc(int listening) {
  gucdesc* listener = FindDescriptor(listening);
  if (!listener) return -1;
  if (listener->socket >= 0) return -2;
  int socket = sockets::Accept(listener->psock);
  return socket < 0 ? -7 : AddDescriptor({.socket = socket, .psock = listener->psock, .port = listener->port});
}

int gucaccd(int awaited) {
  gucdesc* descriptor = FindDescriptor(awaited);
  if (!descriptor) return -1;
  if (descriptor->socket >= 0) return -2;
  descriptor->socket = sockets::Accept(descriptor->psock);
  if (descriptor->socket < 0) {
    SystemErrorAlways("gucaccd -> accept()");
    gucclo(awaited);
    return -7;
  }
  sockets::SendAtOnce(descriptor->socket);
  sockets::Close(std::exchange(descriptor->psock, -1));
  return awaited;
}

int gucclo(int handle) {
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor) return -1;
  descriptor->ahead.Settle(descriptor->socket);
  gucstat(handle);  // collects a program that has ended
  sockets::Close(SocketOf(*descriptor));
  Descriptors().erase(handle);
  return 0;
}

void Break(int handle) {
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor) return;
  descriptor->broken = true;
  descriptor->ldata = 0;
  sockets::Shutdown(descriptor->socket);
}

bool IsBroken(int handle) {
  gucdesc* descriptor = FindDescriptor(handle);
  return !descriptor || descriptor->broken;
}

// ---- waiting

int gucatt(std::vector<int>& handles, int seconds) {
  std::vector<int> watched;
  for (int handle : handles) {
    gucdesc* descriptor = FindDescriptor(handle);
    if (!descriptor) return -1;
    watched.push_back(SocketOf(*descriptor));
  }
  bool failed = false;
  std::vector<int> ready = sockets::Wait(watched, sockets::For::Reading, seconds, &failed);
  if (failed) {
    SystemErrorAlways("gucatt -> select()");
    return -2;
  }
  if (ready.empty()) return -3;
  std::size_t kept = 0;
  for (std::size_t i = 0; kept < ready.size(); ++i)
    if (watched[i] == ready[kept]) handles[kept++] = handles[i];
  handles.resize(kept);
  return int(kept);
}

static int Waiting(gucdesc& descriptor, int seconds) {
  if (descriptor.socket < 0) return gucsel(descriptor.psock, seconds);
  return descriptor.broken ? 0 : descriptor.ahead.Waiting(descriptor.socket, seconds);
}

int Waiting(int handle, int seconds) {
  gucdesc* descriptor = FindDescriptor(handle);
  return descriptor ? Waiting(*descriptor, seconds) : -1;
}

void HandOver(int handle) {
  if (gucdesc* descriptor = FindDescriptor(handle)) descriptor->ahead.Settle(descriptor->socket);
}

// ---- pieces

int gucsnd(int handle, std::initializer_list<std::string_view> pieces, int seconds) {
  constexpr std::size_t MostPieces = 4;
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor || descriptor->broken || pieces.size() > MostPieces) return -1;
  BigEndian lengths[MostPieces];
  std::string_view parts[2 * MostPieces];
  std::size_t count = 0;
  for (std::string_view piece : pieces) {
    if (piece.empty()) return -1;
    parts[2 * count] = BytesOf(lengths[count] = int(piece.size()));
    parts[2 * count++ + 1] = piece;
  }
  int status = gucsndall(descriptor->socket, parts, seconds);
  if (status == 0) return 0;
  // What a peer sent before it closed can still be read. After any other failure half a piece may be on its way.
  if (status != EPIPE && status != ECONNRESET) Break(handle);
  auto failed = std::ranges::find_if_not(parts, &std::string_view::empty) - parts;
  return failed % 2 == 0 ? -2 : -3;
}

int gucrcvln(int handle, int seconds) {
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor) return -1;
  if (descriptor->ldata != 0) return BodyPending;
  if (int waiting = Waiting(*descriptor, seconds); waiting <= 0) return waiting == 0 ? Closed : TimedOut;
  BigEndian length;
  if (descriptor->ahead.Read(descriptor->socket, reinterpret_cast<char*>(&length), sizeof length) != 0 || length < 0)
    return ReceiveFailed;
  return descriptor->ldata = length;
}

int gucrcvdt(int handle, char* buffer) {
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor) return -1;
  if (descriptor->ldata == 0) return -2;
  return descriptor->ahead.Read(descriptor->socket, buffer, std::exchange(descriptor->ldata, 0)) == 0 ? 0 : -3;
}

// ---- state

int gucsock(int handle) {
  gucdesc* descriptor = FindDescriptor(handle);
  return descriptor ? descriptor->socket : -1;
}

int gucpsock(int handle) {
  gucdesc* descriptor = FindDescriptor(handle);
  return descriptor ? descriptor->psock : -1;
}

int gucstat(int handle, int milliseconds) {
  gucdesc* descriptor = FindDescriptor(handle);
  if (!descriptor) return NoDescriptor;
  int& code = descriptor->retcode;
  if (code == gucdesc::Running) code = TakeExitStatus(descriptor->pid, milliseconds).value_or(gucdesc::Running);
  return code == gucdesc::Connection ? NoProgram : code == gucdesc::Running ? StillRunning : code;
}

void gucdmp(const gucdesc& descriptor) {
  std::printf("Dump de la structure [%d]\n", descriptor.adr);
  std::printf("     adr    = [%d]\n", descriptor.adr);
  std::printf("     socket = [%d]\n", descriptor.socket);
  std::printf("     psock  = [%d]\n", descriptor.psock);
  std::printf("     port   = [%d]\n", descriptor.port);
  std::printf("     ldata  = [%d]\n", descriptor.ldata);
  std::printf("     pid    = [%d]\n", descriptor.pid);
  std::printf("     retcode= [%d]\n", descriptor.retcode);
  std::printf("Fin de dump\n");
}
}  // namespace qor::xco
