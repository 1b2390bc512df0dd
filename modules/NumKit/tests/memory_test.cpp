#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <vector>

#include "NumKit/memory/QORCGAMEM.h"
#include "NumKit/memory/ZRKDebugLife.h"
#include "NumKit/services/QORZRKIsUnderTSR.h"
#include "system/errors.h"

struct Small {
  QOR_POOLED(Small, 200)
  double values[5];
};
QOR_POOL(Small)

struct Page {
  QOR_POOLED(Page, 10)
  double values[3];
};
QOR_POOL(Page)

// The settings hold for a whole process: the work runs in one of its own, with these variables. Its exit code.
template <class Work>
static int InProcess(const std::vector<std::string>& variables, Work&& work) {
  pid_t child = fork();
  if (!child) {
    for (auto& variable : variables) putenv(strdup(variable.c_str()));
    if (!freopen("/dev/null", "w", stdout)) _exit(99);
    work();
    _exit(testing::Test::HasFailure() ? 98 : 0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST(Pools, HandOutReuseAndCompact) {
  EXPECT_EQ(InProcess({},
                      [] {
                        Small *first = new Small, *second = new Small;
                        EXPECT_EQ(first - second, 1);
                        EXPECT_EQ(Small::cganew.allocatedWords, 200 * 5 + 1);
                        delete first;
                        QORError* error = qor::Guard([&] { QORCGAMEMCheck(first); });
                        EXPECT_TRUE(error);
                        Flush(error);
                        std::vector<Small*> rest;
                        for (int i = 0; i < 198; ++i) rest.push_back(new Small);
                        EXPECT_EQ(new Small, first);  // the block is used up: the deleted one comes before a new block
                        EXPECT_EQ(Small::cganew.allocatedWords, 1001);
                        for (int i = 0; i < 400; ++i) rest.push_back(new Small);
                        for (size_t i = 0; i + 50 < rest.size(); ++i) delete rest[i];
                        QORCGAMEM::optimize();
                        EXPECT_EQ(QORCGAMEM::workingset_current, 2 * 1001);  // the middle block held nothing any more
                        for (int i = 0; i < 400; ++i) new Small;
                      }),
            0);
}

TEST(Pools, FollowTheEnvironment) {
  EXPECT_EQ(InProcess({"QORJW_MEMORY=4096"},
                      [] {
                        new Page;
                        EXPECT_EQ(Page::cganew.objectsPerBlock, 170);
                        EXPECT_EQ(Page::cganew.allocatedWords, 512);
                      }),
            0);
  for (const char* code : {"QORJW_MEMORY=66", "QORJW_MEMORY=77", "QORJW_MEMORY=666", "QORJW_MEMORY=33"})
    EXPECT_EQ(InProcess({code},
                        [] {
                          std::vector<Small*> all;
                          for (int i = 0; i < 1000; ++i) all.push_back(new Small{{1, 2, 3, 4, double(i)}});
                          for (int i = 0; i < 1000; ++i) EXPECT_EQ(all[i]->values[4], i);
                          for (Small* one : all) delete one;
                          QORCGAMEM::optimize();
                        }),
              0)
        << code;
}

struct TestRun : testing::Test {
  TestRun() {
    std::filesystem::create_directories(folder);
    variables = {"TSR_LOG_NAME=Run1", "BXL_TSR_OUT=" + folder, "BXL_TSR_IN=" + folder, "HOME=" + folder, "USERNAME=me"};
    std::ofstream(folder + "/autorised.QORJW_MEMORY") << "other 9\nrun1 3\n";
  }

  ~TestRun() override { std::filesystem::remove_all(folder); }

  int Leak(int count, int code = 0) {
    return InProcess(variables, [&] {
      QORCGAMEM_BEGIN();
      for (int i = 0; i < count; ++i) new Small;
      QORCGAMEM_END(code);
    });
  }

  std::string folder = testing::TempDir() + "test-run-" + std::to_string(getpid());
  std::vector<std::string> variables;
};

TEST_F(TestRun, FailsForLeaksBeyondWhatIsAllowed) {
  EXPECT_EQ(Leak(3), 0);
  EXPECT_EQ(Leak(4), 77);
  EXPECT_EQ(Leak(4, 5), 5);
  std::ifstream log(folder + "\\Run1.QORJW_MEMORY"), native(folder + "/Run1.QORJW_MEMORY");
  EXPECT_TRUE(log || native);
  std::ofstream(folder + "/me.zrkexit") << "RUN1\n";
  EXPECT_EQ(Leak(4), 0);
}

TEST_F(TestRun, TakesTheWorstCheck) {
  const struct {
    int (*first)(), (*second)();
    int code;
  } cases[] = {{[] { return 86; }, [] { return 84; }, 84},
               {[] { return 84; }, [] { return 86; }, 84},
               {[] { return 85; }, [] { return 86; }, 86},
               {[] { return 85; }, [] { return 0; }, 85}};

  for (auto& c : cases)
    EXPECT_EQ(InProcess(variables,
                        [&] {
                          delete new Small;
                          QORCGAMEM_AtExit(c.first);
                          QORCGAMEM_AtExit(c.second);
                          QORCGAMEM::exit();
                        }),
              c.code);
}

TEST_F(TestRun, StopsWhenTheQuotaIsReached) {
  variables.push_back("QORJW_QUOTA=1000");
  EXPECT_EQ(InProcess(variables, [] { EXPECT_EQ(Small::operator new(40), nullptr); }), 0);
}

TEST_F(TestRun, KnowsReferencesOnInterfaces) {
  variables.push_back("QORJW_MEMORY=33");
  auto* a = reinterpret_cast<QORZRKObject*>(8);
  auto* b = reinterpret_cast<QORZRKObject*>(16);
  auto* i = reinterpret_cast<QORIZRKObject*>(24);
  auto* j = reinterpret_cast<QORIZRKObject*>(32);
  EXPECT_EQ(InProcess(variables,
                      [&] {
                        ZRKDebugLife::AddReference(a, i, b, j);
                        ZRKDebugLife::AddReference(a, i, b, j);
                        ZRKDebugLife::ReleaseReference(a, i, b, j);
                        EXPECT_TRUE(ZRKDebugLife::IsInterfaceUsed(i));
                        ZRKDebugLife::ReleaseReference(a, i, b, j);
                        EXPECT_FALSE(ZRKDebugLife::IsInterfaceUsed(i));
                      }),
            0);
  EXPECT_EQ(InProcess(variables, [&] { ZRKDebugLife::ReleaseReference(a, i, b, j); }), 33);
}

TEST_F(TestRun, HasListsOfItsOwn) {
  std::ofstream(folder + "/Authorized.Fast") << "run1 ";
  std::ofstream(folder + "/Authorized.Slow") << "run2";
  EXPECT_EQ(InProcess(variables,
                      [] {
                        EXPECT_EQ(QORZRKIsAuthorized::HardTreatment("Fast"), 0);
                        EXPECT_EQ(QORZRKIsAuthorized::HardTreatment("Slow"), 1);
                        EXPECT_EQ(QORZRKIsAuthorized::HardTreatment("None"), 0);
                        QORZRKMethodLog("a\\b\\c\\d\\e\\f.cpp");
                        QORZRKMethodLog("x\\y.cpp");
                      }),
            0);
  std::ifstream log(folder + "/Run1.ZRKTSRIMPACT");
  std::string first, second;
  log >> first >> second;
  EXPECT_EQ(first, "c\\d\\e\\f.cpp");
  EXPECT_EQ(second, "x\\y.cpp");
}
