#pragma once
// Trace points of the developer tracer, in two kinds: one writes lines, the other takes times.
#include "PartKernel/traces/QORMfTracer.h"

class QORMfTracerMethodFacadeBase : public QORMfTracer::MethodFacade {
 public:
  // A trace point of the kind that the mode needs. It lives as long as the process: contexts and callers keep it.
  static QORMfTracerMethodFacadeBase* Make(int mode, const QORString& name, int line);

  const QORString& GetName() const override { return name; }

  int GetLine() const override { return line; }

  int GetCounter() override { return counter; }

  void SetMode(int mode) override;

  int GetActiveMode() const override { return *channel ? mode : 0; }

  void ApplyPattern(const QORString& pattern) override;  // part of the name
  void GetStatistics(int* calls, int* timeSum, long* timeSquares) override;

  void SetThis(const QORBaseUnknown*) override {}

  void SetCatchDepth(QORMfTracer*) override {}

  void SaveRaiseContext(QORMfTracer*) override {}

  void SetHolder(QORMfTracer::Context* context) override { holder = context; }

  virtual void Set(const QORString& name, int line);
  virtual void WriteLine(QORMfTrace& symbols);
  virtual QORMfTracerMethodFacadeBase* Clone() const = 0;  // of the same kind, without a name
  virtual QORMfTracerMethodFacadeBase* Current();          // what took its place when the mode changed, else itself

  void SetChannel(const int* activation) { channel = activation; }

 protected:
  void WriteFields(QORMfTrace& symbols) const;

  QORString name;
  int mode = 0;
  int counter = 0;
  QORMfTracer::Context* holder = nullptr;
  const int* channel;  // the switch of the file's channel
  int line = 0;

  QORMfTracerMethodFacadeBase();
};

class QORMfTracerTraceFacade : public QORMfTracerMethodFacadeBase {
 public:
  int Enter(QORMfTracer*) override;
  void Leave(QORMfTracer*) override;

  QORMfTracerMethodFacadeBase* Clone() const override { return new QORMfTracerTraceFacade; }
};

// Calls within calls are timed once, from the outermost entry to the outermost exit.
class QORMfTracerProfileFacade : public QORMfTracerMethodFacadeBase {
 public:
  int Enter(QORMfTracer*) override;
  void Leave(QORMfTracer*) override;
  void GetStatistics(int* calls, int* timeSum, long* timeSquares) override;
  void WriteLine(QORMfTrace& symbols) override;

  QORMfTracerMethodFacadeBase* Clone() const override { return new QORMfTracerProfileFacade; }

 private:
  int nesting = 0;
  int start = 0;
  int timeSum = 0;
  long timeSquares = 0;
};
