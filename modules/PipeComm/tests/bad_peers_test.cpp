// Peers that break the protocol lose their connection, and nobody else loses anything.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/resource.h>

#include <random>

#include "PipeComm/tests/site.h"
#include "PipeComm/transport/limits.h"
#include "system/processes.h"
#include "system/sockets.h"

using qor::xco::patience;
using testing::HasSubstr;

static const std::string start = Piece("V001MS") + Piece("WORK    "), whole = Segment("MS", "WORK    ", "data");

static void ExpectServed(const Wire& honest) {
  honest.Send(Segment("MS", "ECHO    ", "still there"));
  Loop();
  EXPECT_EQ(honest.Waiting(), Segment("AN", "ECHO    ", "still there"));
}

static Wire ServeWithHonestPeer() {
  On("ECHO    ", Echo);
  On("WATCH   ");
  Declare("SERVER  ", XcoGlobal, "WATCH   ");
  return Wire::Accepted("SERVER  ");
}

SITE_TEST(BadPeers, AreClosedAndReported) {
  constexpr int NotCalled = 99;

  const struct {
    std::string bytes;
    int status;  // that the callback gets when it reads
    const char* traced;
  } cases[] = {{"GET / HTTP/1.0\r\n\r\n", NotCalled, "wrong length"},
               {"\xff\xff\xff\xfe", NotCalled, "could not be received"},
               {Piece(""), NotCalled, "wrong length"},
               {Piece("V001XX") + Piece("WORK    "), NotCalled, "no sense"},
               {Piece("V001MS") + Piece("WORK"), NotCalled, "wrong length"},
               {whole.substr(0, 2), NotCalled, "could not be received"},
               {start, NotCalled, "did not come"},
               {start + "\x7f\xff\xff\xff", -2, "wrong length"},
               {start + "\x05\xf5\xe1\x01", -2, "wrong length"},  // one more than the most
               {start + "\x80\0\0\0"s, -2, "could not be received"},
               {start + Piece(""), 1, "empty"},
               {whole.substr(0, whole.size() - 10), -3, "could not be received"},
               {start + Piece("data"), -5, "did not come"},
               {Segment("MS", "WORK    ", "data", "STOP"), -5, "no sense"},
               {Segment("MS", "WORK    ", "data", "CONT"), -1, "did not come"},
               {Segment("MS", "WORK    ", "data", "CONT") + Segment("AN", "WORK    ", "data"), -1, "no sense"},
               {Segment("MS", "WORK    ", "data", "CONT") + Segment("MS", "OTHER   ", "data"), -6, "no sense"}};

  patience = {0, 0, 0, 0, 0};  // all that will come is there at once
  EnableTraces();
  Wire honest = ServeWithHonestPeer();
  for (bool reads : {true, false})
    for (const auto& [bytes, expected, traced] : cases) {
      SCOPED_TRACE(testing::PrintToString(bytes));
      int status = NotCalled;
      On("WORK    ", [&] {
        while (reads && (status = Read().first) == 2) continue;
      });
      Wire peer = Wire::Accepted("SERVER  ");
      std::size_t tracedBefore = Contents("xco_traces.out").size();
      peer.Send(bytes);
      Loop();
      EXPECT_TRUE(peer.IsClosed());
      EXPECT_EQ(status, reads ? expected : NotCalled);
      EXPECT_TRUE(status != NotCalled || TakeEvents().back().starts_with("5 ")) << "somebody is told";
      EXPECT_THAT(Contents("xco_traces.out").substr(tracedBefore), HasSubstr(traced));
      ExpectServed(honest);
    }
}

SITE_TEST(BadPeers, AreNotAcceptedWithoutTheirGreeting) {
  Wire honest = ServeWithHonestPeer();
  for (const std::string& greeting : {""s, Piece("EXTERNE"), Piece("INTERNE     "), "\x7f\xff\xff\xff"s}) {
    Wire peer = Wire::To(PortOf("SERVER  "));
    peer.Send(greeting);
    Loop();
    EXPECT_TRUE(peer.IsClosed());
  }
  EXPECT_EQ(TakeEvents(), Texts{});
  ExpectServed(honest);
}

// Gives this process a network of its own, in which all of 10.x.x.x is at hand.
static bool EnterOwnNetwork() {
  if (unshare(CLONE_NEWNET) != 0 && unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) return false;
  ifreq up{{"lo"}, {.ifru_flags = IFF_UP}}, address{{"lo:1"}, {.ifru_addr = {AF_INET, {0, 0, 10, 0, 0, 1}}}};
  int socket = qor::sockets::Open();
  return ioctl(socket, SIOCSIFFLAGS, &up) == 0 && ioctl(socket, SIOCSIFADDR, &address) == 0;
}

SITE_TEST(BadPeers, OnOtherHostsDoNotReachLocalNames) {
  if (!EnterOwnNetwork()) GTEST_SKIP() << "no network of its own can be made here";
  On("WATCH   ");
  Declare("LOCAL   ", XcoLocal, "WATCH   ");
  Declare("GLOBAL  ", XcoGlobal, "WATCH   ");
  auto accepts = [](const char* name, const char* from) {
    int socket = qor::sockets::Open();
    EXPECT_EQ(qor::sockets::Bind(socket, 0, inet_addr(from)), 0);
    EXPECT_EQ(qor::sockets::Connect(socket, inet_addr("10.0.0.1"), PortOf(name)), 0);
    Wire(socket).Send(Greeting);
    Loop();
    return !TakeEvents().empty();
  };
  EXPECT_TRUE(accepts("GLOBAL  ", "10.0.0.2"));
  EXPECT_TRUE(accepts("LOCAL   ", "10.0.0.1"));
  EXPECT_FALSE(accepts("LOCAL   ", "10.0.0.2"));
}

SITE_TEST(BadPeers, FailTheExchangeThatWaitsForThem) {
  const std::string answer = Piece("V001AN") + Piece("WORK    ");

  const struct {
    std::string bytes;
    int sent, received;
  } cases[] = {{"garbage!", -8, -1},
               {Piece("V001XX"), -8, -1},
               {answer, -4, -1},
               {answer + "\x7f\xff\xff\xff", -8, -1},
               {answer + Piece("data").substr(0, 6), 0, -3},
               {answer + Piece("data") + Piece("STOP"), 0, -6}};

  patience = {0, 0, 0, 0, 0};
  On("WATCH   ");
  for (const auto& [bytes, sent, received] : cases) {
    SCOPED_TRACE(testing::PrintToString(bytes));
    Wire peer = Wire::Called("PEER    ");
    Status(xcocnxop, "PEER    ", "WATCH");
    peer.Send(bytes);
    EXPECT_EQ(Send("PEER    ", "WORK    ", "?", XcoSynchronous), sent);
    EXPECT_EQ(Receive("PEER    ").first, received);
    EXPECT_TRUE(peer.IsClosed());
    Loop();
    EXPECT_EQ(TakeEvents(), Texts{"5 PEER     WATCH   "});
  }
}

SITE_TEST(BadPeers, ThatReadNoAnswersHoldNobodyUpForEver) {
  patience.fullSocket = 0;
  patience.piece = 0;
  Wire honest = ServeWithHonestPeer(), deaf = Wire::Accepted("SERVER  ");
  const std::string flood(40'000'000, 'x');
  On("FLOOD   ", [&] { EXPECT_EQ(Answer(flood), -3); });
  deaf.Send(Segment("MS", "FLOOD   ", "?"));
  ExpectServed(honest);
  EXPECT_TRUE(deaf.IsClosed());

  Wire answering = Wire::Called("PEER    ");
  On("HANDLER ", [&] {
    int none = 0, length = 0;
    Status(xcorcv, "PEER    ", "WORK    ", &none, nullptr, &length);
    EXPECT_EQ(Send("PEER    ", "FLOOD   ", flood, XcoAsNotice), -3);
  });
  Status(xcoans, "PEER    ", "WORK    ", "HANDLER ");
  answering.Send(Segment("AN", "WORK    ", "announced and never read"));
  EXPECT_EQ(Loop(), 2) << "the answer and the closure";

  char me[9] = "";
  Status(xcofind, "SERVER  ", nullptr, nullptr, me);
  EXPECT_EQ(Send(me, "FLOOD   ", flood, XcoAsNotice), -3) << "this process cannot read while it sends";
}

SITE_TEST(BadPeers, ThatDripTheirBytesRunOutOfTime) {
  patience.piece = 1;
  Wire honest = ServeWithHonestPeer(), slow = Wire::Accepted("SERVER  ");
  Process dripping([&] {
    slow.Send(Segment("NT", "UNKNOWN ", std::string(1000, 'x')).substr(0, 30));
    for (;;) {
      slow.Send("x");
      QORSleep(200);
    }
  });
  EXPECT_EQ(Loop(30, 2), 2);
  EXPECT_EQ(TakeEvents(), Texts{"5 XCO_0002 WATCH   "});
  dripping.Kill();
}

SITE_TEST(BadPeers, ThatUseUpAllDescriptorsCostNoDeclaration) {
  Wire honest = ServeWithHonestPeer(), tooMany = Wire::To(PortOf("SERVER  "));
  rlimit before, none;
  getrlimit(RLIMIT_NOFILE, &before);
  int lowestFree = qor::sockets::Open();
  qor::sockets::Close(lowestFree);
  setrlimit(RLIMIT_NOFILE, &(none = {rlim_t(lowestFree), before.rlim_max}));
  int noWait = 0, limit = 100, treated = 0, ier = 0;
  char name[8];
  xcoloop(&noWait, &limit, &treated);
  xcofind("SERVER  ", nullptr, nullptr, name, &ier);
  setrlimit(RLIMIT_NOFILE, &before);
  EXPECT_EQ(std::pair(treated, ier), std::pair(1, -2));
  EXPECT_TRUE(tooMany.IsClosed());
  EXPECT_EQ(Status(xcofind, "SERVER  ", nullptr, nullptr, name), 0);
  ExpectServed(honest);
}

static long PeakMegabytes() {
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss / 1024;
}

SITE_TEST(BadPeers, CostNoMemoryForWhatNobodyReads) {
  Wire honest = ServeWithHonestPeer();
  Wire greedy = Wire::Accepted("SERVER  ");
  Process sender([&] { greedy.Send(Segment("NT", "UNKNOWN ", std::string(100'000'000, 'x'))); });
  long before = PeakMegabytes();
  EXPECT_EQ(Loop(30, 1), 1);
  EXPECT_LT(PeakMegabytes() - before, 10);
  ExpectServed(greedy);
}

// Sound traffic of every kind with a few changes: bytes flipped, lengths replaced, parts cut out or repeated.
static std::string Mutated(std::mt19937& random) {
  static const std::string typed =
      "BXT0\2\0\0\0"
      "\1\0\0\0\x18\0\0\0\2\0\0\0COUNT   \7\0\0\0"
      "\2\0\0\0\x17\0\0\0\1\0\0\0WORD    abc\0FXT0"s;
  static const std::string sound[] = {Segment("MS", "ECHO    ", "data"),
                                      Segment("NT", "ECHO    ", "one", "CONT") + Segment("NT", "ECHO    ", "two"),
                                      Segment("MS", "TYPED   ", typed),
                                      Segment("MS", "XC0ALIAS", "ALIAS   "),
                                      Segment("MS", "UNKNOWN ", std::string(3000, 'x')),
                                      Segment("AN", "ECHO    ", "one", "CONT") + Segment("AN", "ECHO    ", "two"),
                                      Segment("NO", "ECHO    ", "")};
  static const std::string lengths[] = {"\0\0\0\0"s, "\xff\xff\xff\xff", "\x7f\xff\xff\xff", "\xff\xff\xff\x7f",
                                        "\0\1\0\0"s};
  std::string bytes = Greeting;
  for (int i = 1 + random() % 4; i > 0; --i) bytes += sound[random() % std::size(sound)];
  for (int i = random() % 4; i > 0 && !bytes.empty(); --i) {
    std::size_t at = random() % bytes.size(), count = random() % 30;
    switch (random() % 4) {
      case 0:
        bytes[at] ^= char(1 << random() % 8);
        break;
      case 1:
        bytes.replace(at, 4, lengths[random() % std::size(lengths)]);
        break;
      case 2:
        bytes.erase(at, count);
        break;
      default:
        bytes.insert(at, bytes.substr(at, count));
    }
  }
  return bytes;
}

SITE_TEST(BadPeers, OfAnyKindCrashNothing) {
  EnableTraces();  // so that typed messages are dumped too
  Status(xcoini, nullptr);
  Wire honest = ServeWithHonestPeer();
  On("TYPED   ", [] {
    int ofCallback = 1, highest = 0, room = 8, size = 0, type = 0;
    char value[8], nature[8];
    if (Status(xt0gmsg, &ofCallback, "", "", &highest) != 0) return;
    for (int number : {-1, 1, 2}) Status(xt0aget, "", "", &number, &type, nullptr, nature, &room, value, &size);
  });
  std::mt19937 random(testing::UnitTest::GetInstance()->random_seed() * GTEST_FLAG_GET(shuffle));
  for (int round = 0; round < 4000 && !testing::Test::HasFailure(); ++round) {
    std::string bytes = Mutated(random);
    SCOPED_TRACE(testing::PrintToString(bytes));
    Wire peer = Wire::To(PortOf("SERVER  "));
    peer.Send(bytes);
    peer.EndSending();
    ExpectServed(honest);
    EXPECT_TRUE(peer.IsClosed());
    TakeEvents();
  }
}
