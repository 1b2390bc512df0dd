#pragma once
// TCP connections and the pieces that cross them: a big-endian length of four bytes, then that many bytes. Connections
// are known by positive numbers that never come again. Every operation answers -1 for a number that is none.
#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

#include "PipeComm/transport/Lookahead.h"
#include "PipeComm/transport/bytes.h"

namespace qor::xco {
inline constexpr char LocalHost[] = "$LOCAL";
const std::string& HostName();

struct gucdesc {
  static constexpr int Connection = 500, Running = 256;
  int adr = 0;      // its own number
  int socket = -1;  // -1 while it listens
  int psock = -1;   // the listening socket that the connection came from, or will
  int port = 0;
  int ldata = 0;  // length of the piece whose body has not been read yet
  int pid = 0;
  int retcode = Connection;  // for a started program Running, then its exit status
  bool broken = false;
  Lookahead ahead{};
};

int AddDescriptor(gucdesc);  // the process is this one unless it names another
gucdesc* FindDescriptor(int handle);

// ---- listening and connecting

// Listens on the port, for 0 on a free one that it tells. -2 no socket, -3 the port is taken.
int gucxop(int& port, std::string& host);
int gucopr(const std::string& host, int port);  // connects; -2 failure
int gucport(std::uint32_t& address);            // where the starter waits; told once, then -1
int gucopn();                                   // connects to the starter; -3 there is none, -2 failure
int ParentConnection();                         // what gucopn made, else 0
int gucacc(int listening);                      // a new connection; -2 it does not listen, -7 failure
int gucaccd(int awaited);  // turns the listener into its connection; -2 it is one; -7 failure, which frees it
int gucclo(int handle);

// Ends a connection that cannot go on. The peer finds it closed, and so does whoever reads it here next.
void Break(int handle);
bool IsBroken(int handle);

// ---- waiting

// Keeps those that are readable and answers their number; -2 failure, -3 time-out.
int gucatt(std::vector<int>& handles, int seconds);
int Waiting(int handle, int seconds);  // as gucsel
void HandOver(int handle);             // to somebody who reads the socket itself

// ---- pieces

// Four pieces at most, none empty (-1). -2 a length could not be sent, -3 a body. A peer that takes nothing for the
// seconds loses the connection.
int gucsnd(int handle, std::initializer_list<std::string_view> pieces, int seconds = Forever);

enum { BodyPending = -2, Closed = -3, TimedOut = -4, ReceiveFailed = -5 };

int gucrcvln(int handle, int seconds);   // the length of the next piece, or one of those; negative lengths fail
int gucrcvdt(int handle, char* buffer);  // its body, dropped without a buffer; -2 no length was read, -3 failure

// ---- state

int gucsock(int handle);
int gucpsock(int handle);

enum { NoDescriptor = 256, NoProgram = 257, StillRunning = 258 };

int gucstat(int handle, int milliseconds = 0);  // one of those, or the exit status of a program that ends in time
void gucdmp(const gucdesc&);
}  // namespace qor::xco
