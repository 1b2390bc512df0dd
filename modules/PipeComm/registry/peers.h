#pragma once
// The connections of this process and the names for which it listens.
#include <list>
#include <map>
#include <memory>
#include <optional>

#include "PipeComm/registry/operations.h"

namespace qor::xco {
struct Interlocutor {
  enum Kind { Client = 1, Accepted, External };

  static constexpr int NextSegment = -999;

  int handle;
  Name peer{};  // by which it is known here
  Kind kind = Client;
  Name role;          // "CLIENT  ", the declared name that accepted it, or ParentName for a started program
  Name called{};      // of a client: the declared name at the other end
  bool self = false;  // both ends are in this process
  Handler handler{};  // of its closure, and of external traffic

  int socket = -1;
  int pending = 0;                   // length of an answer that waits to be read, or NextSegment
  std::map<Name, int> unanswered{};  // of each operation that was ever sent
  std::optional<Name> postponed{};   // operation of a message of which only the header was read
  int readers = 0;                   // see Reservation
  bool attached = false;             // to the event window
  bool ending = false;               // it is gone, or will be when the running callback returns

  // What comes next belongs to somebody: no loop may take it for the start of a message.
  bool IsReserved() const { return readers > 0 || pending != 0; }

  void SetPending(int length);
  bool UpdateNotification();  // false when the event window should watch it and cannot
};

// Callbacks may close the connection that they are called for.
using Link = std::shared_ptr<Interlocutor>;

class Reservation {
 public:
  explicit Reservation(Link);
  ~Reservation();
  Reservation(const Reservation&) = delete;

 private:
  Link link;
};

const std::list<Link>& Interlocutors();  // the newest first
Link FindInterlocutor(const Name&);
Link InterlocutorOn(int socket);
Name GenerateName();

// Names it unless it is a client. Null, and the connection closed, when the event window cannot watch it.
Link xco_ajoute_dest(Interlocutor);
void xco_enleve_elt(Link);                // closes it too
int zcoclo(const Name&);                  // 1 unknown
int xco_alias(const Link&, const Name&);  // -1 another one has the name, -2 no interlocutor
bool xco_do_i_speak_with(const Name&);    // drops a connection that the peer has closed

struct Server {
  static constexpr int AwaitsChild = -1;  // as the port: no declaration, but a started program that has yet to call

  int handle = 0;
  Name name;
  Handler handler;  // of the connections that it accepts
  int port = AwaitsChild;
  bool localOnly = false;
  bool external = false;  // its callers do not greet
  int socket = -1;
};

const std::list<Server>& Servers();
Server* FindServer(const Name& declared);
void xco_ajoute_srv(Server);
void xco_delete_srv(int handle);  // and stops watching its socket; the handle stays open
bool xco_suis_je(const Name&);

void xco_activ_cont();  // attaches all sockets to the event window
}  // namespace qor::xco
