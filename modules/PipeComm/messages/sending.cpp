// Sends messages, and waits for the answer to a synchronous one.
#include "PipeComm/events/Event.h"
#include "PipeComm/events/dispatch.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/messages/wire.h"
#include "PipeComm/traces.h"

namespace qor::xco {
struct Sending {
  enum { Gone = 1, BadLength = -1, NoAnswer = -4, Unknown = -6, AnswerUnread = -7, NoSense = -8, Rejected = -10 };
};

static bool IsSegment(std::string_view data) { return !data.empty() && data.size() <= LongestSegment; }

static int Send(const Link& link, const Header& header, std::string_view data, bool continued) {
  int status = SendSegment(link, header, data, continued);
  if (status != 0 && IsBroken(link->handle)) link->SetPending(0);  // no answer can be read any more
  return status == -1 ? Sending::Gone : status;
}

static int GiveUp(const Link& link, int failure) {
  Abandon(link, failure);
  if (failure == WrongLength || failure == WrongContent || failure == EmptyPiece) return Sending::NoSense;
  return failure == ReceiveFailed ? failure : Sending::NoAnswer;
}

// A peer answers in the order in which it was asked, and may send messages of its own in between. So what arrives while
// we wait is one of three things; only the last one ends the wait, the others are delivered as events.
enum class Arrival { PeersOwnMessage, EarlierAnswer, AwaitedAnswer };

// Earlier: how many answers to the same operation are still to come before the awaited one. An answer to what was never
// asked can only be the awaited one.
static Arrival Recognise(const Link& link, const Header& header, const Name& operation, int& earlier) {
  if (header.IsRequest()) return Arrival::PeersOwnMessage;
  bool isEarlier = header.operation == operation ? earlier-- > 0 : link->unanswered.contains(header.operation);
  return isEarlier ? Arrival::EarlierAnswer : Arrival::AwaitedAnswer;
}

static int AwaitAnswer(const Link& link, const Name& operation) {
  Reservation reservation(link);
  int earlier = link->unanswered[operation]++;  // where the wait ends otherwise, the answer comes as an event
  if (link->self && !xco_wait(link)) return Sending::NoSense;
  Header header;
  for (;;) {
    if (int failure = ReadHeader(link, header, Forever)) return GiveUp(link, failure);
    if (Recognise(link, header, operation, earlier) == Arrival::AwaitedAnswer) break;
    Deliver(link, header);
  }
  --link->unanswered[operation];
  if (header.kind == XcoRejection) return Sending::Rejected;
  int length = 0;
  if (int failure = ReadDataLength(link, length)) return GiveUp(link, failure);
  link->SetPending(length);
  return 0;
}

int SendAndWait(const Name& application, const Name& operation, std::string_view data) {
  Link link = FindInterlocutor(application);
  if (!link) return Sending::Unknown;
  if (link->IsReserved()) return Sending::AnswerUnread;
  int status = Send(link, {XcoMessage, operation}, data, false);
  return status != 0 ? status : AwaitAnswer(link, operation);
}

int zcosnd(const Name& application, const Name& operation, std::string_view data, int mode, bool continued) {
  if (!IsSegment(data)) return Sending::BadLength;
  if (mode == XcoSynchronous && !Event::IsRunning()) {
    if (std::ranges::any_of(Interlocutors(), [](const Link& link) { return link->pending > 0; }))
      return Sending::AnswerUnread;
    if (!continued) return SendAndWait(application, operation, data);
  }
  Link link = FindInterlocutor(application);
  if (!link) return Sending::Unknown;
  bool notice = mode == XcoAsNotice;
  int status = Send(link, {notice ? XcoNotice : XcoMessage, operation}, data, continued);
  if (status == 0 && !continued) link->unanswered[operation] += !notice;
  return status;
}

static int Answer(Event& event, std::string_view data, bool continued) {
  if (event.link && event.link->ending) return Sending::Gone;
  if (!IsSegment(data)) return Sending::BadLength;
  if (!(event.xco_contexte & Event::MayAnswer) || event.answered) return -99;
  if ((event.answered = !continued)) event.nextMessage.reset();
  int status = Send(event.link, {XcoAnswer, event.operation}, data, continued);
  if (status != 0) xco_demande_fin(event.link);
  return status;
}

int zcowri(std::string_view data, bool continued) {
  static constexpr StatusText texts[] = {
      {0, "    -> execution OK        \n"},         {1, "    -> Connexion closed  \n"},
      {-99, "    -> invalid execution contexte\n"}, {-3, "    -> error sending data \n"},
      {-2, "    -> error sending size of data \n"}, {-1, "    -> invalid data length \n"}};
  return Traced("[%5d]  zcowri : ier = %d ", Answer(Event::Current(), data, continued), texts);
}
}  // namespace qor::xco
