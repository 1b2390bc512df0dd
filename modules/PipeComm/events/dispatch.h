#pragma once
// Turns what happens on a socket into the call of a callback.
#include "PipeComm/messages/wire.h"

namespace qor::xco {
enum Treatment { Treated = 0, NothingToTreat = -1, SocketFailed = -2 };

Treatment xcobak(const Link&);             // a connection is readable
void Deliver(const Link&, const Header&);  // the same once the header is read
void xcosrv(Server);                       // a listening socket is readable

// Treats what this process has just sent to itself, at the other end; false when there is none.
bool xco_wait(const Link& sender);
// Ends the connection of the running callback, which knows that from its status and hears no more of it.
void xco_demande_fin(const Link&);
}  // namespace qor::xco
