// The exported functions: they take their arguments by address and hand them to the operations.
#include "PipeComm/xco.h"

#include "PipeComm/directory/calling.h"
#include "PipeComm/directory/declaring.h"
#include "PipeComm/events/Event.h"
#include "PipeComm/events/loop.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/registry/library.h"
#include "PipeComm/starting/starting.h"
#include "PipeComm/starting/submission.h"
#include "PipeComm/transport/connections.h"

using namespace qor::xco;

static int Tell(int* out, int value) {
  *out = value;
  return 0;
}

static std::string_view Data(const void* data, int length) {
  return {static_cast<const char*>(data), std::size_t(std::max(length, 0))};
}

static std::span<char> Room(void* buffer, int size) {
  return {static_cast<char*>(buffer), std::size_t(std::max(size, 0))};
}

// For an operation that may give a name: the caller's bytes change only when it did.
template <class Operation>
static int Naming(char* bytes, Name name, int* ier, Operation operation) {
  Name before = name;
  *ier = operation(name);
  if (name != before) name.CopyTo(bytes);
  return 0;
}

// ---- starting the library

int xcoini(int* mode, int* ier) { return Tell(ier, zcoini(mode)); }

int xconfat(const char* name, int* ier) { return Tell(ier, xco_alias(FindInterlocutor(ParentName), name)); }

// ---- declaring

int xcodec(const char* name, XcoCallback callback, int* ier) { return Tell(ier, zcodec(name, callback)); }

int xcogdec(const char* name, const int* scope, const char* operation, int* ier) {
  return Tell(ier, zcogdec(name, *scope, operation));
}

int xc0dport(const char* name, const char* operation, const int* port, const int* record, const int* scope, int* ier) {
  return (*ier = zcodport(name, operation, *port, *record, *scope)) < 0;
}

int xc0gport(const char* name, int* port, int* ier) {
  const Server* server = FindServer(name);
  *ier = server ? 0 : -1;
  return server ? *port = server->port : 0;
}

// ---- connecting

int xcocall(const char* name, const int* scope, int* where, int* ier) {
  return Tell(ier, zcocall(name, *scope, *where));
}

int xcoucou(const char* name, int* ier) {
  int where = 0;
  return Tell(ier, zcocall(name, XcoGlobal, where));
}

int xcofind(const char* name, const char* host, const char* user, char* knownAs, int* ier) {
  Wanted wanted{std::string(TextIn(host, sizeof(HostBlock))), Name::Padded(user)};
  return Naming(knownAs, {}, ier, [&](Name& given) { return zcofind(name, wanted, given); });
}

int xc0cport(const char* host, int port, const char* name, int* ier) { return Tell(ier, zcocport(host, port, name)); }

int xcoclo(const char* name) {
  zcoclo(Name::Padded(name));
  return 0;
}

// ---- callbacks

XcoCallback xcodcb(const char* operation, XcoCallback callback, std::intptr_t userValue, int* ier) {
  constexpr std::intptr_t Keep = 1;
  Handler before = HandlerOf(operation);
  bool asks = reinterpret_cast<std::intptr_t>(callback) == Keep;
  SetCallback(operation, asks ? before.callback : callback, userValue == Keep ? before.UserValue() : userValue);
  *ier = 0;
  return before.callback;
}

XcoCallback xcoopr(const char* operation, XcoCallback callback, int* ier) {
  return xcodcb(operation, callback, /* kept by one who only asks */ reinterpret_cast<std::intptr_t>(callback) == 1,
                ier);
}

int xc0dcb(const char* operation, XcoCallback callback, std::intptr_t userValue, int* ier) {
  xcodcb(operation, callback, userValue, ier);
  return 0;
}

int xcoans(const char* peer, const char* operation, const char* handler, int* ier) {
  RouteAnswers(peer, operation, handler);
  return Tell(ier, 0);
}

int xcocnxop(const char* name, const char* operation, int* ier) {
  Link link = FindInterlocutor(name);
  Handler handler = HandlerOf(Name::Padded(operation));
  if (link && handler.callback) link->handler = handler;
  return Tell(ier, !link ? -1 : !handler.callback ? -2 : 0);
}

static int MakeExternal(const Link& link, const Handler& handler) {
  if (!handler.callback) return -2;
  if (!link) return -1;
  link->kind = Interlocutor::External;
  link->handler = handler;
  HandOver(link->handle);
  return 0;
}

static int MakeExternal(Server* server, const Handler& handler) {
  if (!server) return -1;
  server->external = true;
  server->handler = handler;
  return 0;
}

int xc0extrn(const int* flag, const char* name, const char* operation, int* ier) {
  Handler handler = HandlerOf(operation);
  return Tell(ier, *flag ? MakeExternal(FindServer(name), handler) : MakeExternal(FindInterlocutor(name), handler));
}

int xcowhy(int* reason, int* tooltalk, char* peer, char* operation, int* ier) {
  const EventInformation& told = Event::Current().told;
  *reason = told.reason;
  *tooltalk = told.tooltalk;
  told.peer.CopyTo(peer);
  told.operation.CopyTo(operation);
  return Tell(ier, told.reason == -1 ? -1 : 0);
}

int xcotwhy(int flag, int reason, int tooltalk, const char* const* peer, const char* const* operation) {
  Event::Current().told = flag ? EventInformation{reason, tooltalk, *peer, *operation} : EventInformation();
  return 0;
}

int xcocle() { return Event::Current().xco_contexte; }

int xcoret(int* status, int* ier) {
  constexpr int Dying = 500;  // milliseconds: the sockets of a program close a moment before it has a status
  const Link& link = Event::Current().link;
  if (!link || !link->ending) {
    *ier = -99;
    return xcocle();
  }
  int word = gucstat(link->handle, Dying);
  *ier = word == NoProgram ? -1 : word == StillRunning ? -2 : word == NoDescriptor ? -3 : 0;
  if (*ier == 0) *status = word;
  return word;
}

int xco_dump(int kind) {
  DumpTable(kind);
  return 0;
}

// ---- messages

int xcosnd(const char* application, const char* operation, const void* data, const int* length, const int* mode,
           const int* continued, int* ier) {
  return Tell(ier, zcosnd(application, operation, Data(data, *length), *mode, *continued));
}

int xcorcv(const char* application, const char*, const int* size, void* buffer, int* length, int* ier) {
  return Tell(ier, zcorcv(application, Room(buffer, *size), *length));
}

int xcorea(const int* size, void* buffer, int* length, int* ier) {
  return Tell(ier, zcorea(Room(buffer, *size), *length));
}

int xcowri(const void* data, const int* length, const int* continued, int* ier) {
  return Tell(ier, zcowri(Data(data, *length), *continued));
}

// ---- starting programs

int xcofrk(const char* program, const void* arguments, const int* count, const int* mode, char* name,
           XcoCallback callback, int* ier) {
  Program parsed = ProgramOf(program, arguments, *count);
  return Naming(name, {}, ier, [&](Name& given) { return zcofrk(parsed, *mode, given, callback); });
}

int xcoexe(const char* node, const char* program, const void* arguments, const int* count, const int* mode, char* name,
           const char* operation, int* ier) {
  Program parsed = ProgramOf(program, arguments, *count);
  return Naming(name, name, ier, [&](Name& given) { return zcoexe(NodeOf(node), parsed, *mode, given, operation); });
}

int xcorfrk(const char* node, const char* program, const void* arguments, const int* count, const int* mode, char* name,
            const char* operation, int* ier) {
  Program parsed = ProgramOf(program, arguments, *count);
  return Naming(name, {}, ier, [&](Name& given) { return zcorfrk(NodeOf(node), parsed, *mode, given, operation); });
}

int xcorun(char* application, const int* scope, const char* node, const char* program, const void* arguments,
           const int* count, const int* mode, const char* operation, int* ier) {
  Program parsed = ProgramOf(program, arguments, *count);
  return Naming(application, application, ier,
                [&](Name& given) { return zcorun(given, *scope, NodeOf(node), parsed, *mode, operation); });
}

int xcosub(const char* application, void* userOfSelection, void* userOfEach, const char* program, void* arguments,
           int* count, const int* mode, const char* operation, int* nodeCount, char** nodes, char** applications,
           int** statuses, int* ier) {
  static auto* last = new SubmittedNodes;
  SubmittedNodes list;
  *ier = zcosub({application, userOfSelection, userOfEach, program, arguments, *count, *mode, operation}, list);
  *last = std::move(list);
  *nodes = last->nodes.data();
  *applications = last->applications.data();
  *statuses = last->statuses.data();
  return Tell(nodeCount, int(last->statuses.size()));
}

int xcodnfrd(const char* application, const int* kind, XcoExit function) {
  if (application && function)
    xco_declare_nodex(application, *kind, {function});
  else
    ActivateDefaultExit();
  return 0;
}

int xcodnfrl(const char* application, const int* kind, const char* name1, const char* name2) {
  xco_declare_nodex(application, *kind, {nullptr, name1, name2});
  return 0;
}

// ---- the loop

int xcoloop(const int* timeOut, const int* limit, int* treated) { return Tell(treated, zcoloop(*timeOut, *limit)); }

int xconext(const int* timeOut, int* event) { return Tell(event, zconext(*timeOut)); }

int xcodis(const int* event, int* ier) { return Tell(ier, *event == -1 ? zcodis() : -1); }

fd_set* xcofdes(int* highest) { return xco_find_fdes(*highest); }

int xcogfd(const char* name, int* socket, int* ier) {
  Link link = FindInterlocutor(name);
  if (link) HandOver(link->handle);
  *socket = link ? link->socket : -1;
  return Tell(ier, link ? 0 : -1);
}

int xcogap(const int* socket, char* name, int* ier) {
  Link link = InterlocutorOn(*socket);
  if (link) link->peer.CopyTo(name);
  return Tell(ier, link ? 0 : -1);
}

int xc0axi(const void*, const void*, const void*, int* ier) { return Tell(ier, -4); }

int xc0rxi(int, int* ier) { return Tell(ier, -1); }

// ---- for a host that dispatches commands itself

int xcolock(const int*, const char*, const void*, const void*) { return 0; }  // there are no commands to filter

int xcoexc(const int*) { return -2; }

int xcoinf(int kind, const int* event, const char* name, int* handle, int* flag, int* index) {
  *index = -1;
  auto found = std::ranges::find_if(Interlocutors(), [&](const Link& link) {
    return (event && link->socket == *event) || (name && link->handler.operation == name);
  });
  if (kind == 1 || found == Interlocutors().end()) return 0;
  *handle = (*found)->handle;
  return Tell(flag, -1);
}

int xcocal(void*, void*, void*, void*, void*, void*, void*, int* ier) { return Tell(ier, 0); }

int xcocheck(void*, void*, void*, void*, void*, void*, void*, int* ier) { return Tell(ier, -99); }

#define XCO_DEFINE_TWIN(name) [[gnu::alias("xco" #name)]] decltype(xco##name) xc0##name;
XCO_TWINS(XCO_DEFINE_TWIN)
