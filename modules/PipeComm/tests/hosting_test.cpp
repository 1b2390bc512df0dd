// What ties the library to its host: the event window, drivers and the lowest layer.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "PipeComm/drivers/QORXcoMultiRep.h"
#include "PipeComm/drivers/drivers.h"
#include "PipeComm/tests/site.h"
#include "PipeComm/traces.h"
#include "PipeComm/transport/connections.h"
#include "PipeComm/transport/side_services.h"
#include "commands/frame/QORApplication.h"
#include "panels/QORDlgDialog.h"

using namespace qor::xco;

SITE_TEST(EventWindow, LetsTheApplicationServeTheSockets) {
  static auto* application = new QORInteractiveApplication;
  On("ECHO    ", Echo);
  Wire before = Wire::Called("BEFORE  ");
  auto* parent = new QORDlgDialog(nullptr, "Parent");
  Status(xcoini, reinterpret_cast<int*>(parent));
  QORDialog* window = parent->Find("XCO Window");
  ASSERT_TRUE(window);
  EXPECT_FALSE(window->IsShown());

  Declare("SERVER  ");
  Wire after = Wire::To(PortOf("SERVER  "));
  after.Send(Greeting + Segment("MS", "ECHO    ", "after"));
  before.Send(Segment("AN", "WORK    ", "awaited") + Segment("MS", "ECHO    ", "before"));
  EXPECT_EQ(Send("BEFORE  ", "WORK    ", "?", XcoSynchronous), 0);
  application->Idle();
  EXPECT_EQ(after.Waiting(), Segment("AN", "ECHO    ", "after"));
  EXPECT_EQ(Receive("BEFORE  "), Reading(0, "awaited"));
  On("THROWS  ", [] { throw 7; });
  after.Send(Segment("NT", "THROWS  ", "x"));
  EXPECT_THROW(application->Idle(), int);
  application->Idle();
  EXPECT_TRUE(before.Waiting().ends_with(Segment("AN", "ECHO    ", "before")));
  EXPECT_FALSE(std::filesystem::exists("xco_traces.out"));
}

SITE_TEST(EventWindow, HasButtonsWhileTracesAreOn) {
  [[maybe_unused]] static auto* application = new QORInteractiveApplication;
  EnableTraces();
  int withWindow = 1;
  Status(xcoini, &withWindow);
  Status(xcoini, &withWindow);
  ASSERT_EQ(QORDlgDialog::GetShownDialogs().size(), 1u);
  QORDialog* window = QORDialog::FindAnywhere("XCO_Windows");
  for (bool tracing : {false, true}) {
    window->Find("Switch")->UserPress();
    EXPECT_EQ(IsTracing(), tracing);
  }
  window->Find("Hide")->UserPress();
  EXPECT_FALSE(window->IsShown());
}

SITE_TEST(EventWindow, IsDoneWithoutWhereNoLoopRuns) {
  EnableTraces();
  int withWindow = 1;
  Status(xcoini, &withWindow);
  EXPECT_THAT(Contents("xco_traces.out"), testing::HasSubstr("zco_win_init: Create Error"));
  Wire::Called("PEER    ").Close();
  EXPECT_EQ(Loop(), 1);
}

TEST(Drivers, AreLoadedByName) {
  Driver driver = LoadDriver("PipeCommDriver");
  ASSERT_TRUE(driver.entry);
  EXPECT_EQ(reinterpret_cast<int (*)()>(driver.entry)(), 42);
  EXPECT_EQ(UnloadDriver(driver), 0);
  for (const char* other : {"missing", "system"}) EXPECT_EQ(UnloadDriver(LoadDriver(other)), 1) << other;
}

TEST(Hooks, GoToTheLastObjectMadeAnew) {
  struct Counting : QORXcoMultiRep {
    long AddInput(void*, int descriptor, void*, void (*)(), void*) override { return descriptor; }
  };

  auto add = [] { return AddInput(nullptr, 7, nullptr, nullptr, nullptr); };
  {
    QORXcoMultiRep first;
    EXPECT_EQ(add(), -1);
    Counting second;
    QORXcoMultiRep copy(first);
    EXPECT_EQ(add(), 7);
  }
  EXPECT_EQ(add(), 0);
}

SITE_TEST(Pieces, AreReceivedInTwoSteps) {
  int port = 0, socket = 0;
  std::string host;
  int listening = gucxop(port, host);
  ASSERT_EQ(AddOpenConnection("$LOCAL  ", port, socket), 0);
  int there = GetRemembered().connections.back().handle, here = gucacc(listening);
  char body[6] = "";
  EXPECT_EQ(gucsnd(there, {""}), -1);
  EXPECT_EQ(gucrcvln(here, 0), TimedOut);
  EXPECT_EQ(gucsnd(there, {"12345"}), 0);
  std::vector<int> handles{listening, here, there};
  EXPECT_EQ(gucatt(handles, 5), 1);
  EXPECT_EQ(handles, std::vector{here});
  EXPECT_EQ(gucrcvdt(here, body), -2);
  EXPECT_EQ(gucrcvln(here, 0), 5);
  EXPECT_EQ(gucrcvln(here, 0), BodyPending);
  EXPECT_EQ(gucrcvdt(here, body), 0);
  EXPECT_STREQ(body, "12345");
  gucclo(there);
  EXPECT_EQ(gucrcvln(here, 5), Closed);
  EXPECT_EQ(gucstat(there), NoDescriptor);
}

SITE_TEST(DirectoryServer, IsStartedOnceAndTellsWhereItListens) {
  char host[256];
  int port = 0;
  EXPECT_EQ(FindDirectoryServer(host, port), 2);
  Listener listener;
  std::string place = "127.0.0.1";
  place.resize(300);
  std::ofstream("place") << Piece(place + std::string(reinterpret_cast<char*>(&listener.port), 4));
  std::ofstream("QK9DSR") << "#!/bin/bash\ncat place >/dev/tcp/127.0.0.1/$PERE_PORT\n";
  std::filesystem::permissions("QK9DSR", std::filesystem::perms::owner_all);
  EXPECT_EQ(FindDirectoryServer(host, port), 0);
  EXPECT_EQ(std::pair(std::string(host, 256), port), std::pair("127.0.0.1" + std::string(247, ' '), listener.port));
  EXPECT_EQ(FindDirectoryServer(host, port), 3);
}
