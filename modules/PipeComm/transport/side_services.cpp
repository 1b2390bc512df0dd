#include "PipeComm/transport/side_services.h"

#include <cstring>

#include "PipeComm/BigEndian.h"
#include "PipeComm/Name.h"
#include "PipeComm/transport/connections.h"
#include "PipeComm/transport/programs.h"

namespace qor::xco {
static constexpr int HostSize = 256;

static std::string HostIn(const char* field) {
  std::string_view text = TextIn(field, HostSize);
  return std::string(text.substr(0, text.find(' ')));
}

int FindDirectoryServer(char* host, int& port) {
  constexpr int seconds = 30;

  static struct {
    char host[300];
    int port;
  } place{};

  if (place.port && gucclo(gucopr(HostIn(place.host), place.port)) == 0) return 3;
  int server = gucexec({"QK9DSR", {"QK9DSR"}}, seconds);
  bool told = gucrcvln(server, seconds) == sizeof place && gucrcvdt(server, reinterpret_cast<char*>(&place)) == 0;
  gucclo(server);
  if (!told) {
    place.port = 0;
    return 2;
  }
  std::memset(host, ' ', HostSize);
  TextIn(place.host, HostSize).copy(host, HostSize);
  port = place.port;
  return 0;
}

Remembered& GetRemembered() {
  static auto* remembered = new Remembered;
  return *remembered;
}

int AddOpenConnection(const char* host, int port, int& socket) {
  int handle = gucopr(HostIn(host), port);
  if (handle < 0) return 4;
  socket = gucsock(handle);
  GetRemembered().connections.push_back({handle, socket, HostIn(host), port});
  return 0;
}

static constexpr int Monitor = 0;  // no connection

int ReportData(const std::array<int, 6>& heading, std::string_view data) {
  return gucsnd(Monitor, {BytesOf(heading), data});
}

int ReportText(std::string_view text) {
  std::string piece = "*msg*" + std::string(text);
  piece.resize(256);
  return gucsnd(Monitor, {piece});
}
}  // namespace qor::xco
