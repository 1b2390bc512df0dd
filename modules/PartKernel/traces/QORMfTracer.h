#pragma once
// Traces the calls of an instrumented source file. A method puts a tracer on its stack, bound to a static context:
//   static QORMfTracer::Context here{&file, __LINE__};
//   QORMfTracer tracer(here);
// The tracer counts the call, and writes a line on entry and exit or takes its time, as the variable "QORMfTracer"
// chooses. It knows the trace points of a file by reading its source: the lines with MFTRA(, MFTRA_S( or MFTRACE(.
#include <type_traits>

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/traces/QORMfTrace.h"

class QORMfTracerFileFacade;
using QORMfTracerRootTable = QORMfTracerFileFacade;

// What trace points and whole source files answer.
class QORMfTracerFacade {
 public:
  virtual ~QORMfTracerFacade() = default;
  virtual const QORString& GetName() const = 0;
  virtual int GetLine() const = 0;
  virtual int GetCounter() = 0;  // calls so far
  virtual void SetMode(int mode) = 0;
  virtual int GetActiveMode() const = 0;
  virtual void ApplyPattern(const QORString& pattern) = 0;
  virtual void GetStatistics(int* calls, int* timeSum, long* timeSquares) = 0;  // in milliseconds
};

class QORMfTracer : QORMfBRepDump {
 public:
  enum TraceStat { Counted = 0, EnterLines = 1, LeaveLines = 2, AllLines = 3, Profiled = 4 };
  class MethodFacade;

  struct FileContext {
    const char* name;
    QORMfTracerRootTable* root = nullptr;

    QORMfTracerRootTable* get() const { return root; }

    QORMfTracerRootTable* set();  // reads the source
  };

  struct Context {
    FileContext* file;
    int id;  // the line
    MethodFacade* facade = nullptr;

    MethodFacade* get() const { return facade; }

    MethodFacade* set();  // finds the trace point
  };

  // A trace point.
  class MethodFacade : public QORMfTracerFacade {
   public:
    virtual void SetThis(const QORBaseUnknown*) = 0;
    virtual int Enter(QORMfTracer*) = 0;  // the state of the call
    virtual void Leave(QORMfTracer*) = 0;
    virtual void SetCatchDepth(QORMfTracer*) = 0;
    virtual void SaveRaiseContext(QORMfTracer*) = 0;
    virtual void SetHolder(Context*) = 0;  // the context that caches this trace point
  };

  explicit QORMfTracer(Context& context);
  QORMfTracer(const QORMfTracer&) = delete;

  ~QORMfTracer() { context->facade->Leave(this); }

  void SetThis(const QORBaseUnknown* object) { context->facade->SetThis(object); }

  void SetCatchDepth() { context->facade->SetCatchDepth(this); }

  void SaveRaiseContext() { context->facade->SaveRaiseContext(this); }

  const char* Method() const { return context->facade->GetName(); }

  int Counter() const { return context->facade->GetCounter(); }

  unsigned char IsEnabled() const { return state == AllLines; }

  unsigned char Enabled(TraceStat mask) const { return state & mask; }

  int GetDepth() const { return depth; }

  void SetDepth(int indent) { depth = indent; }

  Context& GetContext() const { return *context; }

  static void Dump(const char* label);
  static void Dump(const char* label, const char* text);
  template <class Number>
  requires std::is_arithmetic_v<Number>

  static void Dump(const char* label, Number value) { QORMfTrace::trace << comment << label << ": " << value << endl; }

  static void Dump(const char* label, const QORError* error);
  void Dump(const char* label, const QORBaseUnknown* object) const;  // only while the trace point is enabled
  static void DumpStack();
  using QORMfBRepDump::DumpERR, QORMfBRepDump::DumpFTR, QORMfBRepDump::DumpFTRS, QORMfBRepDump::DumpGEO,
      QORMfBRepDump::DumpGN, QORMfBRepDump::DumpINTS, QORMfBRepDump::DumpJN, QORMfBRepDump::DumpNODES,
      QORMfBRepDump::DumpOBJ, QORMfBRepDump::DumpOBJPS, QORMfBRepDump::DumpOBJS, QORMfBRepDump::DumpSCOPES;

  // Reports calls and times of all files, and writes a symbols file for each.
  static void TestCoverage();

 private:
  Context* context;
  int state;
  int depth;  // of the trace on entry
};
