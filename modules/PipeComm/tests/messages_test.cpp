// The protocol, with the test as the other end of the wire.
#include <thread>

#include "PipeComm/tests/site.h"
#include "system/sockets.h"

SITE_TEST(Wire, CarriesTheseBytesOfMessages) {
  const struct {
    int mode, continued;
    std::string data, bytes;
  } messages[] = {{XcoAsynchronous, 0, "abc",
                   "\0\0\0\6V001MS"
                   "\0\0\0\10DRAW    "
                   "\0\0\0\3abc"
                   "\0\0\0\4FINM"s},
                  {XcoSynchronous, 1, "\0"s,
                   "\0\0\0\6V001MS"
                   "\0\0\0\10DRAW    "
                   "\0\0\0\1\0"
                   "\0\0\0\4CONT"s},
                  {XcoAsNotice, 0, "hello",
                   "\0\0\0\6V001NT"
                   "\0\0\0\10DRAW    "
                   "\0\0\0\5hello"
                   "\0\0\0\4FINM"s},
                  {XcoAsNotice, 1, std::string(66051, 'x'),
                   "\0\0\0\6V001NT"
                   "\0\0\0\10DRAW    "
                   "\0\1\2\3"s +
                       std::string(66051, 'x') + "\0\0\0\4CONT"s}};

  Wire peer = Wire::Called("PEER    ");
  for (const auto& [mode, continued, data, bytes] : messages) {
    EXPECT_EQ(Send("PEER    ", "DRAW    ", data, mode, continued), 0);
    EXPECT_EQ(peer.Receive(bytes.size()), bytes);
  }
  for (int length : {0, -1, 100'000'001}) {
    int mode = XcoAsNotice, last = 0;
    EXPECT_EQ(Status(xcosnd, "PEER    ", "DRAW    ", "x", &length, &mode, &last), -1);
  }
  EXPECT_EQ(Send("PEER\0\0\0\0", "DRAW    ", "x", XcoAsNotice), -6);
  EXPECT_EQ(peer.Waiting(), "");
}

SITE_TEST(Wire, CarriesTheseBytesOfAnswers) {
  const struct {
    const char* kind;
    std::function<void()> callback;
    std::string bytes;
  } cases[] = {{"MS",
                [] {
                  Echo();
                  EXPECT_EQ(Answer("again"), -99);
                },
                "\0\0\0\6V001AN"
                "\0\0\0\10WORK    "
                "\0\0\0\2hi"
                "\0\0\0\4FINM"s},
               {"MS",
                [] {
                  Answer("a", 1);
                  Answer("b");
                },
                "\0\0\0\6V001AN"
                "\0\0\0\10WORK    "
                "\0\0\0\1a"
                "\0\0\0\4CONT"
                "\0\0\0\6V001AN"
                "\0\0\0\10WORK    "
                "\0\0\0\1b"
                "\0\0\0\4FINM"s},
               {"MS", [] { EXPECT_EQ(Answer(""), -1); },
                "\0\0\0\6V001NO"
                "\0\0\0\10WORK    "s},
               {"NT", [] {}, ""}};

  Declare("SERVER  ");
  Wire peer = Wire::Accepted("SERVER  ");
  for (const auto& [kind, callback, bytes] : cases) {
    On("WORK    ", callback);
    peer.Send(Segment(kind, "WORK    ", "hi"));
    EXPECT_EQ(Loop(), 1);
    EXPECT_EQ(peer.Waiting(), bytes);
  }
  peer.Send(Segment("MS", "UNKNOWN ", "a", "CONT") + Segment("MS", "UNKNOWN ", "b"));
  EXPECT_EQ(Loop(), 1);
  EXPECT_EQ(peer.Waiting(),
            "\0\0\0\6V001NO"
            "\0\0\0\10UNKNOWN "s);
}

SITE_TEST(Messages, AreReadSegmentBySegment) {
  On("WORK    ", [] {
    char buffer[] = "??????", peer[9] = "", operation[9] = "";
    int size = 2, length = 0, reason = 0, tooltalk = 0;
    EXPECT_EQ(Status(xcorea, &size, buffer, &length), -4);
    EXPECT_EQ(length, 3);
    EXPECT_EQ(Status(xcorea, &(size = 5), buffer, &length), 2);
    EXPECT_EQ(std::string(buffer, 6), "one\0\0?"s);
    for (const Reading& next : {Reading{2, std::string(5000, '2')}, Reading{0, "three"}, Reading{-99, ""}})
      EXPECT_EQ(Read(), next);
    EXPECT_EQ(Status(xcowhy, &reason, &tooltalk, peer, operation), 0);
    EXPECT_EQ(std::tuple(reason, tooltalk, peer + ""s, operation + ""s, xcocle()),
              std::tuple(1, 1, "XCO_0001", "WORK    ", 12));
  });
  Declare("SERVER  ");
  Wire peer = Wire::Accepted("SERVER  ");
  peer.Send(Segment("MS", "WORK    ", "one", "CONT") + Segment("MS", "WORK    ", std::string(5000, '2'), "CONT") +
            Piece("V999MS") + Segment("MS", "WORK    ", "three").substr(10));
  EXPECT_EQ(Loop(), 1);
  EXPECT_EQ(TakeEvents(), Texts{"1 XCO_0001 WORK    "});
  EXPECT_EQ(std::tuple(Read().first, Answer("late"), xcocle()), std::tuple(-99, -99, 0));
}

SITE_TEST(Messages, MayHaveAHundredMillionBytes) {
  Wire peer = Wire::Called("PEER    ");
  std::jthread reader([&] { EXPECT_TRUE(peer.Receive(100'000'034).ends_with("xx\0\0\0\4FINM"s)); });
  EXPECT_EQ(Send("PEER    ", "BIG     ", std::string(100'000'000, 'x'), XcoAsNotice), 0);
}

SITE_TEST(SynchronousAnswers, WaitUntilTheyAreRead) {
  Wire peer = Wire::Called("PEER    "), other = Wire::Called("OTHER   ");
  peer.Send(Segment("AN", "WORK    ", "first", "CONT") + Segment("AN", "WORK    ", "second") +
            Segment("NO", "WORK    ", "") + Segment("AN", "WORK    ", "half", "CONT") + Segment("NO", "WORK    ", "") +
            Segment("AN", "WORK    ", "last"));
  ASSERT_EQ(Send("PEER    ", "WORK    ", "?", XcoSynchronous), 0);
  EXPECT_EQ(Send("OTHER   ", "WORK    ", "?", XcoSynchronous), -7);
  EXPECT_EQ(Loop(), 0) << "the loop leaves the answer alone";
  char small[2];
  int size = sizeof small, length = 0;
  EXPECT_EQ(Status(xcorcv, "PEER    ", "WORK    ", &size, small, &length), -4);
  EXPECT_EQ(length, 5);
  EXPECT_EQ(Receive("PEER    "), Reading(2, "first"));
  EXPECT_EQ(Send("PEER    ", "WORK    ", "?", XcoSynchronous), -7);
  EXPECT_EQ(Receive("PEER    "), Reading(0, "second"));
  EXPECT_EQ(Ask("PEER    ", "WORK    ", "?"), "-10");
  EXPECT_EQ(Ask("PEER    ", "WORK    ", "?"), "half");
  EXPECT_EQ(Receive("PEER    ").first, -7);
  other.EndSending();
  EXPECT_EQ(Ask("OTHER   ", "WORK    ", "?"), "-4");
  EXPECT_EQ(Receive("OTHER   ").first, -1);
  EXPECT_EQ(Ask("PEER    ", "WORK    ", "?"), "last") << "neither a rejection nor a lost peer spoils the next exchange";
  EXPECT_EQ(Receive("NOBODY  ").first, -5);
}

SITE_TEST(SynchronousAnswers, AreToldFromWhatCrossesThem) {
  Wire peer = Wire::Called("PEER    ");
  On("CROSSING", Echo);
  On("HANDLER ", [] { EXPECT_EQ(Receive("PEER    "), Reading(0, "to the earlier")); });
  Status(xcoans, "PEER    ", "WORK    ", "HANDLER ");
  Send("PEER    ", "WORK    ", "earlier", XcoAsynchronous);
  Send("PEER    ", "XC0ALIAS", "ME      ", XcoAsynchronous);
  peer.Send(Segment("AN", "WORK    ", "to the earlier") + Segment("MS", "CROSSING", "mine") +
            Segment("NO", "XC0ALIAS", "") + Segment("AN", "WORK    ", "to the later"));
  EXPECT_EQ(Ask("PEER    ", "WORK    ", "later"), "to the later");
  EXPECT_EQ(TakeEvents(), (Texts{"9 PEER     WORK    ", "1 PEER     CROSSING"}));
  EXPECT_TRUE(peer.Waiting().ends_with(Segment("AN", "CROSSING", "mine")));

  On("CROSSING", [] { throw 7; });
  peer.Send(Segment("NT", "CROSSING", "x") + Segment("AN", "WORK    ", "to the earlier") +
            Segment("AN", "WORK    ", "to the later"));
  EXPECT_THROW(Ask("PEER    ", "WORK    ", "earlier"), int);
  EXPECT_EQ(Ask("PEER    ", "WORK    ", "later"), "to the later");
}

SITE_TEST(AsynchronousAnswers, FollowTheirRoutes) {
  Wire peer = Wire::Called("PEER    ");
  std::vector<Reading> readings;
  On("READS   ", [&] {
    EXPECT_EQ(xcocle(), 64);
    for (int i = 0; i < 3; ++i) readings.push_back(Receive("PEER    "));
  });
  On("IGNORES ");
  Status(xcoans, "PEER    ", "A       ", "READS   ");
  Status(xcoans, "PEER    ", "B       ", "IGNORES ");
  auto twoSegments = [](const char* operation) {
    return Segment("AN", operation, "1", "CONT") + Segment("AN", operation, "2");
  };
  peer.Send(twoSegments("B       ") + twoSegments("NO ROUTE") + twoSegments("A       ") +
            Segment("NO", "B       ", "") + Segment("NO", "A       ", ""));
  EXPECT_EQ(Loop(), 5);
  EXPECT_EQ(TakeEvents(),
            (Texts{"9 PEER     B       ", "9 PEER     A       ", "8 PEER     B       ", "8 PEER     A       "}));
  EXPECT_EQ(readings, (std::vector<Reading>{{2, "1"}, {0, "2"}, {-6, ""}, {-7, ""}, {-7, ""}, {-7, ""}}));
}

SITE_TEST(Messages, ReachTheProcessItself) {
  On("ECHO    ", Echo);
  Declare("ME      ");
  int where = 0;
  EXPECT_EQ(Call("ME      ", XcoGlobal, &where), -2);
  EXPECT_EQ(where, XcoThisProcess);
  char first[9] = "", second[9] = "";
  ASSERT_EQ(Status(xcofind, "ME      ", nullptr, nullptr, first), 0);
  ASSERT_EQ(Status(xcofind, "ME      ", nullptr, nullptr, second), 0);
  EXPECT_EQ(first + ", "s + second, "ME      , XCO_0001");
  Send(first, "ECHO    ", "earlier", XcoAsynchronous);
  EXPECT_EQ(Ask(second, "ECHO    ", "two"), "two");
  EXPECT_EQ(Ask(first, "ECHO    ", "one"), "one");
  EXPECT_EQ(Ask("XCO_0002", "ECHO    ", "back"), "back");
}

SITE_TEST(Callbacks, MayUseTheLibrary) {
  Declare("SERVER  ");
  Wire first = Wire::Accepted("SERVER  "), second = Wire::Accepted("SERVER  ");
  On("ECHO    ", Echo);
  On("NESTED  ", [&] {
    EXPECT_EQ(Send("XCO_0002", "RELAY   ", "?", XcoSynchronous), 0) << "and does not wait";
    second.Send(Segment("MS", "ECHO    ", "inner"));
    EXPECT_EQ(Loop(), 1) << "and leaves the unread data of this message alone";
    Echo();
  });
  On("THROWS  ", [] { throw 7; });
  On("CLOSES  ", [] {
    xcoclo("XCO_0001");
    EXPECT_EQ(std::pair(Read().first, Answer("late")), std::pair(1, 1));
  });
  first.Send(Segment("MS", "NESTED  ", "outer") + Segment("MS", "THROWS  ", "x") + Segment("MS", "CLOSES  ", "x"));
  EXPECT_THROW(Loop(), int);
  EXPECT_EQ(first.Waiting(), Segment("AN", "NESTED  ", "outer") + Segment("NO", "THROWS  ", ""));
  EXPECT_EQ(second.Waiting(), Segment("MS", "RELAY   ", "?") + Segment("AN", "ECHO    ", "inner"));
  EXPECT_EQ(Loop(), 1);
  EXPECT_TRUE(first.IsClosed());
}

SITE_TEST(Callbacks, KeepTheOrderOfAnswersWhenTheyLoop) {
  Wire peer = Wire::Called("PEER    ");
  On("OTHER   ");
  On("WORK    ", [] {
    std::string data = Read().second;
    EXPECT_EQ(Loop(), data == "first");
    Answer(data);
  });
  peer.Send(Segment("MS", "WORK    ", "first") + Segment("NT", "OTHER   ", "x") + Segment("MS", "WORK    ", "second"));
  EXPECT_EQ(Loop(), 2);
  EXPECT_EQ(peer.Waiting(), Segment("AN", "WORK    ", "first") + Segment("AN", "WORK    ", "second"));
}

SITE_TEST(Callbacks, AreRegisteredAskedForAndRemoved) {
  static std::intptr_t given;
  XcoCallback callback = [](int*, const char*, const char*, std::intptr_t value) { given = value; };
  Wire peer = Wire::Called("PEER    ");
  auto valueGiven = [&] {
    given = -1;
    peer.Send(Segment("NT", "WORK    ", "x"));
    Loop();
    return given;
  };
  int ier = 0;
  EXPECT_EQ(xcodcb("WORK    ", callback, 7, &ier), nullptr);
  EXPECT_EQ(xcodcb("WORK    ", callback, 1, &ier), callback);
  EXPECT_EQ(xc0opr("WORK    ", reinterpret_cast<XcoCallback>(1), &ier), callback);
  EXPECT_EQ(valueGiven(), 7);
  xcoopr("WORK    ", callback, &ier);
  EXPECT_EQ(valueGiven(), 0);
  EXPECT_EQ(xcoopr("WORK    ", nullptr, &ier), callback);
  EXPECT_EQ(valueGiven(), -1);
}

SITE_TEST(Connections, TakeAliasesAndTellOfTheirEnd) {
  EXPECT_EQ(Status(xcoini, nullptr), 2);
  On("WATCH   ");
  Declare("SERVER  ", XcoGlobal, "WATCH   ");
  Wire first = Wire::To(PortOf("SERVER  "));
  first.Send(Greeting + Segment("MS", "XC0ALIAS", "ALICE   "));
  EXPECT_EQ(Loop(), 2);
  EXPECT_EQ(TakeEvents(), Texts{"4 XCO_0001 WATCH   "});
  EXPECT_EQ(first.Waiting(), Segment("NO", "XC0ALIAS", ""));
  Wire second = Wire::Accepted("SERVER  ");
  second.Send(Segment("MS", "XC0ALIAS", "ALICE   ") + Segment("NT", "XC0ALIAS", "BOB     ") +
              Segment("MS", "XC0ALIAS", "TOO LONG!") + Segment("MS", "XC0ALIAS", "XCO_0000"));
  EXPECT_EQ(Loop(), 4);
  second.Close();
  EXPECT_EQ(Loop(), 1);
  EXPECT_EQ(TakeEvents(), Texts{"5 XCO_0002 WATCH   "});

  Listener listener;
  On("AGAIN   ", [&] {
    int status = 0;
    EXPECT_EQ(Status(xcoret, &status), -1);
    EXPECT_EQ(Send("ALICE   ", "WORK    ", "x", XcoAsNotice), 1);
    EXPECT_EQ(Status(xc0cport, "$LOCAL", listener.port, "ALICE   "), 0);
  });
  EXPECT_EQ(Status(xcocnxop, "ALICE   ", "UNKNOWN"), -2);
  EXPECT_EQ(Status(xcocnxop, "ALICE   ", "AGAIN"), 0);
  first.Close();
  EXPECT_EQ(Loop(), 1);
  EXPECT_EQ(TakeEvents(), Texts{"5 ALICE    AGAIN   "});
  EXPECT_EQ(Send("ALICE   ", "WORK    ", "x", XcoAsNotice), 0);
  EXPECT_EQ(listener.Accept().Waiting(), Segment("NT", "WORK    ", "x"));
}

SITE_TEST(Connections, NeverShareAGeneratedName) {
  On("WATCH   ");
  Declare("SERVER  ", XcoUnlisted, "WATCH   ");
  Wire first = Wire::Accepted("SERVER  ");
  char name[9] = "";
  for (int i = 2; i <= 9999; ++i) Status(xcofind, "XCO_0001", nullptr, nullptr, name);
  EXPECT_STREQ(name, "XCO_9999");
  Wire::To(PortOf("SERVER  ")).Send(Greeting);
  Loop(5, 1);
  EXPECT_EQ(TakeEvents(), Texts{"4 XCO_0002 WATCH   "});
}

SITE_TEST(Connections, MayCarryForeignTraffic) {
  int declaration = 1, connection = 0, socket = -1;
  std::string heard;
  On("RAW     ", [&] {
    char bytes[20];
    heard.append(bytes, std::max(qor::sockets::Receive(socket, bytes, sizeof bytes), 0L));
  });
  Declare("SERVER  ");
  EXPECT_EQ(Status(xc0extrn, &declaration, "SERVER  ", "        "), 0);
  Wire peer = Wire::To(PortOf("SERVER  "));
  peer.Send(Segment("NT", "WORK    ", "x") + "plain text");
  EXPECT_EQ(Loop(0, 2), 2) << "no greeting is asked for";
  EXPECT_EQ(Status(xc0extrn, &connection, "XCO_0001", "UNKNOWN "), -2);
  EXPECT_EQ(Status(xc0extrn, &connection, "XCO_0001", "RAW     "), 0);
  Status(xcogfd, "XCO_0001", &socket);
  peer.Close();
  EXPECT_EQ(Loop(), 2);
  EXPECT_EQ(heard, "plain text");
  EXPECT_EQ(TakeEvents(), (Texts{"12 XCO_0001 RAW     ", "5 XCO_0001 RAW     "}));
}

// The library looks ahead in its sockets, which must not hide a message from select or show it one too many.
SITE_TEST(Loops, OfTheProgramSeeEveryMessage) {
  EXPECT_EQ(Loop(-1), -1) << "there is nothing to wait for";
  On("WORK    ");
  Wire peer = Wire::Called("PEER    ");
  for (int i = 0; i < 200; ++i) peer.Send(Segment("NT", "WORK    ", std::string(1 + i % 7, 'x')));
  auto isReadable = [] {
    int highest = 0;
    timeval noWait{};
    std::unique_ptr<fd_set, decltype(&std::free)> set(xcofdes(&highest), std::free);
    return select(highest + 1, set.get(), nullptr, nullptr, &noWait) > 0;
  };
  int treated = 0;
  for (int noWait = 0, event = 0, chosen = -1; isReadable() && treated < 300; ++treated) {
    char name[9] = "";
    xconext(&noWait, &event);
    Status(xcogap, &event, name);
    ASSERT_STREQ(name, "PEER    ");
    ASSERT_EQ(Status(xcodis, &event), -1);
    ASSERT_EQ(Status(xcodis, &chosen), 0);
  }
  EXPECT_EQ(std::pair(treated, TakeEvents().size()), std::pair(200, 200ul));
}

SITE_TEST(Loops, ServeAnyNumberOfPeersInTurn) {
  On("WORK    ");
  Declare("SERVER  ");
  std::vector<Wire> peers;
  for (int i = 0; i < 100; ++i) peers.push_back(Wire::Accepted("SERVER  "));
  for (Wire& peer : peers) peer.Send(Segment("NT", "WORK    ", "1") + Segment("NT", "WORK    ", "2"));
  EXPECT_EQ(Loop(0, 1), 1);
  EXPECT_EQ(Loop(0, 99), 99);
  Texts events = TakeEvents();
  EXPECT_EQ(std::set(events.begin(), events.end()).size(), 100u);
  EXPECT_EQ(Loop(-1, 0), 100);
  EXPECT_EQ(Loop(), 0);
}
