#include "PipeComm/events/dispatch.h"

#include "PipeComm/events/Event.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/traces.h"
#include "system/sockets.h"

namespace qor::xco {
// Whether the callback returns or throws, what follows it is done.
template <class Follow>
static void Call(const Handler& handler, const Event& event, Follow follow) {
  auto finish = [&] {
    follow();
    if (event.link->ending) xco_enleve_elt(event.link);
  };
  EventInformation told = event.told;
  try {
    if (handler.callback) handler.callback(&told.reason, told.peer.Text(), told.operation.Text(), handler.UserValue());
  } catch (...) {
    finish();
    throw;
  }
  finish();
}

// ---- connections

void xco_demande_fin(const Link& link) {
  Break(link->handle);
  link->ending = true;
  link->UpdateNotification();
}

static void TellClosure(const Link& link) {
  Trace("[%5d]  xcobak : cloture des communications avec : %.8s\n", ProcessNumber(), link->peer.Text());
  xco_demande_fin(link);
  Call(link->handler, Event(XcoClosed, link, link->handler.operation, Event::InMessage), [] {});
}

static void TellExternalTraffic(const Link& link) {
  auto handOver = [&] { HandOver(link->handle); };
  Reservation reservation(link);
  handOver();
  Call(link->handler, Event(XcoExternal, link, link->handler.operation, Event::InMessage), handOver);
}

// Answers of one operation are told apart by their order alone, so a loop inside a callback must not overtake it.
static bool Postpone(const Link& link, const Header& header) {
  Event* earlier = header.kind == XcoMessage ? Event::FindUnanswered(link, header.operation) : nullptr;
  if (!earlier) return false;
  link->postponed = header.operation;
  earlier->nextMessage.emplace(link);
  return true;
}

void Deliver(const Link& link, const Header& header) {
  bool request = header.IsRequest();
  Event event(header.kind, link, header.operation, request ? Event::InMessage : Event::InAnswer);
  if (header.kind == XcoRejection)
    event.EndData();
  else
    event.unread.emplace(link);
  if (auto sent = link->unanswered.find(header.operation); !request && sent != link->unanswered.end() && sent->second)
    --sent->second;
  Call(request ? HandlerOf(header.operation) : HandlerOfAnswer(link->peer, header.operation), event, xco_a_la_trappe);
}

static int AwaitData(const Link& link, const Header& header) {
  int waiting = header.kind == XcoRejection ? 1 : Waiting(link->handle, patience.piece);
  return waiting > 0 ? 0 : waiting == NothingCame ? TimedOut : ReceiveFailed;
}

Treatment xcobak(const Link& link) {
  int waiting = Waiting(link->handle, 0);
  if (waiting == NothingCame) return NothingToTreat;
  if (waiting <= 0) {
    TellClosure(link);
    return waiting == 0 ? Treated : SocketFailed;
  }
  if (link->kind == Interlocutor::External) {
    TellExternalTraffic(link);
    return Treated;
  }
  Header header;
  int failure = ReadHeader(link, header, 0);
  if (!failure) failure = AwaitData(link, header);
  if (failure) {
    Abandon(link, failure);
    TellClosure(link);
    return Treated;
  }
  if (Postpone(link, header)) return NothingToTreat;
  Deliver(link, header);
  return Treated;
}

// ---- listening sockets

static void AcceptChild(const Server& server) {
  xco_delete_srv(server.handle);
  if (gucaccd(server.handle) < 0) return;
  Link child = xco_ajoute_dest(
      {.handle = server.handle, .kind = Interlocutor::Accepted, .role = ParentName, .handler = server.handler});
  if (!server.name.IsBlank()) xco_alias(child, server.name);
}

// Answers why the caller is turned away, else null.
static const char* Examine(const Server& server, int handle, bool& self) {
  if (server.localOnly && !sockets::IsFromThisHost(gucsock(handle))) return "it is on another host";
  if (server.external) return nullptr;
  char text[GreetingOfSelf.size()];
  if (ReadPiece(handle, text, patience.greeting) != 0) return "it does not greet";
  std::string_view greeting(text, sizeof text);
  self = greeting == GreetingOfSelf;
  return self || greeting == GreetingOfOthers ? nullptr : "its greeting is wrong";
}

void xcosrv(Server server) {
  if (Waiting(server.handle, 0) < 0)
    return Trace("[%5d]xcosrv : nobody calls %.8s\n", ProcessNumber(), server.name.Text());
  if (server.port == Server::AwaitsChild) return AcceptChild(server);
  int handle = gucacc(server.handle);
  bool self = false;
  if (const char* refusal = handle < 0 ? "it cannot be accepted" : Examine(server, handle, self)) {
    Trace("[%5d]xcosrv : error from a caller of %.8s : %s\n", ProcessNumber(), server.name.Text(), refusal);
    gucclo(handle);
    return;
  }
  Link caller = xco_ajoute_dest(
      {.handle = handle, .kind = Interlocutor::Accepted, .role = server.name, .self = self, .handler = server.handler});
  if (caller) Call(server.handler, Event(XcoAccepted, caller, server.handler.operation, Event::Idle), [] {});
}

// ---- messages to oneself

static Link OtherEnd(const Link& link) {
  for (const Link& other : Interlocutors())
    if (other->self && other != link && sockets::AreEnds(link->socket, other->socket)) return other;
  return nullptr;
}

bool xco_wait(const Link& sender) {
  const Server* server = FindServer(sender->called);
  while (!OtherEnd(sender) && server && Waiting(server->handle, 0) == 0) xcosrv(*server);
  Link other = OtherEnd(sender);
  if (!other || other->IsReserved() || Waiting(other->handle, patience.trailer) <= 0) return false;
  while (!other->IsReserved() && Waiting(other->handle, 0) > 0) xcobak(other);
  return true;
}
}  // namespace qor::xco
