#include "PipeComm/transport/programs.h"

#include <cerrno>
#include <cstdio>
#include <sstream>

#include "PipeComm/BigEndian.h"
#include "PipeComm/traces.h"
#include "PipeComm/transport/connections.h"
#include "system/environment.h"
#include "system/files.h"
#include "system/sockets.h"

namespace qor::xco {
VariableForChild::VariableForChild(const std::string& name, const std::string& value, const char* afterwardsIfUnset) {
  const char* before = QORGetEnv(name.c_str());
  restoration = name + "=" + (before ? before : afterwardsIfUnset);
  set = QORPutEnv((name + "=" + value).c_str()) == 0;
}

VariableForChild::~VariableForChild() { QORPutEnv(restoration.c_str()); }

// ---- finding the program

static bool IsReadableFile(const std::string& path) {
  return FileSize(path.c_str()) >= 0 && QORFileAccess(path.c_str(), QORFileReadable) == 0;
}

static std::optional<std::string> FindInFolders(const std::string& name, const std::string& folders, char separator) {
  std::istringstream list(folders);
  for (std::string folder; std::getline(list, folder, separator);)
    for (const char* suffix : {"", ".exe"})
      if (std::string path = folder + "/" + name + suffix; !folder.empty() && IsReadableFile(path)) return path;
  return {};
}

std::optional<std::string> gucpath(const std::string& name) {
  if (IsReadableFile(name)) return name;
  const char* variable = QORGetEnv("PATH");
  if (!variable) {
    SystemError("gucexec -> getenv()");
    return std::nullopt;
  }
  std::string folders = variable;
  if (auto found = FindInFolders(name, folders, ';')) return found;
  return FindInFolders(name, folders.substr(0, folders.find(';')), ':');
}

// ---- where programs call back

namespace {
struct Listener {
  int socket = -1, port = 0;
};

// Names the operation in messages. Those of gucexec are shown whatever the switch says.
struct Operation {
  std::string name;

  void Failed(const char* call) const {
    if (name == "gucexec")
      std::fprintf(stderr, "gucexec -> %s() %d\n", call, errno);
    else
      SystemError(name + " -> " + call + "()");
  }
};
}  // namespace

static Listener Listen(const Operation& operation, std::uint32_t address = 0) {
  int socket = sockets::Open(), port = 0;
  const char* failed = socket < 0                                ? "socket"
                       : sockets::Bind(socket, 0, address) != 0  ? "bind"
                       : sockets::Listen(socket, 10) != 0        ? "listen"
                       : (port = sockets::BoundPort(socket)) < 0 ? "getsockname"
                                                                 : nullptr;
  if (!failed) return {socket, port};
  operation.Failed(failed);
  if (socket >= 0) sockets::Close(socket);
  return {};
}

// All starts that wait share one. Whoever is there already came too late for an earlier start.
static Listener ListenerOfProcess(const Operation& operation) {
  static Listener listener;
  if (listener.socket < 0) return listener = Listen(operation);
  for (int late; gucsel(listener.socket, 0) == 0 && (late = sockets::Accept(listener.socket)) >= 0;)
    sockets::Close(late);
  return listener;
}

// Answers the socket.
static int AwaitCall(const Operation& operation, const Listener& listener, int seconds) {
  if (gucsel(listener.socket, seconds) != 0) return -6;
  int socket = sockets::Accept(listener.socket);
  if (socket >= 0) return socket;
  operation.Failed("accept");
  return -7;
}

// ---- on this host

// Answers the process.
static int Spawn(const Operation& operation, const Program& program, int port) {
  VariableForChild portVariable("PERE_PORT", std::to_string(port), "-1");
  VariableForChild addressVariable("PERE_ADR", std::to_string(sockets::ThisHost), "-1");
  if (!portVariable.IsSet() || !addressVariable.IsSet()) {
    SystemError(operation.name + " -> putenv()");
    return -3;
  }
  auto found = gucpath(program.path);
  if (!found) return -4;
  std::string path = NativePath(found->c_str());
  if (path.find('/') == path.npos) path = "./" + path;  // else it would be looked for anew, elsewhere
  std::vector<char*> arguments;
  for (const std::string& argument : program.arguments) arguments.push_back(const_cast<char*>(argument.c_str()));
  arguments.push_back(nullptr);
  int process = 0;
  return QORStartProcess(path.c_str(), arguments.data(), 0, &process, nullptr) == QORLibSuccess ? process : -5;
}

int gucexec(const Program& program, int seconds) {
  const Operation operation{"gucexec"};
  Listener listener = ListenerOfProcess(operation);
  if (listener.socket < 0) return -2;
  int process = Spawn(operation, program, listener.port);
  if (process == -5) SystemErrorAlways("gucexec -> spawnv");
  if (process < 0) return process;
  int socket = AwaitCall(operation, listener, seconds);
  if (socket < 0) return socket;
  if (!sockets::IsFromThisHost(socket)) {
    sockets::Close(socket);
    return -7;
  }
  return AddDescriptor(
      {.socket = socket, .psock = listener.socket, .port = listener.port, .pid = process, .retcode = gucdesc::Running});
}

int gucexed(const Program& program) {
  const Operation operation{"gucexed"};
  Listener listener = Listen(operation, sockets::ThisHost);
  if (listener.socket < 0) return -2;
  int process = Spawn(operation, program, listener.port);
  if (process == -5) SystemError("gucexec -> spawnv");
  if (process < 0) {
    sockets::Close(listener.socket);
    return process;
  }
  return AddDescriptor({.psock = listener.socket, .port = listener.port, .pid = process, .retcode = gucdesc::Running});
}

// ---- on another host

// Where programs on the host of the service call back. Many systems give their own name a loopback address, which would
// lead such a program to itself.
static bool FindCallBackAddress(int service, std::uint32_t& address) {
  if (sockets::FindHost(HostName().c_str(), &address) != 0) return false;
  if (sockets::IsOnlyForThisHost(address)) address = sockets::OwnAddress(gucsock(service));
  return true;
}

// Answers the connection to the service.
static int RequestStart(const StartService& service, const Program& program, BigEndian callBackPort) {
  int port = sockets::ServicePort(service.name, service.protocol);
  if (port < 0) return -3;
  int connection = gucopr(service.host, port);
  if (connection < 0) return -4;
  std::string arguments;
  for (const std::string& argument : program.arguments) arguments += argument + ";";
  if (!arguments.empty()) arguments.pop_back();
  std::uint32_t address = 0;
  if (FindCallBackAddress(connection, address) &&
      gucsnd(connection, {program.path + '\0', arguments + '\0', BytesOf(address), BytesOf(callBackPort)}) == 0)
    return connection;
  gucclo(connection);
  return -5;
}

// A service need not tell how the start went.
static int ReadOutcome(int connection, int seconds) {
  BigEndian status;
  if (gucrcvln(connection, seconds) != sizeof status) return 0;
  if (gucrcvdt(connection, reinterpret_cast<char*>(&status)) != 0) return -5;
  if (status == 0) return 0;
  errno = status;
  SystemErrorAlways("gucrexe -> execvp remote()");
  return -8;
}

int gucrexe(const StartService& service, const Program& program, int seconds) {
  const Operation operation{"gucrexe"};
  Listener listener = ListenerOfProcess(operation);
  if (listener.socket < 0) return -2;
  int connection = RequestStart(service, program, listener.port);
  if (connection < 0) return connection;
  int outcome = ReadOutcome(connection, seconds);
  gucclo(connection);
  if (outcome != 0) return outcome;
  int socket = AwaitCall(operation, listener, seconds);
  return socket < 0 ? socket : AddDescriptor({.socket = socket, .psock = listener.socket, .port = listener.port});
}

int gucrexed(const StartService& service, const Program& program) {
  Listener listener = Listen({"gucrexed"});
  if (listener.socket < 0) return -2;
  int connection = RequestStart(service, program, listener.port);
  if (connection < 0) {
    sockets::Close(listener.socket);
    return connection;
  }
  gucclo(connection);
  return AddDescriptor({.psock = listener.socket, .port = listener.port});
}
}  // namespace qor::xco
