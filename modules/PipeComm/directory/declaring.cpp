#include "PipeComm/directory/declaring.h"

#include <cstdlib>

#include "PipeComm/directory/older_generation.h"
#include "PipeComm/registry/library.h"
#include "PipeComm/registry/peers.h"
#include "PipeComm/traces.h"
#include "PipeComm/transport/connections.h"

namespace qor::xco {
enum {
  Declared = 0,
  Narrowed = -1,  // declared, but not for all whom the scope names
  AlreadyMine = -2,
  NoSocket = -3,
  FileFailed = -6,
  UnknownOperation = -7,
  BadScope = -8
};

void xco_clean_fco() {
  Pass pass;
  for (const Server& server : Servers()) pass.Erase(BothFiles, server.port, Me().host);
  if (pass.IsOpen()) fcoclnr(1);
  fcoclo(AndClose);
}

static void CleanAtExit() {
  static const int declarer = ProcessNumber();  // a forked copy shares the marks and must leave them alone
  [[maybe_unused]] static const int once = std::atexit([] {
    if (ProcessNumber() == declarer) xco_clean_fco();
  });
}

static bool Listen(Server& server, int port) {
  std::string host;
  server.handle = gucxop(port, host);
  server.port = port;
  return server.handle > 0;
}

// Rights and record in one pass, so that of two processes only one gets them.
static int Publish(const Server& server, int scope) {
  if (scope == XcoUnlisted) return Declared;
  Pass pass;
  NameBlock block = BlockFor(server.name, scope);
  if (!pass.IsOpen() || !ClaimRights(pass, block, scope)) return Narrowed;
  auto write = [&](int file) { return pass.Write(file, block, Me().host, server.port, 1); };
  return (!IsShared(scope) || write(SharedFile)) && write(UserFile) && pass.End() ? Declared : FileFailed;
}

static int ListenAndPublish(Server& server, int port, int scope) {
  return Listen(server, port) ? Publish(server, scope) : NoSocket;
}

static int ListenAndPublishOlder(Server& server, int asked) {
  if (asked == XcoUnlisted) return ListenAndPublish(server, 0, asked);
  Pass pass(Generation::Older);
  int scope = asked;
  std::optional<Place> rival = xco_gprt_416(pass, server.name, scope);
  if (rival && rival->host != Me().host) {
    scope = IsShared(scope) ? XcoLocalShared : XcoLocal;
    rival = xco_gprt_416(pass, server.name, scope);
  }
  int result = scope == asked ? Declared : Narrowed;
  if (rival && Listen(server, rival->port)) return result;  // it listens no more, and its record leads here now
  if (rival) Trace("[%5d]zcogdec retry with id_port = 0\n", ProcessNumber());
  if (!Listen(server, 0)) return NoSocket;
  if (rival || !pass.IsOpen()) return Narrowed;
  return WriteOlderRecord(pass, server.name, scope, server.port) && pass.End() ? result : FileFailed;
}

template <class Open>
static int Declare(const Name& name, const Handler& handler, int scope, Open open) {
  Initialise();
  if (xco_suis_je(name)) return AlreadyMine;
  if (!IsScope(scope)) return BadScope;
  Server server{.name = name, .handler = handler, .localOnly = IsLocal(scope)};
  int result = open(server);
  if (result == Declared || result == Narrowed)
    xco_ajoute_srv(server);
  else
    gucclo(server.handle);
  return result;
}

static int DeclareOnAnyPort(const Name& name, const Handler& handler, int scope, Compatibility mode) {
  return Declare(name, handler, scope, [&](Server& server) {
    if (mode == Compatibility::Exclusive) return ListenAndPublishOlder(server, scope);
    if (scope != XcoUnlisted) CleanAtExit();
    if (mode != Compatibility::On) return ListenAndPublish(server, 0, scope);
    int older = ListenAndPublishOlder(server, scope);
    return older < Narrowed ? older : std::min(older, Publish(server, scope));
  });
}

int zcodec(const Name& name, XcoCallback callback) {
  return DeclareOnAnyPort(name, {{}, callback}, XcoGlobal, Compatibility::Off);
}

int zcogdec(const Name& name, int scope, const Name& operation) {
  Handler handler = HandlerOf(operation);
  if (!operation.IsBlank() && !handler.callback) return UnknownOperation;
  return DeclareOnAnyPort(name, handler, scope, GetCompatibility());
}

int zcodport(const Name& name, const Name& operation, int port, bool record, int scope) {
  if (port < 1 || port > 65535) return -1;
  Handler handler = HandlerOf(operation);
  if (!operation.IsBlank() && !handler.callback) return UnknownOperation;
  int result = Declare(name, handler, scope,
                       [&](Server& server) { return ListenAndPublish(server, port, record ? scope : XcoUnlisted); });
  return result == Narrowed ? 1 : result;
}
}  // namespace qor::xco
