#include "NumKit/services/QORMathStreamTrace.h"

#include "system/environment.h"

static const char* Prefix() {
  const char* value = QORGetEnv("ZRKStreamTrace");
  return value ? (new std::string(value))->c_str() : nullptr;  // for the life of the process
}

const char* const _ZRKStreamTracesOn = Prefix();
QORMathStreamTrace* QORMathStreamTrace::_first = nullptr;
int QORMathStreamTrace::_counter = 0;

QORMathStreamTrace::QORMathStreamTrace(const QORMathStream* stream)
    : stream(stream),
      file(QORZRKOutput::File, (_ZRKStreamTracesOn + std::to_string(_counter++) + ".txt").c_str()),
      next(_first) {
  if (next) next->previous = this;
  _first = this;
}

QORMathStreamTrace::~QORMathStreamTrace() {
  (previous ? previous->next : _first) = next;
  if (next) next->previous = previous;
}

QORMathStreamTrace* QORMathStreamTrace::Get(const QORMathStream* stream) {
  QORMathStreamTrace* trace = _first;
  while (trace && trace->stream != stream) trace = trace->next;
  return trace;
}

QORZRKOutput* QORMathStreamTrace::GetFile(const QORMathStream* stream) {
  QORMathStreamTrace* trace = Get(stream);
  return trace ? &trace->file : nullptr;
}
