#include "PipeComm/messages/wire.h"

#include "PipeComm/events/Event.h"
#include "PipeComm/traces.h"

namespace qor::xco {
static constexpr struct HeaderText {
  XcoReason kind;
  std::string_view text;
} headers[] = {{XcoMessage, "V001MS"}, {XcoNotice, "V001NT"}, {XcoAnswer, "V001AN"}, {XcoRejection, "V001NO"}};

static constexpr int VersionSize = 4;
static constexpr std::string_view More = "CONT", Last = "FINM";

int ReadPiece(int handle, std::span<char> whole, int seconds) {
  int length = gucrcvln(handle, seconds);
  if (length < 0) return length;
  if (length != int(whole.size())) return WrongLength;
  return gucrcvdt(handle, whole.data()) == 0 ? 0 : ReceiveFailed;
}

int ReadKind(const Link& link, XcoReason& kind, int seconds) {
  char text[6];
  if (int failure = ReadPiece(link->handle, text, seconds)) return failure;
  if (IsTracing()) Trace("[%5d]  from %.8s : %.6s\n", ProcessNumber(), link->peer.Text(), text);
  for (const HeaderText& header : headers)  // any version will do
    if (header.text.ends_with({text + VersionSize, 2})) {
      kind = header.kind;
      return 0;
    }
  return WrongContent;
}

int ReadOperation(const Link& link, Name& operation) {
  char text[Name::Size];
  int failure = ReadPiece(link->handle, text, patience.piece);
  if (!failure) operation = text;
  return failure;
}

int ReadHeader(const Link& link, Header& header, int seconds) {
  if (auto postponed = std::exchange(link->postponed, std::nullopt)) {
    header = {XcoMessage, *postponed};
    return 0;
  }
  int failure = ReadKind(link, header.kind, seconds);
  return failure ? failure : ReadOperation(link, header.operation);
}

int ReadDataLength(const Link& link, int& length) {
  int found = gucrcvln(link->handle, patience.piece);
  if (found <= 0) return found == 0 ? EmptyPiece : found;
  if (found > LongestSegment) return WrongLength;
  length = found;
  return 0;
}

int ReadTrailer(const Link& link, bool& continued) {
  char text[4];
  if (int failure = ReadPiece(link->handle, text, patience.trailer)) return failure;
  std::string_view trailer(text, sizeof text);
  continued = trailer == More;
  return continued || trailer == Last ? 0 : WrongContent;
}

static std::string_view TextOf(XcoReason kind) { return std::ranges::find(headers, kind, &HeaderText::kind)->text; }

// A full socket holds the sender back until the peer reads. But this process cannot read while it sends to itself, and
// a callback keeps all other peers waiting.
static int PatienceWith(const Link& link) {
  return link->self ? patience.piece : Event::IsRunning() ? patience.fullSocket : Forever;
}

int SendSegment(const Link& link, const Header& header, std::string_view data, bool continued) {
  return gucsnd(link->handle, {TextOf(header.kind), header.operation.Bytes(), data, continued ? More : Last},
                PatienceWith(link));
}

int SendRejection(const Link& link, const Name& operation) {
  return gucsnd(link->handle, {TextOf(XcoRejection), operation.Bytes()}, PatienceWith(link));
}

void Abandon(const Link& link, int failure) {
  static constexpr struct {
    int failure;
    const char* text;
  } causes[] = {{Closed, "it closed before a message was whole"},
                {TimedOut, "the rest of a message did not come"},
                {ReceiveFailed, "a piece could not be received"},
                {WrongLength, "a piece has a wrong length"},
                {EmptyPiece, "a piece is empty"},
                {WrongContent, "a piece makes no sense"}};

  for (const auto& cause : causes)
    if (cause.failure == failure)
      Trace("[%5d]  error from %.8s : %s\n", ProcessNumber(), link->peer.Text(), cause.text);
  Break(link->handle);
  link->SetPending(0);
}
}  // namespace qor::xco
