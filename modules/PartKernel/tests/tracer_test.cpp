// Calls of an instrumented source file: which of them write lines, and what the report tells.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>

#include "PartKernel/traces/QORMfTracerClassFacade.h"
#include "system/files.h"

namespace {
using testing::ExitedWithCode;
using testing::MatchesRegex;

const char SOURCE[] = R"(MFTRA_ID(Pads) /* bodies */
	void Pad::Build(int depth)
  MFTRA(depth);
  MFTRACE(2);
void Pad::Close() { MFTRA(0); }
  MFTRA_X(0);
)";
QORMfTracer::FileContext file{"source/Pad.cpp"};
QORMfTracer::Context build{&file, 3}, inner{&file, 4}, close{&file, 5};  // the last is a name, no trace point

void Call() { QORMfTracer outermost(build), within(inner), unknown(close); }

// The variables are read once in a process, so each choice has a process of its own, which starts with them.
struct Tracer : testing::Test {
  static constexpr const char* VARIABLES[] = {"TracerTests", "QORTraces", "QORMfTracerPath", "WSROOT", "QORMfTracer"};
  std::filesystem::path folder;

  Tracer() {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("TracerTests", (testing::TempDir() + "tracer" + std::to_string(getpid())).c_str(), 0);
    folder = getenv("TracerTests");  // that of the parent
    setenv("QORTraces", "MFTRACE,Pads", 1);
    setenv("QORMfTracerPath", ("/nowhere::" + folder.string()).c_str(), 1);
    setenv("WSROOT", folder.c_str(), 1);
    for (auto* name : {"Symbols", "source"}) std::filesystem::create_directories(folder / name);
    std::ofstream(folder / "source/Pad.cpp") << SOURCE;
  }

  ~Tracer() override {
    for (auto* name : VARIABLES) unsetenv(name);
    std::filesystem::remove_all(folder);
  }
};

TEST_F(Tracer, WritesLinesOfTheCallsThatAreSelected) {
  struct {
    const char* choice;
    int indent;
    const char* expected;
  } cases[] = {{">", 0, " + void Pad::Build(int depth)  @3\n  + Pad.cpp@4 @4\n"},
               {"leave", 0, "  - Pad.cpp@4\n - void Pad::Build(int depth) \n"},
               {"enter", 30, "                               + void Pad::Build(int depth)  @3\n+ Pad.cpp@4 @4\n"},
               {"Pad::Build", 20,
                "                     + void Pad::Build(int depth)  @3\n"
                "                     - void Pad::Build(int depth)  <20>\n"},
               {"source/", 0,
                " + void Pad::Build(int depth)  @3\n  + Pad.cpp@4 @4\n"
                "  - Pad.cpp@4\n - void Pad::Build(int depth) \n"},
               {"elsewhere/", 0, ""},
               {"1", 0, ""}};

  for (auto& c : cases) {
    setenv("QORMfTracer", c.choice, 1);
    auto play = [&] {
      QORMfTrace::trace.Margin(c.indent);
      Call();
      return close.facade->GetCounter() == 1 && QORMfTrace::trace.GetIndent() == c.indent;
    };
    EXPECT_EXIT(_exit(play() ? 0 : 1), ExitedWithCode(0), testing::StrEq(c.expected)) << c.choice;
  }
}

TEST_F(Tracer, ReportsCallsAndTimesAtTheEndOfTheProgram) {
  setenv("QORMfTracer", "profiling", 1);
  auto play = [] {
    for (int round = 0; round < 2; ++round) Call();
    QORMfTracer again(build), recursive(build);
    for (auto start = clock(); clock() - start < CLOCKS_PER_SEC / 50;) continue;
  };
  EXPECT_EXIT(
      {
        play();
        exit(0);
      },
      ExitedWithCode(0),
      MatchesRegex("Pad.cpp: test coverage 6/2\\[avg=0.0[0-9]+, var=0.0[0-9]+, tot=0.[0-9]+s\\] \\(300%\\)\n\n\n"
                   " Total : test coverage 6/2 \\(300%\\)\n\n"));
  std::string symbols = qor::ReadFile((folder / "Symbols/Pad.cpp.symbols").c_str());
  std::string zeros;
  for (int field = 0; field < 32; ++field) zeros += ";0";
  EXPECT_THAT(symbols, MatchesRegex("Pad.cpp: test coverage 6/2 \\(300%\\)\n"
                                    "-;3;void Pad::Build\\(int depth\\) ;4;[0-9]+;[0-9]+" +
                                    zeros +
                                    "\n"
                                    "-;4;Pad.cpp@4;2;[0-9]+;[0-9]+" +
                                    zeros + "\n"));
}

TEST_F(Tracer, TracePointsChangeTheirModeWhileTheProgramRuns) {
  auto play = [] {
    Call();
    auto* pad = QORMfTracerClassFacade::LocateFile("Pad.cpp");
    pad->GetMethodAt(1)->SetMode(QORMfTracer::AllLines);
    Call();
    QORMfTracer tracer(inner);
    tracer.Dump("height", 2.5);
    tracer.Dump("nothing", static_cast<QORBaseUnknown*>(nullptr));
    return pad->GetCounter() == 4 && tracer.Counter() == 2 && QORMfTracerClassFacade::GetNumberOfLoadedFiles() == 1;
  };
  EXPECT_EXIT(_exit(play() ? 0 : 1), ExitedWithCode(0),
              testing::StrEq("  + Pad.cpp@4 @4\n  - Pad.cpp@4\n + Pad.cpp@4 @4\n"
                             " . height: 2.5\n . nothing:  *** Null Pointer *** \n - Pad.cpp@4\n"));
}

TEST_F(Tracer, CountsWithoutTheSource) {
  setenv("QORMfTracer", "enter", 1);
  EXPECT_EXIT(
      {
        std::filesystem::remove(folder / "source/Pad.cpp");
        Call();
        _exit(build.facade->GetCounter() == 1 ? 0 : 1);
      },
      ExitedWithCode(0), testing::StrEq("*** warning : source/Pad.cpp: No such file or directory\n"));
}
}  // namespace
