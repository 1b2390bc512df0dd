// Programs that are started and call back.
#include <gmock/gmock.h>
#include <netdb.h>

#include <cstring>
#include <filesystem>

#include "PipeComm/tests/site.h"
#include "PipeComm/transport/connections.h"
#include "system/processes.h"
#include "system/sockets.h"

static const char* const plain[] = {"child", nullptr};
static const int asList = -1, seconds = 30, dontWait = XcoDontWait;

static int Execute(const char* node, const char* program, const int& mode, char* name,
                   const char* operation = nullptr) {
  return Status(xcoexe, node, program, plain, &asList, &mode, name, operation);
}

SITE_TEST(Programs, GetTheirArguments) {
  const std::filesystem::path child = CHILD;
  setenv("PATH", ("/nowhere:" + child.parent_path().string()).c_str(), 1);
  setenv("PANELV2ODOTOP", "secret", 1);
  std::filesystem::create_symlink(child, "here");
  const char* list[] = {"name", "two words", nullptr};
  const std::string fields = std::string(80, 'a') + "b\0"s + std::string(78, ' ');

  const struct {
    const char* program;
    const void* arguments;
    int count;
    std::string name, described;
  } starts[] = {{CHILD, list, -1, "XCO_0001", "[name][two words]"},
                {"PipeCommChild and more", nullptr, 0, "XCO_0002", "[PipeCommChild]"},
                {"here ", fields.data(), 2, "XCO_0003", "[" + std::string(80, 'a') + "][b]"}};

  for (const auto& start : starts) {
    char name[9] = "";
    ASSERT_EQ(Status(xcofrk, start.program, start.arguments, &start.count, &seconds, name, nullptr), 0);
    EXPECT_EQ(name, start.name);
    EXPECT_EQ(Ask(name, "DESCRIBE", "?"), start.described);
  }
  EXPECT_STREQ(getenv("PANELV2ODOTOP"), "secret");
}

SITE_TEST(Programs, AreKnownByNameAndTellTheirExitStatus) {
  int status = 0, ier = 0;
  On("WATCH   ", [&] { ier = Status(xcoret, &status); });
  char waited[] = "WAITED  ", later[] = "LATER   ", blank[] = "        ";
  EXPECT_EQ(Execute("$LOCAL", CHILD, seconds, waited, "WATCH   "), 0);
  EXPECT_EQ(Execute("$LOCAL", CHILD, seconds, waited), -15);
  EXPECT_EQ(Execute("$LOCAL", CHILD, seconds, blank), 0);
  EXPECT_STREQ(blank, "XCO_0003");
  EXPECT_EQ(Execute("$LOCAL", CHILD, dontWait, later, "WATCH   "), 0);
  EXPECT_EQ(Status(xcoini, nullptr), 2) << "this process is not its own child";
  EXPECT_EQ(Loop(30, 1), 1);
  for (auto [name, code] : {std::pair{waited, 7}, {later, 0}}) {
    Send(name, "END     ", std::to_string(code), XcoAsNotice);
    EXPECT_EQ(Loop(30, 1), 1);
    EXPECT_EQ(TakeEvents(), Texts{"5 "s + name + " WATCH   "});
    EXPECT_EQ(std::pair(ier, status), std::pair(0, code));
  }
  EXPECT_EQ(Status(xcoret, &status), -99);
}

SITE_TEST(Programs, ThatDoNotStartOrCallFail) {
  char name[] = "CHILD   ";
  std::fclose(std::fopen("no program", "w"));
  EXPECT_EQ(Execute("$LOCAL", "missing", seconds, name), -4);
  EXPECT_EQ(Execute("$LOCAL", "no program", dontWait, name), -5);
  EXPECT_EQ(Execute("$LOAD_LEVELER", CHILD, seconds, name), -10);
  EXPECT_EQ(Execute("localhost", CHILD, seconds, name), -10) << "no such service";

  const char* late[] = {"bash", "-c", "sleep .1; exec 3<>/dev/tcp/127.0.0.1/$PERE_PORT; touch called", nullptr};
  const int noTime = 0;
  EXPECT_EQ(Status(xcofrk, "bash", late, &asList, &noTime, name, nullptr), -6);
  while (!std::filesystem::exists("called")) QORSleep(10);
  EXPECT_EQ(Execute("$LOCAL", CHILD, seconds, name), 0);
  EXPECT_EQ(Ask(name, "DESCRIBE", "?"), "[child]") << "the late one is not taken for this one";
}

// The start service of the tests, in place of the system's list of services.
static int servicePort = 0;

extern "C" servent* getservbyname(const char* name, const char* protocol) {
  static servent service{};
  service.s_port = htons(servicePort);
  return servicePort && name + "/"s + protocol == "qorcom/tcp" ? &service : nullptr;
}

static void ServeStart(const Listener& service, const std::string& outcome) {
  Wire starter = service.Accept();
  const std::string texts = Piece(CHILD "\0"s) + Piece("far;a b\0"s);
  EXPECT_EQ(starter.Receive(texts.size()), texts);
  std::string place = starter.Receive(16);
  EXPECT_EQ(place.substr(0, 4) + place.substr(8, 6),
            "\0\0\0\4"
            "\0\0\0\4\0\0"s);
  starter.Send(outcome);
  if (outcome.ends_with('\2')) return;
  std::uint32_t address;
  std::memcpy(&address, &place[4], sizeof address);
  setenv("PERE_ADR", std::to_string(address).c_str(), 1);
  setenv("PERE_PORT", std::to_string(std::uint8_t(place[14]) * 256 + std::uint8_t(place[15])).c_str(), 1);
  char name[] = "started";
  char* arguments[] = {name, nullptr};
  QORStartProcess(CHILD, arguments, 0, nullptr, nullptr);
}

SITE_TEST(Programs, AreStartedOnOtherHostsByAService) {
  if (std::uint32_t address = 0; qor::sockets::FindHost(qor::xco::HostName().c_str(), &address) != 0)
    GTEST_SKIP() << "the name of this host has no address";
  Listener service;
  servicePort = service.port;
  Process host([&] {
    for (const std::string& outcome : {Piece("\0\0\0\0"s), ""s, Piece("\0\0\0\2"s), ""s}) ServeStart(service, outcome);
  });
  const char* arguments[] = {"far", "a b", nullptr};
  auto start = [&](auto function, int mode, std::string name) {
    int status = Status(function, "localhost and more", CHILD, arguments, &asList, &mode, name.data(), nullptr);
    if (mode == XcoDontWait) Loop(30, 1);
    return status ? std::to_string(status) : name + Ask(name.c_str(), "DESCRIBE", "?");
  };
  EXPECT_EQ(start(xcoexe, seconds, "FAR     "), "FAR     [started]");
  EXPECT_EQ(start(xcorfrk, seconds, "IGNORED "), "XCO_0002[started]");
  EXPECT_EQ(start(xcoexe, seconds, "FAILING "), "-15");
  EXPECT_EQ(start(xcoexe, XcoDontWait, "LATER   "), "LATER   [started]");
}

SITE_TEST(Submissions, CallOrStartOnEachNode) {
  EnableTraces();
  Wire running = Wire::Called("RUNNING ");
  std::string visited;
  auto submit = [&](const char* application) {
    int count = -1, nodeCount = 0, *statuses = nullptr;
    char *nodes = nullptr, *names = nullptr;
    std::string told = std::to_string(Status(xcosub, application, nullptr, &visited, CHILD, (void*)plain, &count,
                                             &seconds, nullptr, &nodeCount, &nodes, &names, &statuses));
    for (int i = 0; i < nodeCount; ++i)
      told += ", "s + (nodes + i * XcoNodeSize) + " " + std::string(names + i * 8, 8) + std::to_string(statuses[i]);
    return told;
  };
  XcoSelectNodesExit select = [](const char*, void*, int* count, const char** nodes, const char** names, int*, int*) {
    static const char list[3][XcoNodeSize] = {"$LOCAL", "$LOCAL", "localhost"};
    *count = 3;
    *nodes = list[0];
    *names = "RUNNING NEW     FAR     ";
  };
  XcoEachNodeExit each = [](const char*, void* user, int index, char*, char* name, void*, int*, int*) {
    *static_cast<std::string*>(user) += std::to_string(index) + name[0];
  };
  const int selection = XcoSelectNodes, eachNode = XcoEachNode, scope = XcoGlobal;
  xcodnfrd("MANY    ", &selection, reinterpret_cast<XcoExit>(select));
  xcodnfrd("MANY    ", &eachNode, reinterpret_cast<XcoExit>(each));
  xcodnfrl("NAMED   ", &selection, "LIBRARY ", "ENTRY   ");
  EXPECT_EQ(submit("MANY    "), "0, $LOCAL RUNNING 1, $LOCAL NEW     0, localhost FAR     -10");
  EXPECT_EQ(visited, "1R2N3F");
  EXPECT_THAT(Contents("xco_traces.out"), testing::ContainsRegex("TABLE OF SUBMITTED NODES\n.*CAL\n.*OK\n.*KO\n"));
  EXPECT_EQ(submit("SINGLE  "), "0, $LOCAL SINGLE  0");
  EXPECT_EQ(submit("NAMED   "), "-2");
  xcodnfrd(nullptr, &selection, nullptr);
  EXPECT_EQ(submit("SINGLE  "), "0");
  char single[] = "SINGLE  ";
  EXPECT_EQ(Status(xcorun, single, &scope, "$LOCAL", "missing", plain, &asList, &seconds, nullptr), 1);
}
