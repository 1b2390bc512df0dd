#pragma once
// The modeler's developer trace: a stream with an indentation. It always formats what it is given; the channel drops
// the text while it is switched off.
#include <cstdio>

#include "system/text.h"

class QORMfTrace {
 public:
  static QORMfTrace& trace;  // the modeler's stream, on the channel "MFTRACE"
  static QORMfTrace* s_tee;  // receives a copy of everything written to any stream

  virtual ~QORMfTrace() = default;

  virtual void Activate() {}

  virtual void Unactivate() {}

  virtual int IsActive() { return 0; }

  virtual void Output(const char* text) = 0;  // indented and formatted already

  QORMfTrace& operator<<(char character);
  QORMfTrace& operator<<(const char* text);

  QORMfTrace& operator<<(const QORUnicodeString& text) { return *this << text.ConvertToChar(); }

  QORMfTrace& operator<<(char16_t character) { return *this << QORUnicodeString(&character, 1); }

  QORMfTrace& operator<<(long value);

  QORMfTrace& operator<<(int value) { return *this << long(value); }

  QORMfTrace& operator<<(short value) { return *this << long(value); }

  QORMfTrace& operator<<(unsigned long value);

  QORMfTrace& operator<<(unsigned value) { return *this << static_cast<unsigned long>(value); }

  QORMfTrace& operator<<(double value);

  QORMfTrace& operator<<(float value) { return *this << double(value); }

  QORMfTrace& operator<<(const void* pointer);

  QORMfTrace& operator<<(QORMfTrace&) { return *this; }

  QORMfTrace& operator<<(QORMfTrace& (*manipulator)(QORMfTrace&)) { return manipulator(*this); }

  int GetIndent() const { return indent; }

  void Indent(int spaces) { indent += spaces; }

  void Margin(int spaces) { indent = spaces; }

  void SetColor(const char* code);
  void Endl();

  void flush() {}

 protected:
  virtual void WriteChar(char character);

 private:
  void Indent();
  void Write(const char* text);
  template <class Number>
  QORMfTrace& Format(const char* format, Number value);

  int indent = 0;
  int atLineStart = 1;
  int colourActive = 0;
};

// Writes into a file that it closes.
class QORMfTracerFileTrace : public QORMfTrace {
 public:
  explicit QORMfTracerFileTrace(FILE* file) : file(file) {}

  QORMfTracerFileTrace(const QORMfTracerFileTrace&) = delete;
  ~QORMfTracerFileTrace() override;
  void Output(const char* text) override;

 private:
  FILE* file;
};

QORMfTrace& endl(QORMfTrace&);
QORMfTrace& black(QORMfTrace&);
QORMfTrace& red(QORMfTrace&);
QORMfTrace& green(QORMfTrace&);
QORMfTrace& yellow(QORMfTrace&);
QORMfTrace& purple(QORMfTrace&);
QORMfTrace& pink(QORMfTrace&);
QORMfTrace& blue(QORMfTrace&);
QORMfTrace& white(QORMfTrace&);
QORMfTrace& enter(QORMfTrace&);       // "+ "
QORMfTrace& leave(QORMfTrace&);       // "- "
QORMfTrace& comment(QORMfTrace&);     // ". "
QORMfTrace& comError(QORMfTrace&);    // "*** ERROR *** "
QORMfTrace& comWarning(QORMfTrace&);  // "*** WARNING *** "
