#include "PipeComm/registry/peers.h"

#include <cstdio>

#include "PipeComm/events/event_window.h"
#include "PipeComm/transport/connections.h"

namespace qor::xco {
static std::list<Link>& AllInterlocutors() {
  static auto* all = new std::list<Link>;
  return *all;
}

static std::list<Server>& AllServers() {
  static auto* all = new std::list<Server>;
  return *all;
}

const std::list<Link>& Interlocutors() { return AllInterlocutors(); }

const std::list<Server>& Servers() { return AllServers(); }

// ---- interlocutors

void Interlocutor::SetPending(int length) {
  pending = length;
  UpdateNotification();
}

bool Interlocutor::UpdateNotification() {
  bool wanted = HasEventWindow() && !ending && !IsReserved();
  if (wanted == attached) return true;
  if (attached) DetachSocket(socket);
  attached = wanted && AttachSocket(socket);
  return attached == wanted;
}

Reservation::Reservation(Link given) : link(std::move(given)) {
  ++link->readers;
  link->UpdateNotification();
}

Reservation::~Reservation() {
  --link->readers;
  link->UpdateNotification();
}

// One that has reconnected goes before the one that is ending.
Link FindInterlocutor(const Name& name) {
  Link found;
  for (const Link& link : Interlocutors()) {
    if (link->peer != name) continue;
    found = link;
    if (!link->ending) break;
  }
  return found;
}

Link InterlocutorOn(int socket) {
  auto found = std::ranges::find(Interlocutors(), socket, &Interlocutor::socket);
  return found == Interlocutors().end() ? nullptr : *found;
}

// Four digits are soon used up, so the numbers come again.
Name GenerateName() {
  constexpr unsigned Most = 9999;
  static unsigned last = 0;
  char text[Name::Size + 1];
  for (unsigned tried = 0; tried < Most; ++tried) {
    last = last % Most + 1;
    std::snprintf(text, sizeof text, "XCO_%.4d", last);
    if (!FindInterlocutor(text)) break;
  }
  return text;
}

Link xco_ajoute_dest(Interlocutor given) {
  Link link = std::make_shared<Interlocutor>(std::move(given));
  if (link->kind != Interlocutor::Client) link->peer = GenerateName();
  link->socket = gucsock(link->handle);
  AllInterlocutors().push_front(link);
  if (link->UpdateNotification()) return link;
  xco_enleve_elt(link);
  return nullptr;
}

void xco_enleve_elt(Link link) {
  link->ending = true;
  link->UpdateNotification();
  gucclo(link->handle);
  AllInterlocutors().remove(link);
}

int zcoclo(const Name& name) {
  Link link = FindInterlocutor(name);
  if (link) xco_enleve_elt(link);
  return !link;
}

int xco_alias(const Link& link, const Name& name) {
  if (Link holder = FindInterlocutor(name); holder && !holder->ending) return -1;
  if (!link) return -2;
  link->peer = name;
  return 0;
}

bool xco_do_i_speak_with(const Name& name) {
  Link link = FindInterlocutor(name);
  if (!link || link->ending) return false;
  if (link->self) return true;
  if (int waiting = Waiting(link->handle, 0); waiting > 0 || waiting == NothingCame) return true;
  xco_enleve_elt(link);
  return false;
}

// ---- servers

Server* FindServer(const Name& name) {
  for (Server& server : AllServers())
    if (server.name == name && server.port != Server::AwaitsChild) return &server;
  return nullptr;
}

void xco_ajoute_srv(Server server) {
  server.socket = gucpsock(server.handle);
  AllServers().push_front(server);
  if (HasEventWindow()) AttachSocket(server.socket);
}

void xco_delete_srv(int handle) {
  auto found = std::ranges::find(AllServers(), handle, &Server::handle);
  if (found == AllServers().end()) return;
  DetachSocket(found->socket);
  AllServers().erase(found);
}

bool xco_suis_je(const Name& name) {
  Link link = FindInterlocutor(name);
  return FindServer(name) || (link && link->self);
}

void xco_activ_cont() {
  if (!HasEventWindow()) return;
  for (const Link& link : Interlocutors()) link->UpdateNotification();
  for (const Server& server : Servers()) AttachSocket(server.socket);
}
}  // namespace qor::xco
