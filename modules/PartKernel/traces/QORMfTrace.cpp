#include "PartKernel/traces/QORMfTrace.h"

#include "system/traces.h"

// The stream behind QORMfTrace::trace shares the activation of its channel.
class QORMfTraceChannel : public QORMfTrace {
 public:
  explicit QORMfTraceChannel(QORTrace& channel) : channel(channel) {}

  void Activate() override { channel.Activate(); }

  void Unactivate() override { channel.Unactivate(); }

  int IsActive() override { return channel.IsActive(); }

  void Output(const char* text) override {
    if (channel.IsActive()) traput(channel.GetHandle(), 2, text);
  }

 private:
  QORTrace& channel;
};

// Never destroyed: objects that end after this library's statics still write to it.
static QORTrace& channel = *new QORTrace("MFTRACE", "ON/OFF traces RidadudovaZavuzaz", 0, "STDERR", 1024);
QORMfTrace& QORMfTrace::trace = *new QORMfTraceChannel(channel);
QORMfTrace* QORMfTrace::s_tee = nullptr;

QORMfTrace& QORMfTrace::operator<<(char character) {
  if (character != '\n') Indent();
  WriteChar(character);
  if (character == '\n') atLineStart = 1;
  return *this;
}

QORMfTrace& QORMfTrace::operator<<(const char* text) {
  while (*text) *this << *text++;
  return *this;
}

template <class Number>
QORMfTrace& QORMfTrace::Format(const char* format, Number value) {
  char text[32];
  std::snprintf(text, sizeof text, format, value);
  Indent();
  Write(text);
  return *this;
}

QORMfTrace& QORMfTrace::operator<<(long value) { return Format("%ld", value); }

QORMfTrace& QORMfTrace::operator<<(unsigned long value) { return Format("%lu", value); }

QORMfTrace& QORMfTrace::operator<<(double value) { return Format("%g", value); }

QORMfTrace& QORMfTrace::operator<<(const void* pointer) {
  return Format("0x%lx", reinterpret_cast<unsigned long>(pointer));
}

void QORMfTrace::Indent() {
  if (!atLineStart) return;
  atLineStart = 0;
  if (indent < 0) indent = 0;
  static const char spaces[] = "                               ";  // 31: deeper lines begin again at the left
  if (indent % 32) Write(spaces + 31 - indent % 32);
}

void QORMfTrace::Write(const char* text) {
  if (s_tee) s_tee->Output(text);
  Output(text);
}

void QORMfTrace::WriteChar(char character) {
  char text[] = {character, 0};
  Write(text);
}

void QORMfTrace::SetColor(const char* code) {
  colourActive = *code != 0;
  *this << code;
}

void QORMfTrace::Endl() {
  if (colourActive) *this << white;
  *this << '\n';
  colourActive = 0;
}

QORMfTracerFileTrace::~QORMfTracerFileTrace() {
  if (file) std::fclose(file);
}

void QORMfTracerFileTrace::Output(const char* text) {
  if (file) std::fputs(text, file);
}

QORMfTrace& endl(QORMfTrace& out) {
  out.Endl();
  return out;
}

// Statements mark colours, but the output stays plain: every code is empty.
static QORMfTrace& Colour(QORMfTrace& out) {
  out.SetColor("");
  return out;
}

QORMfTrace& black(QORMfTrace& out) { return Colour(out); }

QORMfTrace& red(QORMfTrace& out) { return Colour(out); }

QORMfTrace& green(QORMfTrace& out) { return Colour(out); }

QORMfTrace& yellow(QORMfTrace& out) { return Colour(out); }

QORMfTrace& purple(QORMfTrace& out) { return Colour(out); }

QORMfTrace& pink(QORMfTrace& out) { return Colour(out); }

QORMfTrace& blue(QORMfTrace& out) { return Colour(out); }

QORMfTrace& white(QORMfTrace& out) { return Colour(out); }

QORMfTrace& enter(QORMfTrace& out) { return out << yellow << "+ " << white; }

QORMfTrace& leave(QORMfTrace& out) { return out << green << "- " << white; }

QORMfTrace& comment(QORMfTrace& out) { return out << purple << ". " << white; }

QORMfTrace& comError(QORMfTrace& out) { return out << red << "*** ERROR *** " << white; }

QORMfTrace& comWarning(QORMfTrace& out) { return out << yellow << "*** WARNING *** " << white; }
