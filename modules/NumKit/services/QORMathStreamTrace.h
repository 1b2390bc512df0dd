#pragma once
// Logs every typed access of a stream into a file. On when the variable "ZRKStreamTrace" holds the beginning of the
// files' names.
#include "NumKit/services/QORZRKOutput.h"

class QORMathStream;
extern const char* const _ZRKStreamTracesOn;

class QORMathStreamTrace {
 public:
  explicit QORMathStreamTrace(const QORMathStream* stream);
  ~QORMathStreamTrace();
  static QORMathStreamTrace* Get(const QORMathStream* stream);  // null when there is none
  static QORZRKOutput* GetFile(const QORMathStream* stream);

 private:
  const QORMathStream* stream;
  QORZRKOutput file;
  QORMathStreamTrace *next, *previous = nullptr;
  static QORMathStreamTrace* _first;
  static int _counter;
};
