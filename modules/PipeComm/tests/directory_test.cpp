// The applications files, and who finds whom through them.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <grp.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "PipeComm/directory/search.h"
#include "PipeComm/tests/site.h"
#include "system/locks.h"
#include "system/processes.h"

using namespace qor::xco;
namespace fs = std::filesystem;

static constexpr char File[] = ".zalvo.appli";

static std::string Filled(std::string text, std::size_t size, char filler = 0) {
  text.resize(size, filler);
  return text;
}

static std::string RecordBytes(const std::string& name, const std::string& flags, const std::string& host,
                               const std::string& port) {
  return Filled(name + Me().user.Text() + flags + "V001", 256, ' ') + Filled(host, 1280) + Filled(port, 16);
}

static std::string PortBytes(const char* name) { return Piece(std::string(PortOf(name), 0)).substr(0, 4); }

// A live record of somebody else.
static void Plant(const char* name, int scope, const char* user, const std::string& host, int port, int file) {
  NameBlock block = BlockFor(name, scope);
  Name(user).CopyTo(block.user);
  ASSERT_TRUE(Pass().Write(file, block, host, port, 1));
}

SITE_TEST(ApplicationsFile, HoldsTheseBytes) {
  setenv("zalvo_xc0_multi", "shared", 1);

  const struct {
    const char* name;
    int scope;
    const char* flags;
  } declarations[] = {{"GLOBAL  ", 0, "GmX X   "},
                      {"LOCAL   ", 1, "Lm  X   "},
                      {"UNLISTED", 2, nullptr},
                      {"LOCAL MU", 3, "LM  XX  "},
                      {"GLOBALMU", 4, "GMXXXX  "}};

  std::string ofUser, shared;
  for (const auto& [name, scope, flags] : declarations) {
    EXPECT_EQ(Declare(name, scope), 0);
    EXPECT_EQ(Declare(name, scope), -2);
    if (flags) ofUser += RecordBytes(name, flags, Me().host, PortBytes(name));
    if (scope >= 3) shared += RecordBytes(name, flags, Me().host, PortBytes(name));
  }
  Plant("FAR     ", 0, Me().user.Text(), "far", 40000, UserFile);
  EXPECT_EQ(Contents(File), ofUser + RecordBytes("FAR     ", "GmX X   ", "far", "\0\0\x9c\x40"s));
  EXPECT_EQ(Contents("shared"), shared);
  EXPECT_EQ(fs::status(File).permissions(), fs::perms::owner_all);
  int file = open(File, O_RDWR);
  for (auto [offset, held] : {std::pair{0, 0}, {2, 1}, {4, 0}, {1554, 1}})
    EXPECT_EQ(fcolockget(file, offset, 1, slmflock::Exclusive), held) << offset;
}

SITE_TEST(ApplicationsFile, ForgetsProcessesThatAreGone) {
  Signal declared, leave;
  Process killed([&] {
    Declare("KILLED  ");
    declared.Give();
    pause();
  });
  declared.Await();
  Process staying([&] {
    Declare("STAYING ");
    declared.Give();
    leave.Await();
  });
  declared.Await();
  Process locking([&] {
    Pass pass;
    std::ofstream(File, std::ios::app) << "HALF    of a record";
    declared.Give();
    pause();
  });
  declared.Await();
  killed.Kill();
  locking.Kill();

  Process([] {
    EXPECT_EQ(Call("KILLED  "), -1);
    EXPECT_EQ(Contents(File).substr(0, 1552), std::string(1552, 0)) << "the start of the library sweeps";
    EXPECT_EQ(Declare("KILLED  ") | Declare("THIRD   "), 0);
    std::string bytes = Contents(File);
    EXPECT_EQ(bytes.substr(0, 8) + bytes.substr(1552, 8) + bytes.substr(3104, 8), "KILLED  STAYING THIRD   ");
    EXPECT_EQ(bytes.size(), 3 * 1552u);
  }).Join();
  EXPECT_EQ(Contents(File).substr(3104), std::string(1552, 0)) << "an exit erases its records";
  leave.Give();
  staying.Join();
  EXPECT_FALSE(fs::exists(File)) << "the last one takes the file along";
}

SITE_TEST(ApplicationsFile, ThatIsDeletedWhileOneWaitsForItIsMadeAnew) {
  Signal locked, declared, leave;
  Process waiting([&] {
    locked.Await();
    Declare("WAITING ");
    declared.Give();
    leave.Await();
  });
  Process writing([&] {
    locked.Await();
    EXPECT_TRUE(Pass().Write(UserFile, BlockFor("WRITING ", 0), "far", 1, 1));
    declared.Give();
    leave.Await();
  });
  {
    Pass pass;
    locked.Give(2);
    QORSleep(300);
    EXPECT_EQ(fcoclnr(1), 0);
  }
  declared.Await(2);
  EXPECT_EQ(Call("WAITING "), 0);
  EXPECT_EQ(Pass().Find("WRITING ", UserFile).size(), 1u);
  leave.Give(2);
}

SITE_TEST(ApplicationsFile, IsSearchedAndCleanedRecordByRecord) {
  std::ofstream("FCO_LockDebug.dbg").close();
  int count = 0;
  ASSERT_EQ(fcoopn(count), 0);
  for (auto [host, port, mark] : {std::tuple{"a", 1, 0}, {"b", 2, 2}, {"a", 3, 1}})
    ASSERT_EQ(fcowri(UserFile, BlockFor("NAME    ", 0), host, port, mark), 0);
  auto find = [](std::string host, int next) {
    NameBlock names = BlockFor("NAME    ", 1);
    int which = BothFiles, mark = -1, port = fcoli(which, names, host, next, mark);
    return port < 0 ? std::to_string(port) : host + std::to_string(port) + " mark " + std::to_string(mark);
  };
  EXPECT_EQ((Texts{find("", 0), find("", 1), find("", 1), find("", 1), find("b", 0), find("c", 0)}),
            (Texts{"a1 mark 0", "b2 mark 2", "a3 mark 1", "-4", "b2 mark 2", "-4"}));
  EXPECT_EQ(fcocln(UserFile, 1, "a"), 0);
  EXPECT_EQ(fcocln(UserFile, 2, ""), -6);
  EXPECT_EQ((Texts{find("", 0), find("", 1)}), (Texts{"b2 mark 0", "a3 mark 1"})) << "other marks stay";
  EXPECT_EQ(fcoclnr(1), -6);
  EXPECT_EQ(find("", 0), "a3 mark 1");
  EXPECT_EQ(fcowri(SharedFile, BlockFor("NAME    ", 0), "a", 4, 1), -1);
  EXPECT_EQ(fcoclo(AndClose), 0);
  EXPECT_EQ(find("", 0), "-1");
  EXPECT_THAT(Contents("FCO_LockDebug.dbg"),
              testing::MatchesRegex("[0-9]+-Locked\\[.*appli\\] /.*\n[0-9]+-Unlocked.*"));
}

SITE_TEST(ApplicationsFile, ThatCannotBeOpenedLocksNobodyOut) {
  std::ofstream("precious") << "text";
  fs::create_symlink("precious", "link");
  Signal declared, leave;
  Process unlucky([&] {
    setenv("zalvo_xc0_multi", "link", 1);
    EXPECT_EQ(Declare("UNLUCKY "), -1);
    EXPECT_NE(PortOf("UNLUCKY "), 0);
    declared.Give();
    leave.Await();
  });
  declared.Await();
  EXPECT_EQ(Declare("LUCKY   "), 0);
  EXPECT_EQ(Declare("SHARED  ", XcoGlobalShared), -6) << "there is no shared file";
  EXPECT_EQ(Contents("precious"), "text");
  leave.Give();
}

SITE_TEST(ApplicationsFile, ForAllUsersIsOpenToThoseOfItsFolder) {
  constexpr gid_t Team = 5000;
  if (chown(".", 0, Team) != 0) GTEST_SKIP() << "only root can act as two users";
  chmod(".", 0770);
  setenv("zalvo_xc0_multi", "shared", 1);
  auto become = [&](uid_t user) {
    setenv("zalvo_xc0_appli", std::to_string(user).c_str(), 1);
    ASSERT_EQ(setgroups(1, &Team) || setgid(user) || setuid(user), 0);
  };
  Signal declared, leave;
  Process owner([&] {
    become(5001);
    EXPECT_EQ(Declare("SHARED  ", XcoGlobalShared) | Declare("PRIVATE "), 0);
    declared.Give();
    leave.Await();
    _exit(testing::Test::HasFailure());  // checkers of memory cannot look into a process that changed its user
  });
  declared.Await();
  EXPECT_EQ(fs::status("shared").permissions(), fs::perms(0760));
  Process([&] {
    become(5002);
    int where = 0;
    EXPECT_EQ(Call("SHARED  ", XcoGlobalShared, &where), 0);
    EXPECT_EQ(where, XcoOtherUserHere);
    EXPECT_EQ(Call("PRIVATE ", XcoGlobalShared), -1);
    _exit(testing::Test::HasFailure());
  }).Join();
  leave.Give();
}

SITE_TEST(Callers, ReachWhatScopeAndRightsAllow) {
  setenv("zalvo_xc0_multi", "shared", 1);
  const char* names[] = {"SCOPE 0 ", "SCOPE 1 ", "SCOPE 2 ", "SCOPE 3 ", "SCOPE 4 "};

  const struct {
    Identity caller;
    const char* where[5];  // for each scope of the call, of each name; "-" when it is not found
    const char* found;     // by host and user
  } callers[] = {{{"GUEST   ", "home"}, {"-----", "-----", "-----", "---33", "---33"}, "---++"},
                 {{"GUEST   ", "away"}, {"-----", "-----", "-----", "-----", "----4"}, "----+"},
                 {{"OWNER   ", "home"}, {"11-11", "11-11", "-----", "11-11", "11-11"}, "++-++"},
                 {{"OWNER   ", "away"}, {"0---0", "-----", "-----", "-----", "0---0"}, "+---+"}};

  for (int scope : {3, 4}) Plant(names[scope], scope, "OWNER   ", "home", 100 + scope, SharedFile);
  for (const auto& [caller, where, found] : callers) {
    if (caller.user == "OWNER   ")  // the guests, who come first, have a file of their own without these
      for (int scope : {0, 1, 3, 4}) Plant(names[scope], scope, "OWNER   ", "home", 100 + scope, UserFile);
    Pass pass;
    for (int scope = 0; scope <= 4; ++scope) {
      std::string reached;
      for (const char* name : names) {
        auto place = xco_get_port(pass, name, scope, caller);
        reached += place ? char('0' + place->where) : '-';
      }
      EXPECT_EQ(reached, where[scope]) << caller.user.Text() << caller.host << " with scope " << scope;
    }
    std::string reached;
    for (const char* name : names) reached += xco_get_port(pass, name, Wanted{}, caller) ? '+' : '-';
    EXPECT_EQ(reached, found) << caller.user.Text() << caller.host;
    EXPECT_TRUE(xco_get_port(pass, names[4], {"home", "OWNER   "}, caller));
    EXPECT_FALSE(xco_get_port(pass, names[4], {"away", {}}, caller) ||
                 xco_get_port(pass, names[4], {"", "GUEST   "}, caller));
  }
}

SITE_TEST(Declarations, GetTheRightsThatAreLeft) {
  setenv("zalvo_xc0_multi", "shared", 1);
  const std::string here = Me().host, me = Me().user.Text();

  const struct {
    const char* name;
    std::string user, host;
    int rivalScope, scope;
    const char* flags;  // null: no record
  } cases[] = {{"A       ", me, here, 1, 1, nullptr},          {"B       ", me, here, 0, 0, nullptr},
               {"C       ", me, here, 1, 0, "GmX   "},         {"D       ", me, "far", 0, 0, "Gm  X "},
               {"E       ", "GUEST   ", here, 3, 3, "LM  X "}, {"F       ", "GUEST   ", "far", 4, 4, "GMX XX"},
               {"G       ", me, here, 4, 4, nullptr}};

  Declare("FIRST   ");
  for (const auto& [name, user, host, rivalScope, scope, flags] : cases) {
    if (IsShared(rivalScope)) Plant(name, rivalScope, user.c_str(), host, 1, SharedFile);
    if (user == me) Plant(name, rivalScope, user.c_str(), host, 1, UserFile);
    EXPECT_EQ(Declare(name, scope), flags ? 0 : -1) << name;
    LiveRecord last = Pass().Find(name, UserFile).back();
    EXPECT_EQ(last.port, flags ? PortOf(name) : 1) << name;
    EXPECT_TRUE(!flags || Contents(File).find(name + me + flags) != std::string::npos) << name;
  }
  EXPECT_EQ(Declare("H       ", 5), -8);
  EXPECT_EQ(Declare("H       ", 0, "UNKNOWN "), -7);
}

SITE_TEST(Declarations, MayNameTheirPort) {
  int port = Listener().port, scope = XcoGlobal, record = 1, tooHigh = 65536;
  EXPECT_EQ(Status(xc0dport, "FIXED   ", nullptr, &tooHigh, &record, &scope), -1);
  EXPECT_EQ(Status(xc0dport, "FIXED   ", nullptr, &port, &record, &scope), 0);
  EXPECT_EQ(Status(xc0dport, "SECOND  ", nullptr, &port, &record, &scope), -3);
  EXPECT_EQ(Pass().Find("FIXED   ", UserFile).at(0).port, port);
  EXPECT_EQ(Status(xc0cport, "$LOCAL", port + 65536, "CLIENT  "), -2);
  EXPECT_EQ(Status(xc0cport, "127.0.0.1", port, "CLIENT  "), 0);
  EXPECT_EQ(Status(xc0cport, "127.0.0.1", port, "CLIENT  "), 1);
}

SITE_TEST(Callers, GreetAndKeepTheirOwnNamesWhenNobodyAnswers) {
  Listener listener;
  Declare("MINE    ");
  Plant("SILENT  ", 0, Me().user.Text(), Me().host, Listener().port, UserFile);
  Plant("PEER    ", 0, Me().user.Text(), Me().host, listener.port, UserFile);
  EXPECT_EQ(Call("SILENT  "), -2);
  EXPECT_EQ(Pass().Find("MINE    ", UserFile).size(), 1u);
  EXPECT_EQ(Call("PEER    ", XcoUnlisted), -5);
  for (int connection = 0, where = 0; connection < 2; ++connection) {  // the second, as the peer has closed the first
    EXPECT_EQ(Call("PEER    ", 77, &where), 0);
    EXPECT_EQ(where, XcoHere);
    EXPECT_EQ(Call("PEER    "), 0);
    EXPECT_EQ(listener.Accept().Waiting(), Greeting);
  }
}

SITE_TEST(Callers, AskTheDirectoryOfAnotherHost) {
  Signal declared;
  Process far([&] {
    setenv("zalvo_xc0_appli", "far", 1);
    On("ECHO    ", Echo);
    Declare("FAR     ");
    declared.Give();
    Loop(-1, 4);
  });
  declared.Await();
  EXPECT_EQ(Call("FAR     "), -1);
  setenv("zalvo_xc0_rem_disp", CHILD, 1);
  setenv("zalvo_xc0_rem_env", "far", 1);
  EXPECT_EQ(Call("NOBODY  "), -1);
  EXPECT_THAT(Ask("XC0XC0X0", "DESCRIBE", "?"), testing::MatchesRegex("\\[QK9XYCOM\\]\\[[^ ]+\\]\\[ENV=far\\]"));
  Ask("XC0XC0X0", "END     ", "0");  // it is started anew
  char second[9] = "";
  EXPECT_EQ(Call("FAR     ") | Status(xcofind, "FAR     ", Me().host.c_str(), Me().user.Text(), second), 0);
  EXPECT_EQ(Ask("FAR     ", "ECHO    ", "1") + Ask(second, "ECHO    ", "2"), "12");
}

SITE_TEST(Directories, AnswerWithTheseBytes) {
  Plant("NAME    ", 0, "OWNER   ", "home", 40000, UserFile);
  const std::string found = Filled(
                        "\7\0\0\0"
                        "\0\0\0\0"
                        "\0\0\x9c\x40"
                        "\0\0\0\2"
                        "home"s,
                        280),
                    missing = Filled(
                        "\7\0\0\0"
                        "\xff\xff\xff\xff"
                        "\xff\xff\xff\xff"
                        "\0\0\0\2"s,
                        280);
  for (auto [kindAndScope, expected] : {std::pair{"CALL\0\0\0\0"s, found},
                                        {"CALL\0\0\0\1"s, missing},
                                        {"FIND\0\0\0\0"s, found},
                                        {"WHAT\0\0\0\0"s, missing}}) {
    std::string request = "\7\0\0\0"s + kindAndScope + "\0\0\0\2"s + "NAME    " + Filled("", 8) + "OWNER   " +
                          Filled("", 257) + Filled("away", 263),
                answer(280, '?');
    zcoFindAppl(request.data(), answer.data());
    EXPECT_EQ(answer, expected) << kindAndScope;
  }
}

SITE_TEST(OlderFiles, HoldTheseBytes) {
  setenv("zalvo_xc0_416mode", "exclusive", 1);
  setenv("zalvo_xc0_multi_416", "older shared", 1);
  auto littleEndian = [](const char* name) { return std::string{char(PortOf(name)), char(PortOf(name) >> 8), 0, 0}; };
  Pass(Generation::Older).Write(UserFile, BlockFor("FAR     ", 0), "far", 40000, 1);
  EXPECT_EQ(Call("FAR     ", XcoLocal), -5);
  EXPECT_EQ(Declare("FAR     "), -1) << "for this host alone";
  EXPECT_EQ(Declare("SHARED  ", XcoLocalShared), 0);
  EXPECT_EQ(Contents("older"), Filled("FAR     far", 264) + "\x40\x9c\0\0"s + Filled("FAR     " + Me().host, 264) +
                                   littleEndian("FAR     "));
  EXPECT_EQ(Contents("older shared"),
            RecordBytes("SHARED  ", "LM  XX  ", "GLOBALMU:" + Me().host, littleEndian("SHARED  ")));
  EXPECT_EQ(Contents(File), "");
  On("ECHO    ", Echo);
  EXPECT_EQ(Call("SHARED  "), 0);
  EXPECT_EQ(Ask("SHARED  ", "ECHO    ", "myself"), "myself");
}

SITE_TEST(OlderFiles, AreUsedAsTheModeSays) {
  const struct {
    const char *mode, *name, *reaches;
  } modes[] = {{"", "OFF     ", "+-++"},
               {"exclusive", "ONLY    ", "-++-"},
               {"on", "BOTH    ", "++++"},
               {"client", "CLIENT  ", "++++"}};

  Signal declared, leave;
  std::vector<Process> servers;
  for (const auto& server : modes)
    servers.emplace_back([&] {
      setenv("zalvo_xc0_416mode", server.mode, 1);
      EXPECT_EQ(Declare(server.name), 0);
      declared.Give();
      leave.Await();
    });
  declared.Await(4);
  for (const auto& caller : modes)
    Process([&] {
      setenv("zalvo_xc0_416mode", caller.mode, 1);
      std::string reached;
      for (const auto& server : modes) reached += Call(server.name) == 0 ? '+' : '-';
      EXPECT_EQ(reached, caller.reaches) << caller.mode;
      EXPECT_EQ(Declare("BOTH    "), -1) << caller.mode;
    }).Join();
  leave.Give(4);
}
