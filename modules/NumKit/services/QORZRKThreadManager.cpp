#include "NumKit/services/QORZRKThreadManager.h"

#include <algorithm>

QORZRKThreadManager* QORZRKThreadManager::_TheOne = nullptr;
std::atomic<int> QORZRKThreadManager::_mode = 0;

// ---- a worker

QORZRKMultiThreadRunner::~QORZRKMultiThreadRunner() {
  EndRunner();
  shared->Broadcast();
  Join();
}

void QORZRKMultiThreadRunner::EndRunner() {
  job = nullptr;
  ended = 1;
}

long QORZRKMultiThreadRunner::Begin(void*) {
  do {
    state = QORZRKIdle;
    if (ended) break;
    shared->Wait(-1);
    shared->Reset();
    state = QORZRKBusy;
  } while (!DoIt());
  return 0;
}

int QORZRKMultiThreadRunner::DoIt() {
  if (QORZRKThread* current = job) {
    try {
      current->Execute();
    } catch (...) {  // the thread goes on; the batch tells it
      failure = std::current_exception();
    }
    job = nullptr;
  }
  own.Broadcast();
  return ended;
}

// ---- the manager

void QORZRKThreadManager::Begin() {
  if (!_TheOne) _TheOne = new QORZRKThreadManager;
}

void QORZRKThreadManager::End() {
  delete std::exchange(_TheOne, nullptr);
  _mode = 0;
}

void QORZRKMultiThreadRunner::SetThread(QORZRKThread* next) {
  failure = nullptr;  // of a job that nobody waited for
  job = next;
}

std::vector<QORZRKMultiThreadRunner*> QORZRKThreadManager::TakeIdle(size_t atLeast) {
  std::vector<QORZRKMultiThreadRunner*> idle;
  for (auto& runner : runners) {
    if (runner->HasThread()) continue;
    while (runner->GetState() == QORZRKBusy) std::this_thread::yield();  // it has just finished
    idle.push_back(runner.get());
  }
  while (idle.size() < atLeast) {
    auto& runner = runners.emplace_back(new QORZRKMultiThreadRunner(&shared, nullptr));
    runner->Run();
    while (runner->GetState() == QORZRKBusy) runner->Wait(10);  // a broadcast before it waits would pass it by
    idle.push_back(runner.get());
  }
  return idle;
}

void QORZRKThreadManager::Run(QORZRKThread** jobs, unsigned long count, unsigned long workers) {
  auto idle = TakeIdle(workers);
  idle.resize(workers);
  for (unsigned long i = 0; i < workers; ++i) {
    idle[i]->WPReset();
    idle[i]->SetThread(jobs[std::min(i, count - 1)]);
  }
  shared.Broadcast();
  std::exception_ptr first;
  for (auto* runner : idle) {
    while (runner->HasThread()) {  // workers woken for nothing tell their end too
      runner->Wait(-1);
      runner->WPReset();
    }
    std::exception_ptr failure = runner->TakeFailure();
    if (!first) first = failure;
  }
  if (first) std::rethrow_exception(first);
}

void QORZRKThreadManager::MultiRun(QORZRKThread** jobs, unsigned long count, unsigned long threads) {
  if (!count || (threads && threads < count)) return;
  Begin();

  struct Mode {
    int before = _mode.exchange(1);

    ~Mode() { _mode = before; }
  } mode;

  unsigned long workers = threads ? threads : QORThreads::GetProcessorsNumber();
  _TheOne->Run(jobs, count, std::max(workers, count));
}

void QORZRKThreadManager::ParallelRun(QORZRKThread* job) {
  Begin();
  for (auto* runner : _TheOne->TakeIdle(1)) runner->SetThread(job);
  _TheOne->shared.Broadcast();
}
