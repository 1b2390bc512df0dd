#pragma once
// The source files that the developer tracer has read.
#include <vector>

#include "PartKernel/traces/QORMfTracer.h"

class QORMfTracerMethodFacadeBase;

class QORMfTracerClassFacade : public QORMfTracerFacade {
 public:
  virtual QORString GetFullName() const = 0;
  virtual QORString GetLabel() const = 0;
  virtual int GetNumberOfMethods() const = 0;
  virtual QORMfTracer::MethodFacade* GetMethodAt(int position) = 0;  // from 0; null beyond

  static QORMfTracerClassFacade* LocateFile(const char* name);  // by its name without folders; read when it is new
  static int GetNumberOfLoadedFiles();
  static QORMfTracerClassFacade* GetLoadedFileAt(int position);  // from 0; null beyond
};

class QORMfTracerFileFacade : public QORMfTracerClassFacade {
 public:
  static QORMfTracerFileFacade* Load(const char* name);
  static const std::vector<QORMfTracerFileFacade*>& Loaded();

  const QORString& GetName() const override { return shortName; }

  int GetLine() const override { return 0; }

  int GetCounter() override;
  void SetMode(int mode) override;

  int GetActiveMode() const override { return 0; }

  void ApplyPattern(const QORString& pattern) override;  // with a slash: part of the path, else of each name
  void GetStatistics(int* calls, int* timeSum, long* timeSquares) override;

  QORString GetFullName() const override { return fullName; }

  QORString GetLabel() const override { return ""; }

  int GetNumberOfMethods() const override { return int(points.size()); }

  QORMfTracer::MethodFacade* GetMethodAt(int position) override;

  QORMfTracer::MethodFacade* PointAt(int line);  // one of its own when the source shows none there
  void WriteLines(QORMfTrace& symbols) const;

 private:
  explicit QORMfTracerFileFacade(const char* name);
  void Scan(std::istream& source);

  QORString fullName, shortName;
  std::vector<QORMfTracerMethodFacadeBase*> points;  // by line
};
