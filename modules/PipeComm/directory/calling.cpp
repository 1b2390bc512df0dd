#include "PipeComm/directory/calling.h"

#include "PipeComm/directory/older_generation.h"
#include "PipeComm/directory/remote_search.h"
#include "PipeComm/messages/wire.h"
#include "PipeComm/registry/library.h"
#include "PipeComm/registry/peers.h"
#include "PipeComm/traces.h"

namespace qor::xco {
enum { Connected = 0, NotFound = -1, NoAnswer = -2, NotRegistered = -4, OutOfScope = -5 };

static int Register(int handle, const Name& knownAs, const Name& called = {}, bool self = false) {
  Interlocutor client{.handle = handle, .peer = knownAs, .role = "CLIENT  ", .called = called, .self = self};
  return xco_ajoute_dest(client) ? Connected : NotRegistered;
}

static int CallParent(const Name& knownAs) {
  if (ParentConnection()) return NotFound;
  int handle = gucopn();
  return handle > 0 ? Register(handle, knownAs) : handle == -3 ? NotFound : NoAnswer;
}

static int Call(const Place& place, const Name& name, const Name& knownAs, Generation generation) {
  bool here = place.host == Me().host;
  int handle = gucopr(here ? LocalHost : place.host, place.port);
  const Server* own = FindServer(name);
  bool self = here && own && own->port == place.port;
  if (handle > 0 && gucsnd(handle, {self ? GreetingOfSelf : GreetingOfOthers}) == 0)
    return Register(handle, knownAs, name, self);
  gucclo(handle);
  if (!self) Pass(generation).Erase(place.file, place.port, place.host);
  return NoAnswer;
}

// The directory program may need the same file, so the pass has ended when it is asked. What it finds comes first.
template <class Criterion>
static std::optional<Place> Search(const Name& name, const Criterion& criterion) {
  Pass pass;
  std::optional<Place> found = xco_get_port(pass, name, criterion, Me());
  pass.End();
  std::optional<Place> remote = AskDirectory(name, criterion);
  if (remote && found) remote->where = found->where;
  return remote ? remote : found;
}

static int CallOlderOnce(const Name& name, int scope, int& where) {
  Pass pass(Generation::Older);
  std::optional<Place> place = xco_gprt_416(pass, name);
  pass.End();
  if (!place && IsLocal(scope)) Trace("[%5d]xco_gprt_416 : pas de serveur local\n", ProcessNumber());
  if (!place) return NotFound;
  where = place->where;
  if (!IsLocal(scope) || place->host == Me().host) return Call(*place, name, name, Generation::Older);
  Trace("[%5d]zcocall error : application is declared on %s and not local (%s) !\n", ProcessNumber(),
        place->host.c_str(), Me().host.c_str());
  return OutOfScope;
}

static int CallOlder(const Name& name, int scope, int& where) {
  if (const Server* own = FindServer(name)) return Call({Me().host, own->port}, name, name, Generation::Older);
  int result = CallOlderOnce(name, scope, where);
  return result == NoAnswer ? CallOlderOnce(name, scope, where) : result;
}

int zcocall(const Name& name, int scope, int& where) {
  Initialise();
  if (!IsScope(scope)) {
    Trace("[%5d]invalid condition : %d -> ignored !\n", ProcessNumber(), scope);
    scope = XcoGlobal;
  }
  bool mine = xco_suis_je(name);
  where = mine ? XcoThisProcess : XcoElsewhere;
  if (!mine && scope == XcoUnlisted) return OutOfScope;
  if (xco_do_i_speak_with(name)) return Connected;
  if (name == ParentName) return CallParent(name);
  if (Compatibility mode = GetCompatibility(); mode != Compatibility::Off)
    if (int result = CallOlder(name, scope, where); result == Connected || mode == Compatibility::Exclusive)
      return result;
  if (mine) return NoAnswer;
  std::optional<Place> place = Search(name, scope);
  where = place ? place->where : XcoElsewhere;
  return place ? Call(*place, name, name, Generation::Current) : NotFound;
}

int zcofind(const Name& name, const Wanted& wanted, Name& knownAs) {
  Initialise();
  knownAs = xco_do_i_speak_with(name) ? GenerateName() : name;
  if (name == ParentName) return CallParent(knownAs);
  std::optional<Place> place = Search(name, wanted);
  return place ? Call(*place, name, knownAs, Generation::Current) : NotFound;
}

int zcocport(const std::string& host, int port, const Name& name) {
  Initialise();
  if (xco_do_i_speak_with(name)) return 1;
  if (port <= 0) return NotFound;
  int handle = gucopr(host, port);
  return handle > 0 ? Register(handle, name) : NoAnswer;
}
}  // namespace qor::xco
