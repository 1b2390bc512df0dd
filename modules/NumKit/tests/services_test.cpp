#include <gtest/gtest.h>

#include <atomic>
#include <cstring>
#include <mutex>
#include <set>
#include <stdexcept>

#include "NumKit/QORMathErrors.h"
#include "NumKit/services/QORMathStream.h"
#include "NumKit/services/QORProcessingLog.h"
#include "NumKit/services/QORZRKErrorLog.h"
#include "NumKit/services/QORZRKThreadManager.h"

static QORMathPoint HighOf(const QORMathBox& box) {
  QORMathPoint high;
  box.GetHigh(high);
  return high;
}

// One of each kind, as this machine writes them.
static void Write(QORMathStream& stream) {
  const double reals[] = {1.5, -2e300};
  stream.WriteUChar(7);
  stream.WriteShort(-300);
  stream.WriteLong(0x01020304);
  stream.WriteFloat(0.25f);
  stream.WriteDouble(reals, 2);
  stream.WriteString("abc");
  stream.WriteBox(QORMathBox());
  stream.WriteBox(QORMathBox(0, 1, 0, 2, 0, 3));
}

static void ExpectAll(QORMathStream& stream) {
  unsigned char byte = 0;
  std::int16_t small = 0;
  std::int32_t number = 0;
  float single = 0;
  double reals[2] = {};
  char* text = nullptr;
  QORMathBox empty(0, 1, 0, 1, 0, 1), box;
  stream.ReadUChar(byte);
  stream.ReadShort(small);
  stream.ReadLong(number);
  stream.ReadFloat(single);
  stream.ReadDouble(reals, 2);
  stream.ReadString(text);
  stream.ReadBox(empty);
  stream.ReadBox(box);
  EXPECT_EQ(byte, 7);
  EXPECT_EQ(small, -300);
  EXPECT_EQ(number, 0x01020304);
  EXPECT_EQ(single, 0.25f);
  EXPECT_EQ(reals[1], -2e300);
  EXPECT_STREQ(text, "abc");
  EXPECT_TRUE(empty.IsEmpty());
  ASSERT_FALSE(box.IsEmpty());
  EXPECT_EQ(HighOf(box).GetZ(), 3);
  EXPECT_EQ(stream.GetCurrentPosition(), stream.GetLength());
  delete[] text;
}

TEST(Stream, ReadsBackBothByteOrders) {
  QORMathStream written(4);
  Write(written);
  ExpectAll(written);

  // The same values from a machine of the other kind: each value turned round.
  std::vector<char> bytes(written.GetBuffer(), written.GetBuffer() + written.GetLength());
  size_t at = 0;
  for (int size : {1, 2, 4, 4, 8, 8, 4, 1, 1, 1, 1, 1, 4, 4, 4, 4, 4, 4}) {
    std::reverse(&bytes[at], &bytes[at] + size);
    at += size;
  }
  ASSERT_EQ(at, bytes.size());
  QORMathStream foreign(bytes.data(), unsigned(bytes.size()), 0);
  foreign.SetConversion(1);
  ExpectAll(foreign);
}

TEST(Stream, RefusesWhatIsCutOrForeign) {
  char bytes[] = {3, 0, 0};
  QORMathStream cut(bytes, 3, 1);
  std::int32_t number = 5;
  cut.ReadLong(number);
  EXPECT_EQ(number, 5);
  EXPECT_EQ(cut.GetCurrentPosition(), 0u);
  char huge[] = {-1, -1, -1, -1, 'a'}, *text = nullptr;
  QORMathStream lying(huge, 5, 1);
  lying.ReadString(text);
  EXPECT_FALSE(text);
  QORMathStream noBox(huge, 5, 1);
  QORMathBox box(0, 1, 0, 1, 0, 1);
  noBox.ReadBox(box);
  EXPECT_EQ(HighOf(box).GetX(), 1);
}

TEST(Stream, GrowsInSteps) {
  QORMathStream stream;
  std::vector<unsigned char> bytes(100001);
  stream.WriteUChar(bytes.data(), 50001);
  EXPECT_EQ(stream.GetCapacity(), 100000u);
  QORMathStream other;
  other.WriteUChar(bytes.data(), 100001);
  EXPECT_EQ(other.GetCapacity(), 150000u);
  other.WriteStream(other);
  EXPECT_EQ(other.GetLength(), 200002u);
}

struct Job : QORZRKThread {
  void Execute() override {
    {
      std::lock_guard lock(guard);
      workers.insert(QORThreads::GetCurrentThreadId());
    }
    ++runs;
    if (fails) throw std::runtime_error("broken");
  }

  std::atomic<int> runs = 0;
  bool fails = false;
  static inline std::mutex guard;
  static inline std::set<unsigned long> workers;
};

TEST(Workers, RunBatchesAndSurviveAJobThatThrows) {
  Job jobs[3];
  QORZRKThread* batch[] = {&jobs[0], &jobs[1], &jobs[2]};
  for (int i = 0; i < 500; ++i) QORZRKThreadManager::MultiRun(batch, 3, 4);
  EXPECT_EQ(jobs[0].runs, 500);
  EXPECT_EQ(jobs[2].runs, 1000);  // the fourth worker runs the last job too
  EXPECT_EQ(Job::workers.size(), 4u);
  jobs[1].fails = true;
  EXPECT_THROW(QORZRKThreadManager::MultiRun(batch, 3, 3), std::runtime_error);
  EXPECT_EQ(jobs[2].runs, 1001);
  EXPECT_EQ(QORZRKThreadManager::GetMode(), 0);
  QORZRKThreadManager::MultiRun(batch, 3, 2);
  EXPECT_EQ(jobs[0].runs, 501);

  // Nobody waits for this one, and the next batch is not to blame.
  int before = jobs[1].runs;
  QORZRKThreadManager::ParallelRun(&jobs[1]);
  while (jobs[1].runs < before + 4) std::this_thread::yield();
  for (int i = 0; i < 2; ++i) QORZRKThreadManager::MultiRun(batch, 1, 4);
  QORZRKThreadManager::End();
}

TEST(Workers, MutexCountsItsLocks) {
  QORZRKMutex mutex;
  mutex.Lock();
  mutex.Lock();
  mutex.Unlock();
  mutex.Unlock();
  QORError* error = qor::Guard([&] { mutex.Unlock(); });
  ASSERT_TRUE(error);
  EXPECT_TRUE(error->IsAKindOf("QORMathIntError"));
  Flush(error);
}

TEST(Logs, TellErrorsNewestFirstAndTagsWithTheirLines) {
  QORZRKErrorLog::Open();
  QORMathInputError first(QORMathInputError::NulDeterminant);
  QORZRKErrorLog::Get()->Log("Old", &first);
  QORZRKErrorLog::Get()->Log("New", nullptr);
  QORZRKOutput output(QORZRKOutput::Memory);
  QORZRKErrorLog::Get()->Print(output);
  std::string text = output.str();
  EXPECT_LT(text.find("New"), text.find("Old"));
  EXPECT_NE(text.find("Matrix is not invertable."), text.npos);
  QORZRKErrorLog::Close();

  testing::internal::CaptureStdout();
  QORProcessingLog* log = CreateProcessingLog("Migration", "");
  log->OpenTag(0, nullptr);
  log->WriteElement(2, "m1");
  log->CloseTag(0, nullptr);
  RemoveProcessingLog();
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "\n    <Gen7Gen8Migration>\n\n            <ModelName>\n                m1\n            </ModelName>\n"
            "    </Gen7Gen8Migration>\n");
}
