#pragma once
// Messages between applications over TCP: all that programs use.
//
// An application declares a name and registers a callback for each operation that it serves; another one calls the name
// and sends it messages; the event loop of the first runs the callback, which reads the message and answers it.
//
//   server:  xcoopr("SQUARE  ", OnSquare, &ier);  xcodec("MATHS   ", nullptr, &ier);  xcoloop(…);
//   client:  xcoucou("MATHS   ", &ier);  xcosnd("MATHS   ", "SQUARE  ", …);  xcorcv("MATHS   ", …);
//
// Names of applications and operations are eight bytes, padded with blanks. The status comes in "ier": 0 done, negative
// failed, small and positive for information. Functions answer 0 unless told otherwise. All of it is for one thread.
#include <sys/select.h>

#include <cstdint>

// Who may reach a declared name, or where a caller looks for one.
enum XcoScope {
  XcoGlobal,       // the same user on any host
  XcoLocal,        // the same user on this host
  XcoUnlisted,     // only those who know the port
  XcoLocalShared,  // any user on this host; needs the file that "zalvo_xc0_multi" names
  XcoGlobalShared  // any user on any host; the same
};

enum XcoWhere { XcoElsewhere, XcoHere, XcoThisProcess, XcoOtherUserHere, XcoOtherUserElsewhere };

enum XcoSendMode { XcoSynchronous = 1, XcoAsynchronous = 2, XcoAsNotice = 4 };

enum XcoReason {
  XcoMessage = 1,
  XcoNotice = 3,
  XcoAccepted = 4,
  XcoClosed = 5,  // by the peer, or because it broke the protocol
  XcoRejection = 8,
  XcoAnswer = 9,
  XcoExternal = 12
};

enum XcoType { XcoChar = 1, XcoInt, XcoRaw };

enum XcoTypedKind { XcoOfCallback = 1, XcoTypedSynchronous, XcoTypedAsynchronous };  // how typed messages travel

enum XcoTable { XcoInterlocutors = 1, XcoIndexTable, XcoMessageQueue };

enum XcoExitKind { XcoSelectNodes = 1, XcoEachNode };  // "SELNODEX" and "NODEX"

enum {
  XcoDontWait = -2,   // as the mode of a start, which else is the seconds to wait, -1 for ever
  XcoNodeSize = 257,  // of each text in a list of nodes
  XcoSearchSize = 560,
  XcoFoundSize = 280
};

extern "C" {
using XcoCallback = void (*)(int* reason, const char* peer, const char* operation, std::intptr_t userValue);
using XcoExit = void (*)();  // one of the next two
using XcoSelectNodesExit = void (*)(const char* application, void* user, int* count, const char** nodes,
                                    const char** applications, int* scope, int* ier);
using XcoEachNodeExit = void (*)(const char* application, void* user, int index /* from 1 */, char* node,
                                 char* nodeApplication, void* arguments, int* count, int* ier);

// ---- starting the library

// Mode absent or 0: the program runs xcoloop. 1: the loop of the application serves the sockets; a QORDialog in place
// of the mode does the same and is the parent of the event window. ier 1 the starter answered, 2 there is none.
int xcoini(int* mode, int* ier);
int xconfat(const char* name, int* ier);  // renames the starter, "XCO_0000"; -1 name in use, -2 no starter

// ---- declaring

// The callback, or that of the operation, hears of each connection and of its end. -1 declared, but others have the
// name or the applications file cannot be opened; -2 mine already, -3 no socket, -4 not registered, -6 the file could
// not be written, -7 unknown operation, -8 no scope.
int xcodec(const char* name, XcoCallback, int* ier);
int xcogdec(const char* name, const int* scope, const char* operation, int* ier);
// The same, but 1 in place of -1, and -1 for no port. Answers 1 when it failed.
int xc0dport(const char* name, const char* operation, const int* port, const int* record, const int* scope, int* ier);
int xc0gport(const char* name, int* port, int* ier);  // answers the port too; -1 not mine

// ---- connecting

// -1 not found, -2 it does not answer or is this process, -4 not registered, -5 out of the scope.
int xcocall(const char* name, const int* scope, int* where, int* ier);
int xcoucou(const char* name, int* ier);  // in the global scope
// Host and user are texts or absent. Also reaches this process, and a name a second time under a new one.
int xcofind(const char* name, const char* host, const char* user, char* knownAs, int* ier);
int xc0cport(const char* host, int port, const char* name, int* ier);  // without greeting; 1 connected already
int xcoclo(const char* name);
// Answers a question "XCOFCOLI" of XcoSearchSize bytes with XcoFoundSize bytes from the files of this host.
int zcoFindAppl(void* request, void* answer);

// ---- callbacks

// A null callback removes the operation, the value 1 only asks. Both answer the callback that it had.
XcoCallback xcoopr(const char* operation, XcoCallback, int* ier);
XcoCallback xcodcb(const char* operation, XcoCallback, std::intptr_t userValue /* 1 keeps it */, int* ier);
int xc0dcb(const char* operation, XcoCallback, std::intptr_t userValue, int* ier);
// Answers and rejections of the peer for the operation go to the callback of the handler.
int xcoans(const char* peer, const char* operation, const char* handler, int* ier);
// Its callback hears of the end of the connection. -1 unknown name, -2 unknown operation.
int xcocnxop(const char* name, const char* operation, int* ier);
// Flag 0: the callback reads the socket of this connection itself. Else: callers of this declared name do not greet.
int xc0extrn(const int* flag, const char* name, const char* operation, int* ier);

int xcowhy(int* reason, int* tooltalk, char* peer, char* operation, int* ier);  // -1 outside events
int xcotwhy(int flag, int reason, int tooltalk, const char* const* peer, const char* const* operation);
int xcocle();  // 64 in callbacks of answers and rejections, 12 in those of other events of a connection, else 0
// For the callback of a closure. -1 not a started program, -2 it still runs, -3 unknown, -99 elsewhere. Answers the
// status, or xcocle.
int xcoret(int* status, int* ier);
int xco_dump(int kind);  // writes an XcoTable to the trace

// ---- messages: segments of 1 to 100,000,000 bytes, all but the last "continued"

// A synchronous message returns when its answer can be read; what the peer sends before that goes to its callbacks.
// Inside a callback it is sent asynchronously. 1 the connection is gone, -1 bad length, -2 and -3 not sent, -4 and -5
// no answer, -6 unknown application, -7 an answer is still unread, -8 no sense in the answer, -10 rejected.
int xcosnd(const char* application, const char* operation, const void* data, const int* length, const int* mode,
           const int* continued, int* ier);

// Both readers: size 0 only tells the length; 2 another segment follows, -4 the buffer is too small.
// The answer. -1 none, -3 not received, -5 unknown application, -6 bad end or read already, -7 rejected, -8 no sense.
int xcorcv(const char* application, const char* operation, const int* size, void* buffer, int* length, int* ier);
// The message of this callback. 1 closed, -1 to -3 not received, -5 bad end, -6 another operation, -99 none to read.
int xcorea(const int* size, void* buffer, int* length, int* ier);

// Answers the message of this callback, which else is rejected. Leave notices unanswered: their sender would take that
// for the answer to its next message of the operation. 1 closed, -1 bad length, -2 and -3 not sent, -99 none.
int xcowri(const void* data, const int* length, const int* continued, int* ier);

// ---- starting programs
//
// With count -1 the program is a text and the arguments a list of texts that ends with null. Else the program ends at a
// blank, and the arguments are "count" fields of 80 characters. The first argument is the program's own name. The node
// ends at a blank; "$LOCAL" is this host. A blank name asks for a new one, and xcofrk and xcorfrk always give one.
// -4 not found, -5 not started, -6 it did not call back; from other hosts 7 less; -15 the name is in use.

int xcofrk(const char* program, const void* arguments, const int* count, const int* mode, char* name, XcoCallback,
           int* ier);
int xcoexe(const char* node, const char* program, const void* arguments, const int* count, const int* mode, char* name,
           const char* operation, int* ier);
int xcorfrk(const char* node, const char* program, const void* arguments, const int* count, const int* mode, char* name,
            const char* operation, int* ier);
// Calls the application (ier 1) or starts it.
int xcorun(char* application, const int* scope, const char* node, const char* program, const void* arguments,
           const int* count, const int* mode, const char* operation, int* ier);
// The same on each node that the exit of the application selects (-2 it failed). The lists last until the next call.
int xcosub(const char* application, void* userOfSelection, void* userOfEach, const char* program, void* arguments,
           int* count, const int* mode, const char* operation, int* nodeCount, char** nodes, char** applications,
           int** statuses, int* ier);
int xcodnfrd(const char* application, const int* kind, XcoExit);  // without one of them: the default, of no nodes
int xcodnfrl(const char* application, const int* kind, const char* name1, const char* name2);

// ---- the loop; time-outs are seconds, -1 none

// Runs until the limit (negative: none) is reached or nothing comes in time. Treated is -1 when it could not wait.
int xcoloop(const int* timeOut, const int* limit, int* treated);
int xconext(const int* timeOut, int* event);      // its socket, -1 none
int xcodis(const int* event /* -1 */, int* ier);  // treats that one; -1 nothing to treat, -2 the socket failed
fd_set* xcofdes(int* highest);                    // for a loop of the program, which frees it with free()
int xcogfd(const char* name, int* socket, int* ier);
int xcogap(const int* socket, char* name, int* ier);
int xc0axi(const void*, const void*, const void*, int* ier);  // foreign descriptors are not served: -4
int xc0rxi(int descriptor, int* ier);                         // -1

// ---- for a host that dispatches commands itself, of which this library has none

int xcolock(const int* flag, const char* name, const void*, const void*);
int xcoexc(const int* event);  // answers -2
// The connection of an event, as xconext tells it, or of those whose closure goes to the named operation.
int xcoinf(int kind, const int* event, const char* name, int* handle, int* flag, int* index);
int xcocal(void*, void*, void*, void*, void*, void*, void*, int* ier);
int xcocheck(void*, void*, void*, void*, void*, void*, void*, int* ier);  // -99

// ---- typed messages: numbered arguments, put into one table and taken from another
//
// Application and operation are only traced by those that put and take. There is one transport: mode 2, which asks for
// another, is refused with -1.

int xt0ttk(const int* mode);
int xt0ini(int* windowMode, const int* mode, int* ier);
int xt0end(int* ier);
int xt0adec(const char* name, XcoCallback, int* ier);
int xt0ddec(const void*, int* ier);
int xt0opr(const char* operation, XcoCallback, int* ier);
int xt0ans(const char* peer, const char* operation, const char* handler, int* ier);

// Those that end in "i" answer their status, and xt0apui takes an XcoInt in place of the pointer. Those with "f" are
// for the file argument, number -1. -1 no such argument or no such value, -4 the buffer is too small.
int xt0apui(const char* application, const char* operation, int number, int type, int, const char* nature,
            const void* value, int size);
int xt0aput(const char* application, const char* operation, const int* number, const int* type, const int*,
            const char* nature, const void* value, const int* size, int* ier);
int xt0fpui(const char* application, const char* operation, const void* data, int size);
int xt0fput(const char* application, const char* operation, const void* data, const int* size, int* ier);
int xt0agei(const char* application, const char* operation, int number, int* type, const void*, char* nature,
            const void** value, int* size);
int xt0aget(const char* application, const char* operation, const int* number, int* type, const void*, char* nature,
            const int* bufferSize, void* buffer, int* size, int* ier);
int xt0fgei(const char* application, const char* operation, const void** value, int* size);
int xt0fget(const char* application, const char* operation, const int* bufferSize, void* buffer, int* size, int* ier);

// In a callback it answers the message. The other two kinds call the application and send; 0 and 4 to 6 do nothing. -20
// no kind.
int xt0msg(const int* kind, const char* application, const char* operation, int* ier);
// In a callback it reads the message. Kinds 2 to 4 read an answer. Both tables begin anew. Other data than a typed
// message become argument 1. -5 it is malformed, which ends the connection; -20 no kind, -21 no memory.
int xt0gmsg(const int* kind, const char* application, const char* operation, int* highest, int* ier);

// ---- these have a second name, with "xc0" for "xco"

#define XCO_TWINS(TWIN) \
  TWIN(ini)             \
  TWIN(dec)             \
  TWIN(gdec)            \
  TWIN(call)            \
  TWIN(ucou)            \
  TWIN(find)            \
  TWIN(clo)             \
  TWIN(nfat)            \
  TWIN(opr)             \
  TWIN(ans)             \
  TWIN(why)             \
  TWIN(snd)             \
  TWIN(rcv)             \
  TWIN(rea) TWIN(wri) TWIN(ret) TWIN(frk) TWIN(exe) TWIN(rfrk) TWIN(next) TWIN(dis) TWIN(loop) TWIN(fdes) TWIN(lock)
#define XCO_DECLARE_TWIN(name) decltype(xco##name) xc0##name;
XCO_TWINS(XCO_DECLARE_TWIN)
}
