// Real applications that find and talk to each other, while some of their neighbours misbehave.
#include <unistd.h>

#include <filesystem>
#include <map>

#include "PipeComm/directory/Pass.h"
#include "PipeComm/tests/site.h"
#include "system/processes.h"

static std::string NameOf(int member) { return "APP " + std::to_string(1000 + member); }

static std::string Sender() {
  char peer[8], operation[8];
  int reason = 0, tooltalk = 0;
  Status(xcowhy, &reason, &tooltalk, peer, operation);
  return {peer, 8};
}

static int TakeNumber(int kind, const std::string& application) {
  int highest = 0, first = 1, room = sizeof(int), number = -1;
  EXPECT_EQ(Status(xt0gmsg, &kind, application.c_str(), "TYPED   ", &highest), 0);
  Status(xt0aget, "", "", &first, nullptr, nullptr, nullptr, &room, &number, &room);
  return number;
}

static int SendNumber(int kind, const std::string& application, std::intptr_t number) {
  xt0apui("", "", 1, XcoInt, 0, "NUMBER  ", reinterpret_cast<void*>(number), 0);
  return Status(xt0msg, &kind, application.c_str(), "TYPED   ");
}

// Each member sends every other one a request, a notice and a typed message, and is asked back on the same connection.
// It waits only for members with a lower number, so that there is always one who serves.
static void Member(int me, int count, const Signal& done, const Signal& goOn) {
  std::map<std::string, int> heard;
  On("ASK     ", [&] {
    Echo();
    EXPECT_EQ(Send(Sender().c_str(), "BACK    ", "?", XcoAsNotice), 0);
  });
  On("BACK    ", [&] { ++heard["back " + Sender()]; });
  On("NOTICE  ", [&] { ++heard["notice " + Read().second.substr(0, 8)]; });
  On("ANSWER  ", [&] { heard["answer " + Sender()] += Receive(Sender().c_str()).second == NameOf(me); });
  On("TYPED   ", [&] {
    SendNumber(1, "", TakeNumber(1, "") + me);
    ++heard["typed"];
  });
  On("ECHO    ", Echo);
  ASSERT_EQ(Declare(NameOf(me).c_str()), 0);
  done.Give();
  goOn.Await();

  std::map<std::string, int> expected;
  if (me < count - 1) expected["typed"] = count - 1 - me;
  for (int other = 0; other < count; ++other) {
    if (other == me) continue;
    std::string name = NameOf(other);
    ASSERT_EQ(Call(name.c_str()), 0);
    Status(xcoans, name.c_str(), "ASK     ", "ANSWER  ");
    EXPECT_EQ(Send(name.c_str(), "ASK     ", NameOf(me), XcoAsynchronous), 0);
    EXPECT_EQ(Send(name.c_str(), "NOTICE  ", NameOf(me) + std::string(3000, '.'), XcoAsNotice), 0);
    for (const char* what : {"back ", "notice ", "answer "}) expected[what + name] = 1;
    if (other > me) continue;
    EXPECT_EQ(SendNumber(2, name, 1000 * me), 0);
    EXPECT_EQ(TakeNumber(2, name), 1000 * me + other);
  }
  while (heard != expected && Loop(60, 1) == 1) continue;
  EXPECT_EQ(heard, expected);
}

static void Meet(int count) {
  Signal declared, start, finished, leave, cut;
  // Throughout, other processes write the file, sweep it and are killed while they have it locked.
  Process writers([] {
    for (int round = 0; !std::filesystem::exists("enough"); ++round) {
      Process writer([&] {
        Declare("PASSING ");
        while (round % 2) qor::xco::Pass().Find("PASSING ", 1);
      });
      if (round % 2) {
        QORSleep(5);
        writer.Kill();
      }
    }
  });
  Process victim([&] {
    cut.Await();
    for (int member = 0; member < count; ++member) {
      ASSERT_EQ(Call(NameOf(member).c_str()), 0);
      Send(NameOf(member).c_str(), "ECHO    ", "the first segment of two", XcoAsynchronous, 1);
    }
    Declare("VICTIM  ");
    declared.Give();
    pause();
  });
  std::vector<Process> members;
  for (int me = 0; me < count; ++me)
    members.emplace_back([&, me] {
      Member(me, count, declared, start);
      finished.Give();
      leave.Await();
    });
  declared.Await(count);
  cut.Give();
  declared.Await();
  start.Give(count);
  QORSleep(100);
  victim.Kill();
  finished.Await(count);
  std::filesystem::create_directory("enough");
  writers.Join();

  for (int member = 0; member < count; ++member) EXPECT_EQ(qor::xco::Pass().Find(NameOf(member).c_str(), 1).size(), 1u);
  EXPECT_EQ(Contents(".zalvo.appli").size() % 1552, 0u);
  leave.Give(count);
  members.clear();
  EXPECT_EQ(Call("VICTIM  "), -1);
  EXPECT_EQ(Contents(".zalvo.appli"), "");
}

SITE_TEST(Applications, TwoMeet) { Meet(2); }

SITE_TEST(Applications, FiftyMeet) { Meet(50); }

SITE_TEST(Applications, OnlyOneOfManyGetsAName) {
  Signal start, tried, leave;
  std::vector<Process> rivals;
  for (int i = 0; i < 20; ++i)
    rivals.emplace_back([&] {
      start.Await();
      if (Declare("WANTED  ") == 0) std::filesystem::create_directories("winners/" + std::to_string(i));
      tried.Give();
      leave.Await();
    });
  start.Give(20);
  tried.Await(20);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator("winners"), {}), 1);
  leave.Give(20);
}

// The server is busy, so the sockets of all senders fill up. One of them is killed in the middle of its piece.
SITE_TEST(Applications, LoseNothingToFullSockets) {
  constexpr int Senders = 3, Messages = 20, Size = 1'000'000;
  Signal declared, sending;
  std::vector<Process> senders;
  for (int sender = 0; sender <= Senders; ++sender)
    senders.emplace_back([&] {
      declared.Await();
      ASSERT_EQ(Call("SERVER  "), 0);
      const std::string endless(sender == Senders ? 50 * Size : 0, 'x');
      sending.Give();
      if (sender == Senders) Send("SERVER  ", "DOOMED  ", endless, XcoAsNotice);
      for (int i = 0; i < Messages; ++i)
        EXPECT_EQ(Send("SERVER  ", "DATA    ", std::string(Size, char(i)), XcoAsNotice), 0);
    });
  std::map<std::string, int> received;
  On("DATA    ", [&] { EXPECT_TRUE(Read() == Reading(0, std::string(Size, char(received[Sender()]++)))); });
  On("DOOMED  ", [] { EXPECT_EQ(Read().first, -3); });
  Declare("SERVER  ");
  declared.Give(Senders + 1);
  sending.Await(Senders + 1);
  QORSleep(300);
  senders.back().Kill();
  constexpr int Events = (Senders + 1) * 2 + Senders * Messages + 1;  // with the beginnings and ends of connections
  EXPECT_EQ(Loop(30, Events), Events);
  EXPECT_EQ(received.size(), std::size_t(Senders));
  for (const auto& [sender, count] : received) EXPECT_EQ(count, Messages) << sender;
}
