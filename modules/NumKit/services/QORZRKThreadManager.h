#pragma once
// Workers that run the jobs of the geometric kernel side by side. There is one manager, made on first use.
#include <atomic>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

#include "NumKit/services/QORZRKMutex.h"

// A job. Several workers may run it at the same time.
class QORZRKThread {
 public:
  virtual ~QORZRKThread() = default;
  virtual void Execute() = 0;
};

enum QORZRKState { QORZRKIdle, QORZRKBusy };

class QORZRKMultiThreadRunner : public QORThreads {
 public:
  QORZRKMultiThreadRunner(QORWaitingPoint* shared, QORZRKThread* job) : shared(shared), job(job) {}

  ~QORZRKMultiThreadRunner() override;
  long Begin(void*) override;

  void EndRunner();  // no further job; the thread ends when it is woken

  void SetThread(QORZRKThread* next);

  bool HasThread() const { return job; }

  int DoIt();  // runs the job, if any; 1 when the thread is to end

  void Wait(int timeout) { own.Wait(timeout); }

  void WPReset() { own.Reset(); }

  QORZRKState GetState() const { return state; }

  std::exception_ptr TakeFailure() { return std::exchange(failure, nullptr); }  // what the last job threw

 private:
  QORWaitingPoint* shared;
  std::atomic<QORZRKThread*> job;
  QORWaitingPoint own{0, -1};  // the end of a job is told here
  std::atomic<int> ended = 0;
  std::atomic<QORZRKState> state = QORZRKBusy;
  std::exception_ptr failure;
};

class QORZRKThreadManager {
 public:
  static void Begin();
  static void End();

  static int GetMode() { return _mode; }  // 1 while a batch runs: what jobs share must be locked

  // Runs the jobs, one a worker, and waits for all. As many workers as wished (0: as there are processors), at least
  // one a job; those left over run the last job too. Fewer wished than jobs: nothing runs. What a job throws is thrown
  // here when all have ended.
  static void MultiRun(QORZRKThread** jobs, unsigned long count, unsigned long threads);
  // Gives the job to every idle worker and does not wait.
  static void ParallelRun(QORZRKThread* job);

 private:
  std::vector<QORZRKMultiThreadRunner*> TakeIdle(size_t atLeast);
  void Run(QORZRKThread** jobs, unsigned long count, unsigned long workers);

  QORWaitingPoint shared{0, -1};  // outlives the workers that wait on it
  std::vector<std::unique_ptr<QORZRKMultiThreadRunner>> runners;
  static QORZRKThreadManager* _TheOne;
  static std::atomic<int> _mode;
};
