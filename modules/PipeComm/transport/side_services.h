#pragma once
// Services of the lowest layer for programs that work on it directly. The library itself uses none of them.
#include <array>
#include <list>
#include <string>

namespace qor::xco {
// Starts the directory server and asks where it listens; the host comes as 256 bytes padded with blanks. 0 told, 2 it
// could not be asked, 3 the one of an earlier call still runs and nothing is told.
int FindDirectoryServer(char* host, int& port);

struct OpenConnection {
  int handle, socket;
  std::string host;
  int port;
};

// Connects to the host, whose name ends at a blank, and appends the connection to the list. 0 done, 4 no connection.
int AddOpenConnection(const char* host, int port, int& socket);

struct Remembered {
  std::list<OpenConnection> connections;
  int value = 0;
  std::array<int, 2> pair{};
};

Remembered& GetRemembered();

// Reports to a monitor. Nothing here connects one, so both answer -1.
int ReportData(const std::array<int, 6>& heading, std::string_view data);
int ReportText(std::string_view text);
}  // namespace qor::xco
