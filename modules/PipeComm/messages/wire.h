#pragma once
// What crosses a connection. A caller first sends a greeting. Then, in both directions, a segment is four pieces: the
// header ("V001" and its kind), the operation, the data, and "CONT" when another follows or else "FINM". A rejection is
// the first two alone.
#include "PipeComm/registry/peers.h"
#include "PipeComm/transport/connections.h"

namespace qor::xco {
inline constexpr std::string_view GreetingOfOthers = "EXTERNE     ", GreetingOfSelf = "SCHIZOPHRENE";

// Readers answer 0, a failure of gucrcvln or one of these.
enum { WrongLength = -6, WrongContent = -7, EmptyPiece = -8 };

int ReadPiece(int handle, std::span<char> whole, int seconds);

struct Header {
  XcoReason kind = XcoMessage;  // or notice, answer, rejection
  Name operation;

  bool IsRequest() const { return kind == XcoMessage || kind == XcoNotice; }
};

int ReadKind(const Link&, XcoReason& kind, int seconds);
int ReadOperation(const Link&, Name& operation);
int ReadHeader(const Link&, Header&, int seconds);  // both
int ReadDataLength(const Link&, int& length);       // the data then wait for gucrcvdt
int ReadTrailer(const Link&, bool& continued);

// As gucsnd.
int SendSegment(const Link&, const Header&, std::string_view data, bool continued);
int SendRejection(const Link&, const Name& operation);

// Nobody can tell where the next message would begin: the connection ends, and the trace says why.
void Abandon(const Link&, int failure);
}  // namespace qor::xco
