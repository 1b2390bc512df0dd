#include "PartKernel/traces/QORMfTracerMethodFacadeBase.h"

#include <ctime>
#include <memory>
#include <vector>

QORMfTracerMethodFacadeBase* QORMfTracerMethodFacadeBase::Make(int mode, const QORString& name, int line) {
  static const QORMfTracerTraceFacade lines;
  static const QORMfTracerProfileFacade times;
  static auto* all = new std::vector<std::unique_ptr<QORMfTracerMethodFacadeBase>>;
  all->emplace_back(mode == QORMfTracer::Profiled ? times.Clone() : lines.Clone())->Set(name, line);
  return all->back().get();
}

QORMfTracerMethodFacadeBase::QORMfTracerMethodFacadeBase() {
  static const int off = 0;
  channel = &off;
}

void QORMfTracerMethodFacadeBase::Set(const QORString& newName, int newLine) {
  name = newName;
  line = newLine;
  mode = 0;
  counter = 0;
}

void QORMfTracerMethodFacadeBase::SetMode(int newMode) {
  if (newMode == mode) return;
  if (holder) {
    auto* next = Make(newMode, name, line);
    next->mode = newMode;
    next->channel = channel;
    next->holder = holder;
    holder->facade = next;
  }
  mode = newMode;
}

void QORMfTracerMethodFacadeBase::ApplyPattern(const QORString& pattern) {
  bool nothing = pattern.IsNull() || pattern == "0" || pattern == "1";
  SetMode(!nothing && name.FindPosition(pattern) >= 0 ? QORMfTracer::AllLines : QORMfTracer::Counted);
}

void QORMfTracerMethodFacadeBase::GetStatistics(int* calls, int* sum, long* squares) {
  *calls = counter;
  *sum = 0;
  *squares = 0;
}

QORMfTracerMethodFacadeBase* QORMfTracerMethodFacadeBase::Current() {
  return holder && holder->facade ? static_cast<QORMfTracerMethodFacadeBase*>(holder->facade) : this;
}

void QORMfTracerMethodFacadeBase::WriteFields(QORMfTrace& symbols) const {
  static const char* const directives[] = {"-", "enter", "leave", "enable", "-"};
  symbols << directives[mode] << ";" << line << ";" << name << ";" << counter;
}

void QORMfTracerMethodFacadeBase::WriteLine(QORMfTrace& symbols) {
  WriteFields(symbols);
  symbols << endl;
}

int QORMfTracerTraceFacade::Enter(QORMfTracer* tracer) {
  ++counter;
  if (!*channel) return QORMfTracer::Counted;
  QORMfTrace::trace.Margin(tracer->GetDepth() + 1);
  if (mode & QORMfTracer::EnterLines) QORMfTrace::trace << enter << name << yellow << " @" << line << endl;
  return mode;
}

void QORMfTracerTraceFacade::Leave(QORMfTracer* tracer) {
  int depth = tracer->GetDepth();
  if (*channel && mode & QORMfTracer::LeaveLines) {
    QORMfTrace::trace << leave << name;
    if (depth >= 20) QORMfTrace::trace << " <" << depth << ">";
    QORMfTrace::trace << endl;
  }
  QORMfTrace::trace.Margin(depth);
}

static int Milliseconds() { return int(std::clock() * 1000 / CLOCKS_PER_SEC); }

int QORMfTracerProfileFacade::Enter(QORMfTracer*) {
  if (!nesting++) start = Milliseconds();
  ++counter;
  return QORMfTracer::Counted;
}

void QORMfTracerProfileFacade::Leave(QORMfTracer*) {
  if (!nesting || --nesting) return;  // none: the call began before profiling
  int time = Milliseconds() - start;
  timeSum += time;
  timeSquares += long(time) * time;
}

void QORMfTracerProfileFacade::GetStatistics(int* calls, int* sum, long* squares) {
  *calls = counter;
  *sum = timeSum;
  *squares = timeSquares;
}

void QORMfTracerProfileFacade::WriteLine(QORMfTrace& symbols) {
  if (!counter) return;
  WriteFields(symbols);
  symbols << ";" << timeSum << ";" << timeSquares;
  for (int reserved = 0; reserved < 32; ++reserved) symbols << ";0";
  symbols << endl;
}
