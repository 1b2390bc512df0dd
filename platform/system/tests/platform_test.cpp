// What reaches the operating system: files, programs, libraries, threads, locks and sockets.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>
#include <clocale>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "system/files.h"
#include "system/locks.h"
#include "system/numbers.h"
#include "system/places.h"
#include "system/processes.h"
#include "system/sockets.h"
#include "system/threads.h"
#include "system/watch.h"
#include "system/whole_files.h"

static std::string Folder(const char* name) { return qor::UserFolder(name); }

TEST(Files, TakeBothSeparators) {
  std::string folder = Folder("files"), sub = folder + "\\sub", file = sub + "\\a.txt";
  EXPECT_EQ(QORCreateDirectory(sub.c_str()), 0);
  std::FILE* out = qor::OpenFile(file.c_str(), "w");
  ASSERT_TRUE(out);
  std::fputs("12", out);
  std::fclose(out);
  EXPECT_EQ(qor::FileSize((folder + "/sub/a.txt").c_str()), 2);
  EXPECT_EQ(qor::FileSize(sub.c_str()), -1);
  EXPECT_EQ(qor::ListDirectory(sub.c_str()), std::vector<std::string>{"a.txt"});

  QORString found, directory, name;
  EXPECT_EQ(QORFindPath("\\sub\\a.txt", ("/no such place;" + folder).c_str(), found), 0);
  EXPECT_EQ(found, (folder + "/sub\\a.txt").c_str());
  EXPECT_EQ(QORFindPath("b.txt", folder.c_str(), found), -1);
  QORSplitPath("D:\\clips\\take.1\\shot", directory, name);
  EXPECT_EQ(directory, "D:\\clips\\take.1");
  EXPECT_EQ(name, "shot");

  EXPECT_EQ(QORDeleteDirectory(sub.c_str()), -1);
  EXPECT_EQ(QORRenameFile(file.c_str(), (folder + "\\b.txt").c_str()), 0);
  EXPECT_EQ(QORDeleteFile((folder + "/b.txt").c_str()), 0);
  EXPECT_EQ(QORDeleteDirectory(sub.c_str()), 0);
  EXPECT_FALSE(qor::IsDirectory(sub.c_str()));
}

TEST(Files, KeepTheNamesThatTheyHave) {
  const std::filesystem::path folder = Folder("north\\south");
  EXPECT_EQ(QORCreateDirectory((folder.string() + "\\sub").c_str()), 0);
  EXPECT_TRUE(std::filesystem::is_directory(folder / "sub"));
  EXPECT_EQ(QORDeleteDirectory((folder / "sub").c_str()), 0);
  EXPECT_EQ(QORDeleteDirectory(folder.c_str()), 0);
}

TEST(Files, AreReplacedAsAWhole) {
  std::string folder = Folder("whole"), file = folder + "/" + std::string(NAME_MAX, 'x');
  EXPECT_TRUE(qor::ReplaceFile(file, {"o", "ld"}));
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  rlimit full{2, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_FALSE(qor::ReplaceFile(file, {"new"}));
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_EQ(qor::ReadFile(file.c_str()), "old");
  EXPECT_EQ(qor::ListDirectory(folder.c_str()).size(), 1u);
  EXPECT_FALSE(qor::ReplaceFile(folder + "/none/x", {"new"}));
  EXPECT_FALSE(qor::ReplaceFile(folder, {"new"}));

  std::string pipe = folder + "/pipe";  // it stays one
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  int reader = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
  EXPECT_TRUE(qor::ReplaceFile(pipe, {"new"}));
  char read[4] = {};
  EXPECT_EQ(::read(reader, read, 3), 3);
  EXPECT_STREQ(read, "new");
  close(reader);
  std::filesystem::remove_all(folder);
}

TEST(Files, ACacheForgetsChangedSources) {
  std::string source = Folder("files") + "/part.prt";
  std::ofstream(source) << "one";
  QORString toWrite, toRead;
  int found = 1;
  EXPECT_EQ(OpenToReadInCache(source.c_str(), "fgr", toRead, found), 0);
  EXPECT_FALSE(found);
  OpenToWriteInCache(source.c_str(), "fgr", toWrite);
  std::ofstream(toWrite.CastToCharPtr()) << "converted";
  EXPECT_EQ(QORCacheManager::SaveCache("fgr", 0), 0);
  OpenToReadInCache(source.c_str(), "fgr", toRead, found);
  EXPECT_TRUE(found);
  EXPECT_EQ(toRead, toWrite);
  OpenToReadInCache(source.c_str(), "stl", toRead, found);
  EXPECT_FALSE(found);
  std::ofstream(source) << "other";
  OpenToReadInCache(source.c_str(), "fgr", toRead, found);
  EXPECT_FALSE(found);
  OpenToWriteInCache(source.c_str(), "fgr", toRead);
  EXPECT_EQ(qor::FileSize(toWrite), -1) << "the cached file of the old source is gone";
  EXPECT_EQ(OpenToReadInCache("no such file", "fgr", toRead, found), -1);
}

TEST(Processes, AreStartedWithoutAShell) {
  char name[] = "sh", option[] = "-c", script[] = "exit 7", kill[] = "kill -9 $$";
  char *arguments[] = {name, option, script, nullptr}, *killed[] = {name, option, kill, nullptr};
  int process = 0, status = 0;
  EXPECT_EQ(QORStartProcess("sh", arguments, 1, &process, &status), QORLibSuccess);
  EXPECT_EQ(status, 7);
  EXPECT_EQ(QORStartProcess("sh", killed, 1, &process, &status), QORLibSuccess);
  EXPECT_EQ(status, 128 + 9);
  EXPECT_EQ(QORStartProcess("no such program; exit 0", arguments, 1, &process, &status), QORLibError);
}

TEST(Libraries, FunctionsAreFoundByName) {
  EXPECT_TRUE(QORGetEntryPoint("SystemTestsSpecial.dll", "fctCreateTestCommand"));
  EXPECT_FALSE(QORGetEntryPoint("SystemTestsSpecial", "NoSuchFunction"));
  EXPECT_FALSE(QORGetEntryPoint("NoSuchLibrary", "fctCreateTestCommand"));
}

// Some languages write a decimal comma; the locale is made here, since few machines have one.
TEST(Numbers, HaveADecimalPointWhileFilesAreRead) {
  std::string folder = Folder("locales"), source = folder + "/source", target = folder + "/comma";
  std::ofstream(source) << "LC_CTYPE\ncopy \"POSIX\"\nEND LC_CTYPE\n"
                           "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \".\"\ngrouping 3;3\nEND LC_NUMERIC\n";
  char name[] = "localedef", quiet[] = "--quiet", anyway[] = "-c", i[] = "-i", f[] = "-f", ascii[] = "ANSI_X3.4-1968";
  char* arguments[] = {name, quiet, anyway, i, source.data(), f, ascii, target.data(), nullptr};
  QORStartProcess(name, arguments, 1, nullptr, nullptr);
  setenv("LOCPATH", folder.c_str(), 1);
  if (!std::setlocale(LC_NUMERIC, "comma")) GTEST_SKIP() << "no such locale can be made here";
  EXPECT_EQ(std::strtod("0.5", nullptr), 0);
  {
    qor::EnglishNumbers english;
    EXPECT_EQ(std::strtod("0.5", nullptr), 0.5);
  }
  EXPECT_EQ(std::strtod("0,5", nullptr), 0.5);
  std::setlocale(LC_NUMERIC, "C");
}

// A program may give all of its streams the marks of its user's language.
TEST(Numbers, AreWrittenToFilesWithoutMarksBetweenThousands) {
  struct Marks : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }

    char do_thousands_sep() const override { return '.'; }

    std::string do_grouping() const override { return "\3"; }
  };

  std::locale before = std::locale::global(std::locale(std::locale::classic(), new Marks));
  std::ostringstream marked;
  qor::EnglishStream<std::ostringstream> plain;
  std::locale::global(before);
  marked << 1943.5;
  plain << 1943.5;
  EXPECT_EQ(marked.str(), "1.943,5");
  EXPECT_EQ(plain.str(), "1943.5");
}

// As the pool works: all workers wait on one point, each resets it for itself and answers on a point of its own.
TEST(Threads, EveryWorkerSeesEveryBroadcast) {
  struct Worker : QORThreads {
    QORWaitingPoint& shared;
    QORWaitingPoint done;
    std::atomic<int> batches = 0;
    std::atomic<bool> end = false;

    explicit Worker(QORWaitingPoint& shared) : shared(shared) {}

    long Begin(void*) override {
      for (bool last = false; !last;) {
        shared.Wait();
        shared.Reset();
        last = end;  // before the answer: the next batch sets it
        ++batches;
        done.Broadcast();
      }
      return 0;
    }
  };

  QORWaitingPoint shared;
  std::vector<std::unique_ptr<Worker>> workers;
  for (int i = 0; i < 6; ++i) workers.push_back(std::make_unique<Worker>(shared));
  for (auto& worker : workers) ASSERT_EQ(worker->Run(), 0);
  for (int batch = 1; batch <= 500; ++batch) {
    for (auto& worker : workers) worker->end = batch == 500;
    shared.Broadcast();
    for (auto& worker : workers) {
      ASSERT_EQ(worker->done.Wait(10000), 0);
      worker->done.Reset();
      ASSERT_EQ(worker->batches, batch);
    }
  }
  for (auto& worker : workers) worker->Join();
  EXPECT_EQ(workers[0]->done.Wait(1), 1);
}

TEST(Locks, AreSeenByTheProcessThatHoldsThem) {
  std::string path = Folder("files") + "/locks";
  int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  slmflock mark{1, 0, 2, 1}, test{2, 0, 2, 1}, next{2, 0, 4, 1};
  ASSERT_EQ(slmfcntl(file, slmflock::Set, &mark), 0);
  close(open(path.c_str(), O_RDWR));  // would drop an ordinary lock
  EXPECT_EQ(slmfcntl(file, slmflock::Test, &test), 0);
  EXPECT_EQ(test.l_type, slmflock::Shared) << "held: comes back with the other kind";
  EXPECT_EQ(slmfcntl(file, slmflock::Test, &next), 0);
  EXPECT_EQ(next.l_type, slmflock::Unlocked);
  mark.l_type = slmflock::Unlocked;
  EXPECT_EQ(slmfcntl(file, slmflock::Set, &mark), 0);
  EXPECT_EQ(fcolockget(file, 2, 1, slmflock::Exclusive), 0);
  mark.l_type = 9;
  EXPECT_EQ(slmfcntl(file, slmflock::Set, &mark), -1);
  EXPECT_EQ(errno, 5);
  EXPECT_EQ(slmfcntl(file, 2, &mark), -1);
  close(file);
}

TEST(Sockets, CarryDataAndSurviveAClosedPeer) {
  using namespace qor::sockets;
  int listening = Open();
  ASSERT_EQ(Bind(listening, 0) | Listen(listening, 10), 0);
  EXPECT_TRUE(Wait({listening}, For::Reading, 0).empty());
  int there = Open();
  ASSERT_EQ(Connect(there, ThisHost, BoundPort(listening)), 0);
  EXPECT_EQ(Wait({listening}, For::Reading, 5), std::vector<int>{listening});
  int here = Accept(listening);
  EXPECT_EQ(Send(there, "12345", 5), 5);
  EXPECT_EQ(Wait({listening, here}, For::Reading, 5), std::vector<int>{here});
  EXPECT_EQ(BytesWaiting(here), 5);
  char text[6] = "";
  EXPECT_EQ(Receive(here, text, 5), 5);
  EXPECT_STREQ(text, "12345");
  Close(here);
  Wait({there}, For::Reading, 5);
  long sent = Send(there, "x", 1);  // the first may still leave, the next must fail
  for (int i = 0; i < 100 && sent >= 0; ++i) {
    QORSleep(1);
    sent = Send(there, "x", 1);
  }
  EXPECT_EQ(sent, -1);
  Close(there);
  Close(listening);
  EXPECT_EQ(qor::Watch(there, [] {}), 0) << "no loop runs here";
}
