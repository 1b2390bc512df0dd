// Reads the data of answers and of messages.
#include "PipeComm/events/Event.h"
#include "PipeComm/events/dispatch.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/messages/wire.h"
#include "PipeComm/traces.h"

namespace qor::xco {
enum { SegmentFollows = 2, NotReceived = -3, TooSmall = -4 };

namespace {
struct Buffer {
  char* bytes;
  int size;
};

constexpr Buffer Nowhere{nullptr, LongestSegment};

int Failed(const Link& link, int failure, int status) {
  Abandon(link, failure);
  return status;
}

// Reads the data whose length is pending, and their trailer; then nothing is pending, or the next segment.
int ReadData(const Link& link, int& pending, Buffer buffer, int& length, int badTrailer) {
  length = pending;
  if (buffer.size == 0) return 0;
  if (buffer.size < pending) return TooSmall;
  if (std::exchange(pending, 0) == 0) return NotReceived;
  if (gucrcvdt(link->handle, buffer.bytes) != 0) {
    length = 0;
    return Failed(link, ReceiveFailed, NotReceived);
  }
  bool continued = false;
  if (int failure = ReadTrailer(link, continued)) return Failed(link, failure, badTrailer);
  if (continued) pending = Interlocutor::NextSegment;
  return continued ? SegmentFollows : 0;
}

// ---- answers

enum { NoneAnnounced = -1, Unknown = -5, BadEnd = -6, Rejected = -7, NoSense = -8 };

int AnnounceAnswer(const Link& link) {
  if (link->pending == Interlocutor::NextSegment) {
    Header header;
    if (int failure = ReadHeader(link, header, patience.piece))
      return Failed(link, failure, failure == WrongContent ? NoSense : NoneAnnounced);
    if (header.IsRequest()) return Failed(link, WrongContent, NoSense);
    if (header.kind == XcoRejection) {
      link->pending = 0;
      return Rejected;
    }
  }
  int failure = ReadDataLength(link, link->pending);
  return failure ? Failed(link, failure, NoneAnnounced) : 0;
}

int ReadAnswer(const Link& link, Buffer buffer, int& length) {
  Event& event = Event::Current();
  bool ofEvent = event.xco_contexte == Event::InAnswer && event.link == link;
  if (ofEvent && event.dataRead) return event.reason == XcoRejection ? Rejected : BadEnd;
  bool announced = ofEvent ? link->pending > 0 : link->pending != Interlocutor::NextSegment;
  int status = announced ? 0 : AnnounceAnswer(link);
  if (status == 0 && IsBroken(link->handle)) {
    link->pending = 0;
    status = NoneAnnounced;
  }
  if (status == 0) status = ReadData(link, link->pending, buffer, length, BadEnd);
  if (ofEvent && link->pending == 0) event.EndData();
  link->UpdateNotification();
  return status;
}

// ---- messages

int AnnounceMessage(Event& event) {
  const Link& link = event.link;
  if (std::exchange(event.pending, 0) == Interlocutor::NextSegment) {
    Header header;
    if (int failure = ReadKind(link, header.kind, patience.nextSegment)) return Failed(link, failure, -1);
    if (!header.IsRequest()) return Failed(link, WrongContent, -1);
    if (int failure = ReadOperation(link, header.operation)) return Failed(link, failure, -3);
    if (header.operation != event.operation) return Failed(link, WrongContent, -6);
  }
  int failure = ReadDataLength(link, event.pending);
  if (failure == Closed || failure == EmptyPiece) return Failed(link, failure, 1);
  return failure ? Failed(link, failure, failure == TimedOut ? -1 : -2) : 0;
}

int ReadMessageData(Event& event, Buffer buffer, int& length) {
  int status = ReadData(event.link, event.pending, buffer, length, -5);
  if (event.pending == 0) event.EndData();
  return status;
}

int ReadMessage(Event& event, Buffer buffer, int& length) {
  if (!(event.xco_contexte & Event::MayRead) || event.dataRead) return -99;
  if (event.link->ending) return 1;
  if (int status = event.pending > 0 ? 0 : AnnounceMessage(event)) {
    xco_demande_fin(event.link);
    return status;
  }
  return ReadMessageData(event, buffer, length);
}
}  // namespace

int zcorcv(const Name& application, std::span<char> buffer, int& length) {
  length = 0;
  Link link = FindInterlocutor(application);
  return link ? ReadAnswer(link, {buffer.data(), int(buffer.size())}, length) : Unknown;
}

int zcorea(std::span<char> buffer, int& length) {
  static constexpr StatusText texts[] = {{0, "    -> execution OK !\n"},
                                         {1, "    -> Connexion closed  \n"},
                                         {-99, "    -> invalid execution contexte\n"},
                                         {-4, "    -> unsufficient buffer length \n"},
                                         {-3, "    -> error receiving data size\n"},
                                         {-2, "    -> no data to receive/wait error\n"},
                                         {-1, "    -> error receiving data \n"}};
  length = 0;
  int status = ReadMessage(Event::Current(), {buffer.data(), int(buffer.size())}, length);
  std::size_t filled = std::size_t(length) <= buffer.size() ? length : 0;
  std::ranges::fill(buffer.subspan(filled), 0);
  return Traced("[%5d]zcorea : ier = %d ", status, texts);
}

// A failure here only breaks the connection, so that the next event tells the program of its closure.
void xco_a_la_trappe() {
  Event& event = Event::Current();
  const Link& link = event.link;
  int length = 0;
  while (!event.dataRead && !link->ending) {
    if (event.reason == XcoAnswer)
      ReadAnswer(link, Nowhere, length);
    else if (event.pending > 0 || AnnounceMessage(event) == 0)
      ReadMessageData(event, Nowhere, length);
    else
      return;
  }
  if (event.reason == XcoMessage && !event.answered) SendRejection(link, event.operation);
}
}  // namespace qor::xco
